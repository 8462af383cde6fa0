/*
 * Paints the pictures of the save-slot cards from distance formulas and keeps them for reuse. Each
 * getter hands Make a function that colours one point; Make runs it over the pixels on the first
 * call and returns the kept sprite afterwards. Shapes are signed distances, negative inside, so
 * the smaller of two joins them, and Inside turns a distance into soft coverage. The colours are
 * then laid over each other from the frame inwards.
 */
#include "game/ui/title/SlotPictures.h"

#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

namespace {

constexpr Color Ink = Color::Hex(0x241a3d), White = Color::Hex(0xffffff);
constexpr Color Plate = Color::Hex(0x3b2f72), PlateRim = Color::Hex(0x6a5ab0);
constexpr Color Key = Color::Hex(0x6a5ac8), KeyRim = Color::Hex(0x8c7ce6);
constexpr Color Danger = Color::Hex(0xff5a2e), DangerRim = Color::Hex(0xff8a5e), DangerShade = Color::Hex(0xb3203a);

// How much of a pixel lies inside a shape whose edge is this far away.
float Inside(float distance) { return Clamp01(0.5f - distance); }

// Callers move the box by shifting the point: y - 21 puts its middle 21 above the centre.
float Box(float x, float y, float halfWidth, float halfHeight, float radius) {
    return SlotPictures::RoundedBoxDistance({x, y}, {halfWidth, halfHeight}, radius);
}

// An ink line of this width, as wide a rim within it, then the ground.
Color Framed(float edge, float line, Color rim, Color ground) {
    // With a line of 4, ink covers the outer 4 pixels, the rim the next 4 and the ground the rest.
    return Lerp(Lerp(Ink, rim, Inside(edge + line)), ground, Inside(edge + 2 * line));
}

}

float SlotPictures::RoundedBoxDistance(Vector2 point, Vector2 halfSize, float radius) {
    // Folds the point into one quadrant and measures from the centre of the corner's circle. For a
    // half size of 39 and radius 20, (39, 0) gives q = (20, -19) and distance 0; the origin gives
    // -39.
    Vector2 q = Vector2(std::fabs(point.x), std::fabs(point.y)) - halfSize + Vector2(radius, radius);
    return std::min(std::max(q.x, q.y), 0.0f) + Vector2(std::max(q.x, 0.0f), std::max(q.y, 0.0f)).Length() - radius;
}

SlotPictures::~SlotPictures() {
    // The getters hand out these same sprites, so this object has to outlive their use.
    for (const Painted* one : {&_slotFrame, &_slotIconFrame, &_slotRename, &_slotDelete}) {
        Discard(one->sprite);
        Discard(one->texture);
    }
}

Ref<Sprite> SlotPictures::Make(Painted& kept, const std::string& name, int size, float border, const Paint& paint) {
    if (kept.sprite) return kept.sprite;
    kept.texture = Texture::Make(size, size);
    kept.texture->name = "Generated_" + name;
    auto side = static_cast<float>(size);
    std::span<Color32> pixels = kept.texture->Pixels();
    for (int row = 0, at = 0; row < size; ++row) {
        for (int column = 0; column < size; ++column, ++at) {
            // Takes the middle of the pixel: of 80 columns the first lies at -39.5 and the last at
            // 39.5, evenly around the centre.
            pixels[static_cast<size_t>(at)] =
                paint(Vector2(static_cast<float>(column), static_cast<float>(row)) + Vector2(0.5f, 0.5f) - Vector2(side, side) / 2);
        }
    }
    kept.texture->Changed();
    kept.sprite = Sprite::Make(kept.texture, {0, 0, side, side}, {side / 2, side / 2}, 100, {border, border, border, border});
    kept.sprite->name = kept.texture->name + (border > 0 ? "_Sliced" : "");
    return kept.sprite;
}

Ref<Sprite> SlotPictures::GetSlotFrameSprite(bool icon) {
    float radius = icon ? 20 : 36;
    // The half size of 39 leaves one pixel around the shape for its soft edge. Borders of 38 on a
    // card still leave 4 of the 80 pixels to stretch.
    return Make(icon ? _slotIconFrame : _slotFrame, icon ? "SaveSlotIconFrame" : "SaveSlotFrame", 80, radius + 2, [=](Vector2 point) {
        float edge = RoundedBoxDistance(point, {39, 39}, radius);
        return Framed(edge, 4, icon ? KeyRim : PlateRim, icon ? Key : Plate).WithAlpha(Inside(edge));
    });
}

Ref<Sprite> SlotPictures::GetSlotRenameSprite() {
    return Make(_slotRename, "SaveSlotRename", 132, 0, [](Vector2 point) {
        float edge = Box(point.x, point.y, 65, 65, 25);
        // Along the pencil and across it: it lies from the lower left to the upper right.
        float u = (point.x - point.y) * 0.7071f, v = (point.x + point.y) * 0.7071f;
        float body = Box(u, v - 5, 8, 24, 2);
        // A triangle from the point at v = -32 to v = -19, where its half width of about 8 meets
        // the body.
        float tip = std::max({std::fabs(u) - 0.62f * (v + 32), -32 - v, v + 19});
        float groove = Box(u, v - 3, 2, 17, 1), band = Box(u, v - 21, 9, 2, 0.5f);
        float pen = Inside(std::min(body, tip)), detail = Inside(std::min(groove, band));
        return Lerp(Lerp(Framed(edge, 5, KeyRim, Key), White, pen), Ink, detail).WithAlpha(Inside(edge));
    });
}

Ref<Sprite> SlotPictures::GetSlotDeleteSprite() {
    return Make(_slotDelete, "SaveSlotDelete", 132, 0, [](Vector2 point) {
        float x = point.x, y = point.y;
        float edge = Box(x, y, 65, 65, 25);
        float body = Box(x, y + 7, 17 + 4 * Clamp01((y + 30) / 46), 23, 3);   // wider at the top
        float lid = Box(x, y - 21, 26, 3.5f, 2);
        // The larger of a shape and a negated one cuts the second out, which leaves a hollow
        // handle.
        float handle = std::max(Box(x, y - 28, 10, 5, 3), -Box(x, y - 27, 5, 2.5f, 1));
        // Taking the absolute x mirrors one slot into two, at 7 left and right of the middle.
        float bin = Inside(std::min({body, lid, handle})), slots = Inside(Box(std::fabs(x) - 7, y + 7, 2.5f, 16, 2));
        return Lerp(Lerp(Framed(edge, 5, DangerRim, Danger), White, bin), DangerShade, slots).WithAlpha(Inside(edge));
    });
}
