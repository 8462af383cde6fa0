/*
 * Builds a small picture of the ship from sprites, given the rectangles of its rooms. Create
 * checks the input and hands it to a Builder, which cuts the rooms into cells, covers them with
 * plates and then adds the nose, engines, dish and other decorations. The cells have to be cut
 * first, since plates, engines and dish are placed by them. Almost everything goes through Put,
 * which takes places in the rooms' coordinates and moves them so that the hull's middle becomes
 * the root's origin. The sorting order given to Put also decides whether a part gets a dark
 * outline and shading.
 */
#include "game/ship/look/ShipIntroModel.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"

namespace {

using Kind = ShipExteriorLibrary::IntroDecorationKind;
// Largest width and height of a cell; what remains at the right and upper edge of a room gives
// smaller ones.
constexpr float PlateSize = 8;

// The kit's decorations in their order. Those from `Corner` on may be missing.
enum Art : size_t { Fillet, Bow, Engine, Dish, Corner, End, NarrowCorner, NarrowEnd, CornerBelow, NarrowCornerBelow, Fin, Dome, Flames, Whole };

// Keeps references to the rooms and the kit, so it must not outlive them; Create uses it as a
// temporary. There has to be at least one room, because the constructor starts the hull from the
// first.
class Builder {
public:
    Builder(const std::vector<Rect>& rooms, const ShipExteriorLibrary& kit, const Ref<Object>& parent)
        : rooms(rooms), kit(kit), root(Object::Create("Ship intro miniature", nullptr)) {
        if (parent) root->SetParent(parent, false);
        hull = rooms[0];
        for (const Rect& room : rooms) {
            hull = Rect::FromCorners({std::min(hull.x, room.x), std::min(hull.y, room.y)},
                                     {std::max(hull.Max().x, room.Max().x), std::max(hull.Max().y, room.Max().y)});
        }
    }

    Ref<Object> Build(const std::vector<ShipIntroModel::OutlinePart>* outline) {
        CutIntoCells();
        const Rect& bow = *std::max_element(rooms.begin(), rooms.end(), [](const Rect& a, const Rect& b) { return a.Max().x < b.Max().x; });
        Vector2 nose(bow.Max().x, bow.Center().y);
        for (const Rect& cell : cells) Plate(cell, nose, outline == nullptr);
        // The nose is 8 wide with its middle 3.8 ahead, so it reaches 0.2 into the bow room and
        // leaves no gap.
        Put(kit.Decorations[Bow].Sprite, "Cockpit nose", {nose.x + 3.8f, nose.y}, {8, 8}, 1);
        if (outline) {
            for (const ShipIntroModel::OutlinePart& part : *outline) Outline(part);
        } else {
            Engines();
        }
        Radar();
        return root;
    }

private:
    // Is there a room at this point?
    bool Occupied(float x, float y) const {
        return std::any_of(rooms.begin(), rooms.end(), [=](const Rect& room) { return room.Contains({x, y}); });
    }

    void Put(const Ref<Sprite>& sprite, const std::string& name, Vector2 center, Vector2 size, int order, bool flipX = false, bool flipY = false) {
        if (!sprite) return;
        Ref<Object> part = Object::Create(name, root);
        // Way from the pivot to the picture's middle, as a part of its size. A pivot at the left
        // edge gives 0.5, so a part 8 wide is placed 4 to the left of its wanted middle; a flip
        // turns the way round.
        Vector2 middle(0.5f - sprite->pivot.x / sprite->rect.width, 0.5f - sprite->pivot.y / sprite->rect.height);
        if (flipX) middle.x = -middle.x;
        if (flipY) middle.y = -middle.y;
        part->SetLocalPosition(Vector3(center - hull.Center() - middle * size));
        part->SetLocalScale({size.x / sprite->Size().x, size.y / sprite->Size().y, 1});
        Ref<SpriteRenderer> look = part->Add<SpriteRenderer>();
        look->sprite = sprite;
        look->material = kit.Material;
        look->order = order;
        look->flipX = flipX;
        look->flipY = flipY;
        if (kit.Decorations.size() >= Whole && sprite == kit.Decorations[Engine].Sprite) Light(*part);
        if (order == 0 || order == -1) DrawOutline(*look, size, {flipX ? -middle.x : middle.x, flipY ? -middle.y : middle.y});
        if (order != 0) return;
        // Plates get lighter from 0.83 at the bottom of the hull to 1 at the top: a quarter of the
        // way up gives 0.8725. A hull without height would divide by zero, so it counts as the
        // bottom.
        float high = hull.height > 0 ? Clamp01((center.y - hull.y) / hull.height) : 0, grey = 0.83f + 0.17f * high;
        look->color = Color(grey, grey, grey);
    }

    // Flames are a picture of their own, as large as the engines', so that they can flicker (ShipIntroStage).
    void Light(Object& engine) {
        const Ref<Sprite>& picture = kit.Decorations[Flames].Sprite;
        Ref<Object> flames = Object::Create(ShipIntroModel::FlamesName, &engine);
        // Puts the middle of the picture, not its pivot, on the engine's origin: a pivot at 30 of
        // 100 pixels, with 10 pixels per unit, gives -2.
        flames->SetLocalPosition({(picture->pivot.x - picture->rect.width / 2) / picture->pixelsPerUnit, 0, 0});
        Ref<SpriteRenderer> look = flames->Add<SpriteRenderer>();
        look->sprite = picture;
        look->material = kit.Material;
        look->order = 2;
    }

    // The same picture behind all, dark and a little larger: what sticks out is the line around the hull.
    void DrawOutline(const SpriteRenderer& part, Vector2 size, Vector2 middle) {
        constexpr float Line = 0.4f;
        constexpr int BehindAll = -2;
        Ref<Object> back = Object::Create("Outline", part.object);
        // A part 8 wide gets 1 + 0.8 / 8 = 1.1. The back is a child of the part, so this comes on
        // top of the part's own scale.
        Vector2 larger(1 + 2 * Line / size.x, 1 + 2 * Line / size.y), own = part.sprite->Size();
        back->SetLocalPosition({middle.x * own.x * (1 - larger.x), middle.y * own.y * (1 - larger.y), 0});
        back->SetLocalScale({larger.x, larger.y, 1});
        Ref<SpriteRenderer> look = back->Add<SpriteRenderer>();
        look->sprite = part.sprite;
        look->material = kit.Material;
        look->order = BehindAll;
        look->flipX = part.flipX;
        look->flipY = part.flipY;
        look->color = Color::Hex(0x422b47);
    }

    void CutIntoCells() {
        for (const Rect& room : rooms) {
            // A room 20 wide gives cells of 8, 8 and 4. The 0.01 keeps rounding errors from adding
            // a sliver at the end.
            for (float y = room.y; y < room.Max().y - 0.01f; y += PlateSize) {
                for (float x = room.x; x < room.Max().x - 0.01f; x += PlateSize) {
                    Rect cell(x, y, std::min(PlateSize, room.Max().x - x), std::min(PlateSize, room.Max().y - y));
                    // Where rooms cover the same place, one plate is enough.
                    bool known = std::any_of(cells.begin(), cells.end(), [&](const Rect& one) { return one.Center() == cell.Center(); });
                    if (!known) cells.push_back(cell);
                }
            }
        }
    }

    void Plate(const Rect& cell, Vector2 nose, bool roundsEdges) {
        Vector2 c = cell.Center();
        bool above = Occupied(c.x, cell.Max().y + 0.1f), below = Occupied(c.x, cell.y - 0.1f);
        bool right = Occupied(cell.Max().x + 0.1f, c.y), left = Occupied(cell.x - 0.1f, c.y);
        bool atNose = std::fabs(cell.Max().x - nose.x) <= 0.01f && cell.y <= nose.y && nose.y <= cell.Max().y;
        // Rounded are cells at the lower or upper rim with an open side, but neither the one
        // behind the cockpit nor those of a hull just one cell high.
        if (roundsEdges && !atNose && above != below && !(left && right) && hull.height > cell.height + 0.1f)
            return Put(kit.Decorations[Fillet].Sprite, "Rounded edge module", c, cell.Size(), 0, !left, above);
        constexpr float Narrow = 0.6f * PlateSize;
        const bool endsLeft = !left, endsRight = !right && !atNose;
        // Used with an outline and a complete kit. A cell with a neighbour only above takes a
        // lower corner, one with a neighbour only below an upper corner, and one with neither an
        // end piece. The art is mirrored when only the right side is open.
        if (!roundsEdges && kit.Decorations.size() >= Whole && !(above && below) && (endsLeft || endsRight)) {   // the hull's own corners are round, too
            const bool narrow = cell.width < Narrow;
            const Art art = above ? (narrow ? NarrowCornerBelow : CornerBelow) : below ? (narrow ? NarrowCorner : Corner) : narrow ? NarrowEnd : End;
            return Put(kit.Decorations[art].Sprite, "Hull corner", c, cell.Size(), 0, !endsLeft);
        }
        if (cell.width < Narrow) return Put(kit.Panels.back(), "Hull module 3", c, cell.Size(), 0);
        // Spreads four panels so that neighbours differ: column 1 in row 0 gives 7 % 4 = 3, column
        // 1 in row 1 gives 18 % 4 = 2. Create has made sure that there are four.
        const int kind = std::abs(7 * RoundToInt((cell.x - hull.x) / PlateSize) + 11 * RoundToInt((cell.y - hull.y) / PlateSize)) % 4;
        Put(kit.Panels[static_cast<size_t>(kind)], "Hull module " + std::to_string(kind), c, cell.Size(), 0);
    }

    void Outline(const ShipIntroModel::OutlinePart& part) {
        const Rect& r = part.Bounds;
        Vector2 c = r.Center();
        if (part.Kind == Kind::Engine) {
            // Too narrow an engine is widened to the left while its right edge stays: 8 by 6
            // becomes 8.82 wide.
            float width = std::max(r.width, 1.47f * r.height);
            Mount(r, width);
            return Put(kit.Decorations[Engine].Sprite, "Outline engine: " + part.Name, {r.Max().x - width / 2, c.y}, {width, r.height}, 1);
        }
        if (part.Name.starts_with("Fin") && kit.Decorations.size() >= Whole) RaiseFin(r, !part.FlipY);
        if (part.Kind == Kind::Corner && (Occupied(c.x, r.y - 0.1f) || Occupied(c.x, r.Max().y + 0.1f)))
            return Put(kit.Decorations[Fillet].Sprite, "Outline corner: " + part.Name, c, r.Size(), -1, part.FlipX, part.FlipY);
        for (float x = r.x; x < r.Max().x - 0.01f; x += PlateSize) {
            float width = std::min(PlateSize, r.Max().x - x);
            Put(kit.Panels.back(), "Outline strip: " + part.Name, {x + width / 2, c.y}, {width, r.height}, -1);
        }
    }

    // From the corner beside the hull up and back, or down.
    void RaiseFin(const Rect& corner, bool down) {
        constexpr Vector2 Size{6.4f, 4.8f};
        constexpr int BehindTheHull = -3;
        // This height hides the member of the same name, which Put still uses. For a corner from 0
        // to 2, a fin going up covers 0 to 4.8, and one going down -2.8 to 2.
        const float root = down ? corner.Max().y - Size.y / 2 : corner.y + Size.y / 2;
        Put(kit.Decorations[Fin].Sprite, "Fin", {corner.Max().x + 1 - Size.x / 2, root}, Size, BehindTheHull, false, down);
    }

    // Holds an engine that stands free, on the nearest room above or below it.
    void Mount(const Rect& engine, float engineWidth) {
        float right = engine.Max().x, left = right - 0.46f * engineWidth, middle = engine.Center().y;
        // Only the front 46 percent of the engine is to be held; if a room already lies behind its
        // middle, no mounting is needed.
        if (!kit.ThrusterMount || Occupied((left + right) / 2, middle)) return;
        const Rect* room = nullptr;
        float gap = 0;
        for (const Rect& one : rooms) {
            float shared = std::min(right, one.Max().x) - std::max(left, one.x);
            // A room has to share a quarter of that front part or one unit, whichever is less, and
            // must not span the engine's middle height, as it would then be neither above nor
            // below.
            if (shared < std::min((right - left) / 4, 1.0f) || (one.y < middle && one.Max().y > middle)) continue;
            float away = std::max(one.y >= middle ? one.y - engine.Max().y : engine.y - one.Max().y, 0.0f);
            if (room && away >= gap) continue;
            room = &one;
            gap = away;
        }
        if (!room || gap > 1.5f * engine.height) return;
        constexpr float Overlap = 0.18f;
        float aspect = kit.ThrusterMount->Size().x / kit.ThrusterMount->Size().y;
        // Long enough to cross the gap and reach into the engine, but no wider than the room. An
        // engine 4 high with a gap of 3 wants max(3.4, 1.4 + 3 + 0.18) = 4.58. If the room's width
        // cuts this below gap and overlap, the mounting couldn't reach and is left out.
        float height = std::min(std::max(0.85f * engine.height, 0.35f * engine.height + gap + Overlap), room->width / aspect);
        if (height < gap + Overlap) return;
        float width = aspect * height;
        bool mirrored = room->Max().x - left < width, hangs = room->y >= middle;
        float x = std::max(std::min(mirrored ? right - width : left, room->Max().x - width), room->x);
        float y = hangs ? room->y + Overlap - height : room->Max().y - Overlap;
        Put(kit.ThrusterMount, hangs ? "Rounded thruster mounting (lower)" : "Rounded thruster mounting (upper)", {x + width / 2, y + height / 2}, {width, height}, -1,
            mirrored, !hangs);
    }

    // One at the stern of up to three rows: the lowest, the middle one and the topmost.
    void Engines() {
        std::vector<Rect> rows;   // the leftmost cell of each
        for (const Rect& cell : cells) {
            auto row = std::find_if(rows.begin(), rows.end(), [&](const Rect& one) { return one.Center().y == cell.Center().y; });
            if (row == rows.end()) rows.push_back(cell);
            else if (cell.x < row->x) *row = cell;
        }
        std::sort(rows.begin(), rows.end(), [](const Rect& a, const Rect& b) { return a.Center().y < b.Center().y; });
        size_t count = std::min<size_t>(rows.size(), 3);
        for (size_t i = 0; i < count; ++i) {
            // Five rows give 0, 2 and 4. A single row is taken apart because count - 1 would be
            // zero.
            int row = count == 1 ? 0 : RoundToInt(static_cast<float>((rows.size() - 1) * i) / static_cast<float>(count - 1));
            const Rect& cell = rows[static_cast<size_t>(row)];
            // At 11 wide, the engine reaches 0.4 into the hull.
            Put(kit.Decorations[Engine].Sprite, "Engine + static exhaust", {cell.x - 5.1f, cell.Center().y}, {11, 7.5f}, 1);
        }
    }

    // On the highest cell, the one nearest to the middle.
    void Radar() {
        const Rect* top = &cells[0];
        float middle = hull.Center().x;
        for (const Rect& cell : cells) {
            float height = cell.Max().y, best = top->Max().y;
            // The tolerance grows with the heights and is zero when both are zero, hence the plain
            // comparison as well.
            bool same = std::fabs(height - best) < 1e-6f * std::max(std::fabs(height), std::fabs(best)) || height == best;
            if (same ? std::fabs(cell.Center().x - middle) < std::fabs(top->Center().x - middle) : height > best) top = &cell;
        }
        Put(kit.Decorations[Dish].Sprite, "Radar", {top->Center().x, top->Max().y + 2.3f}, {6, 5}, 1);
        if (kit.Decorations.size() >= Whole) Garden(*top);
    }

    // Under glass on a roof, beside the dish: on the highest plate that is free.
    void Garden(const Rect& dish) {
        const Rect* roof = nullptr;
        for (const Rect& cell : cells) {
            // At least 7.2 from the middle of the dish's cell, so the cell under the dish is never
            // chosen.
            const bool free = cell.width == PlateSize && !Occupied(cell.Center().x, cell.Max().y + 0.1f) && std::fabs(cell.Center().x - dish.Center().x) >= 0.9f * PlateSize;
            if (free && (!roof || cell.Max().y > roof->Max().y)) roof = &cell;
        }
        if (roof) Put(kit.Decorations[Dome].Sprite, "Garden", {roof->Center().x, roof->Max().y + 1.5f}, {7, 3.5f}, 1);
    }

    const std::vector<Rect>& rooms;
    const ShipExteriorLibrary& kit;
    Ref<Object> root;
    Rect hull;
    std::vector<Rect> cells;
};

}

Ref<Object> ShipIntroModel::Create(const std::vector<Rect>& rooms, const Ref<ShipExteriorLibrary>& kit, const Ref<Object>& parent, const std::vector<OutlinePart>* outline) {
    // Four decorations reach up to the dish, which are used without further checks; the later ones
    // are used only if the kit has them all.
    if (rooms.empty() || !kit || kit->Panels.size() < 4 || kit->Decorations.size() < 4) return nullptr;
    return Builder(rooms, *kit, parent).Build(outline);
}

Bounds ShipIntroModel::BoundsOf(const Ref<Object>& model) {
    Bounds bounds(model->Position(), {});
    bool first = true;
    for (const Ref<SpriteRenderer>& part : model->GetAllBelow<SpriteRenderer>()) {
        // The first picture replaces the starting value, so the model's own place doesn't widen
        // the result.
        if (first) bounds = part->WorldBounds();
        else bounds.Include(part->WorldBounds());
        first = false;
    }
    return bounds;
}
