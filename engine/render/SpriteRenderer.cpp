/*
 * Builds the corners of sprites and hands them to the draw list. SpriteShape makes the geometry in
 * three ways, with pixels of the whole rectangle as the common measure for places and texture
 * coordinates. SpriteRenderer keeps its result until something that shapes it changes, while
 * SpriteMask makes its four corners at each draw or passes the work to another renderer. The draw
 * items point at arrays owned by the renderers, so these must stay unchanged until the list has
 * been used.
 */
#include "engine/render/SpriteRenderer.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

DESCRIBE_ENUM(SpriteRenderer::Mode, Simple, Sliced, Tiled)
DESCRIBE_FROM(SpriteRenderer, Renderer, sprite, color, flipX, flipY, mode, size)
DESCRIBE_FROM(SpriteMask, Renderer, sprite)

const uint32_t SpriteShape::QuadTriangles[6] = {0, 1, 2, 0, 2, 3};

namespace {

// Maps pixels of the sprite's whole rectangle to its texture.
struct Uv {
    float x, y, scaleX, scaleY;
    explicit Uv(const Sprite& sprite) {
        const Texture* texture = sprite.texture.get();
        // A sprite without a texture gets a scale of 1, which avoids reading through null.
        scaleX = 1 / static_cast<float>(texture ? texture->Width() : 1);
        scaleY = 1 / static_cast<float>(texture ? texture->Height() : 1);
        x = sprite.rect.x * scaleX;
        y = sprite.rect.y * scaleY;
    }
    Vector2 At(float px, float py) const { return {x + px * scaleX, y + py * scaleY}; }
};

// Adds the piece of the sprite between two pixels over an area. Pixels outside the filled part are empty and left out.
void Piece(const Sprite& sprite, const Uv& uv, Vector2 lowPixel, Vector2 highPixel, Rect area, std::vector<Vertex>& vertices,
           std::vector<uint32_t>& triangles) {
    // The filled part, measured from the corner of the whole rectangle like the pixels passed in.
    Vector2 filledLow = sprite.filled.Min() - sprite.rect.Min(), filledHigh = sprite.filled.Max() - sprite.rect.Min();
    Vector2 low(std::max(lowPixel.x, filledLow.x), std::max(lowPixel.y, filledLow.y));
    Vector2 high(std::min(highPixel.x, filledHigh.x), std::min(highPixel.y, filledHigh.y));
    // Past this line the span is above zero on both axes, which the divisions below rely on.
    if (low.x >= high.x || low.y >= high.y || area.width <= 0 || area.height <= 0) return;
    Vector2 span = highPixel - lowPixel;
    // Keeps trimmed edges as a gap: for pixels 0 to 10 over a width of 5, a filled part that
    // starts at pixel 2 is placed 1 from the left.
    auto placeX = [&](float px) { return area.x + area.width * (px - lowPixel.x) / span.x; };
    auto placeY = [&](float py) { return area.y + area.height * (py - lowPixel.y) / span.y; };
    auto first = static_cast<uint32_t>(vertices.size());
    // Counter-clockwise from the lower left, the order QuadTriangles expects.
    const Vector2 corners[] = {low, {high.x, low.y}, high, {low.x, high.y}};
    for (Vector2 pixel : corners) {
        // The last pair tells how far across the whole sprite the corner lies, from 0 to 1,
        // whichever piece it belongs to.
        vertices.push_back({{placeX(pixel.x), placeY(pixel.y), 0}, uv.At(pixel.x, pixel.y), {}, {pixel.x / sprite.rect.width, pixel.y / sprite.rect.height}});
    }
    for (uint32_t corner : SpriteShape::QuadTriangles) triangles.push_back(first + corner);
}

// Where the borders end on an axis: they keep their size, or shrink together when there is too little room.
void Stops(float low, float size, float first, float second, float* stops) {
    // Borders of 3 and 1 in a size of 2 get the factor 0.5, so from 0 the stops are 0, 1.5, 1.5
    // and 2 and the middle vanishes.
    float both = first + second, factor = both > size && both > 0 ? std::max(size, 0.0f) / both : 1;
    stops[0] = low;
    stops[1] = low + first * factor;
    stops[2] = low + size - second * factor;
    stops[3] = low + size;
}

}

// Writes exactly four corners, even for an empty area, so the caller must have room for them. The
// corners are those of the filled part, set in by the share of the area that was trimmed.
void SpriteShape::Simple(const Sprite& sprite, Rect area, Vertex* corners) {
    Uv uv(sprite);
    Vector2 low = sprite.filled.Min() - sprite.rect.Min(), high = sprite.filled.Max() - sprite.rect.Min();
    const Vector2 pixels[] = {low, {high.x, low.y}, high, {low.x, high.y}};
    for (int i = 0; i < 4; ++i) {
        float x = pixels[i].x / sprite.rect.width, y = pixels[i].y / sprite.rect.height;
        corners[i] = {{area.x + area.width * x, area.y + area.height * y, 0}, uv.At(pixels[i].x, pixels[i].y), {}, {x, y}};
    }
}

void SpriteShape::Sliced(const Sprite& sprite, Rect area, std::vector<Vertex>& vertices, std::vector<uint32_t>& triangles,
                         float unitsPerPixel, bool withMiddle) {
    const Sprite::Borders& b = sprite.borders;
    Uv uv(sprite);
    // Cuts in the picture, in pixels. The stops below are the matching cuts in the area, so the
    // borders keep their scale while the middle stretches.
    float px[] = {0, b.left, sprite.rect.width - b.right, sprite.rect.width}, py[] = {0, b.bottom, sprite.rect.height - b.top, sprite.rect.height};
    float x[4], y[4];
    Stops(area.x, area.width, b.left * unitsPerPixel, b.right * unitsPerPixel, x);
    Stops(area.y, area.height, b.bottom * unitsPerPixel, b.top * unitsPerPixel, y);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (row == 1 && column == 1 && !withMiddle) continue;
            // A border of 0 gives a piece without pixels, which Piece leaves out.
            Piece(sprite, uv, {px[column], py[row]}, {px[column + 1], py[row + 1]}, Rect::FromCorners({x[column], y[row]}, {x[column + 1], y[row + 1]}),
                  vertices, triangles);
        }
    }
}

void SpriteShape::Tiled(const Sprite& sprite, Rect area, std::vector<Vertex>& vertices, std::vector<uint32_t>& triangles, float unitsPerPixel) {
    Uv uv(sprite);
    Vector2 step = sprite.rect.Size() * unitsPerPixel;
    // The steps are checked before they divide. Too many tiles fall back to one stretched shape:
    // steps of 0.1 over 20 x 20 would take 40000.
    if (step.x <= 0 || step.y <= 0 || area.width / step.x * (area.height / step.y) > 10000) return Sliced(sprite, area, vertices, triangles, unitsPerPixel);
    // A texture that repeats sideways takes a whole row at once.
    const Texture* texture = sprite.texture.get();
    // Wrapping works on the whole texture, so the sprite must span its full width with nothing
    // trimmed. Height does not matter, since each row has its own corners.
    bool rows = texture && texture->wrap == Texture::Wrap::Repeat && sprite.filled == sprite.rect && sprite.rect.width == static_cast<float>(texture->Width());
    if (rows) {
        // The small margin keeps rounding errors from adding a sliver of a row at the end.
        for (float y = 0; y < area.height - 1e-5f; y += step.y) {
            float height = std::min(step.y, area.height - y);
            // The right edge may pass the texture's width: an area three tiles wide runs over
            // three widths of the texture, and wrapping repeats the picture.
            Vector2 low = uv.At(0, 0), high = uv.At(area.width / unitsPerPixel, height / unitsPerPixel);
            auto first = static_cast<uint32_t>(vertices.size());
            for (int corner = 0; corner < 4; ++corner) {
                bool right = corner == 1 || corner == 2, top = corner >= 2;
                vertices.push_back({{area.x + (right ? area.width : 0), area.y + y + (top ? height : 0), 0}, {right ? high.x : low.x, top ? high.y : low.y}, {},
                                    {right ? 1.0f : 0.0f, top ? 1.0f : 0.0f}});
            }
            for (uint32_t corner : QuadTriangles) triangles.push_back(first + corner);
        }
        return;
    }
    for (float y = 0; y < area.height - 1e-5f; y += step.y) {
        for (float x = 0; x < area.width - 1e-5f; x += step.x) {
            Vector2 size(std::min(step.x, area.width - x), std::min(step.y, area.height - y));
            // The last tile is cut, not squeezed, because its pixels shrink with its size. With a
            // step of 1 and a width of 2.5, the third tile shows the left half of the picture.
            Piece(sprite, uv, {0, 0}, size / unitsPerPixel, {area.x + x, area.y + y, size.x, size.y}, vertices, triangles);
        }
    }
}

Bounds SpriteRenderer::LocalBounds() {
    const Sprite* picture = sprite.get();
    if (!picture) return {};
    Rect area = picture->Area();
    if (mode != Mode::Simple) {
        // The pivot as a share of the picture, so that it keeps its relative place when `size`
        // replaces the picture's own size.
        Vector2 pivot(picture->pivot.x / picture->rect.width, picture->pivot.y / picture->rect.height);
        area = {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
    }
    Vector2 center = area.Center();
    // Flipping mirrors around the pivot, which is the origin here, so only the centre changes
    // sign. A negative size still gives a positive extent.
    return {{flipX ? -center.x : center.x, flipY ? -center.y : center.y, 0}, {std::fabs(area.width), std::fabs(area.height), 0}};
}

void SpriteRenderer::Draw(DrawList& list) {
    const Sprite* picture = sprite.get();
    if (!picture || color.a <= 0) return;
    // Colour is left out because it goes into the item at each draw and needs no new corners. The
    // sprite is compared by its address.
    Shown wanted{picture, mode, flipX, flipY, size};
    if (!(wanted == shown)) {
        shown = wanted;
        vertices.clear();
        triangles.clear();
        Vector2 pivot(picture->pivot.x / picture->rect.width, picture->pivot.y / picture->rect.height);
        Rect area(-pivot.x * size.x, -pivot.y * size.y, size.x, size.y);
        if (mode == Mode::Simple) SpriteShape::Simple(*picture, picture->Area(), corners);
        else if (mode == Mode::Sliced) SpriteShape::Sliced(*picture, area, vertices, triangles, 1 / picture->pixelsPerUnit);
        else SpriteShape::Tiled(*picture, area, vertices, triangles, 1 / picture->pixelsPerUnit);
        // Only positions are mirrored. The texture coordinates stay with their corners, which is
        // what turns the picture around.
        for (Vertex& corner : mode == Mode::Simple ? std::span<Vertex>(corners) : std::span<Vertex>(vertices)) {
            if (flipX) corner.position.x = -corner.position.x;
            if (flipY) corner.position.y = -corner.position.y;
        }
    }
    DrawItem& item = AddItem(list);
    bool simple = mode == Mode::Simple;
    // Simple sprites use the fixed array and the shared triangles, so they need no vectors.
    item.vertices = simple ? corners : vertices.data();
    item.vertexCount = simple ? 4 : static_cast<uint32_t>(vertices.size());
    item.triangles = simple ? SpriteShape::QuadTriangles : triangles.data();
    item.triangleCount = simple ? 6 : static_cast<uint32_t>(triangles.size());
    item.texture = picture->texture.get();
    item.color = item.color * color;
}

// What a mask without a sprite takes its shape from.
static Renderer* OtherRenderer(const Renderer& mask) {
    // The first other renderer in the order of the components wins.
    for (Component* other : mask.object->Components()) {
        auto* shape = dynamic_cast<Renderer*>(other);
        if (shape && shape != &mask) return shape;
    }
    return nullptr;
}

Bounds SpriteMask::LocalBounds() {
    const Sprite* picture = sprite.get();
    Renderer* shape = picture ? nullptr : OtherRenderer(*this);
    // With neither a sprite nor another renderer the mask has empty bounds, and Draw adds nothing.
    if (!picture) return shape ? shape->LocalBounds() : Bounds();
    Rect area = picture->Area();
    return {area.Center(), {area.width, area.height, 0}};
}

void SpriteMask::Draw(DrawList& list) {
    if (const Sprite* picture = sprite.get()) {
        SpriteShape::Simple(*picture, picture->Area(), corners);
        DrawItem& item = AddItem(list);
        item.vertices = corners;
        item.vertexCount = 4;
        item.triangles = SpriteShape::QuadTriangles;
        item.triangleCount = 6;
        item.texture = picture->texture.get();
        return;
    }
    // The other renderer adds its own items, with its own corners and texture.
    if (Renderer* shape = OtherRenderer(*this)) shape->Draw(list);
}
