/*
 * Keeps a rectangle of cells and splits its ground into connected groups, with helpers that make
 * the dots and outlines for showing them. Resize must come first, then isUsed is filled in by the
 * owner, then FindGroups numbers the groups. FindBorderShapes works on one group's cells and reads
 * no ids.
 */
#include "game/planet/outlines/CellField.h"

#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/OutlineShape.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(Circkle, SpriteRenderer)

constexpr Cell Sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

void Circkle::OnPress() { SpriteRenderer->color = Color(1, 0, 0); }

void CellField::Resize(Cell to) {
    size = to;
    // Replaces the old cells, so references and pointers into them end here, and the owner has to
    // fill in the rest again.
    cells.assign(static_cast<size_t>(size.x * size.y), {});
    for (int x = 0; x < size.x; ++x) {
        for (int y = 0; y < size.y; ++y) (*this)[{x, y}].PozucjaNaGridzie = {x, y};
    }
}

std::vector<ZestawShepow> CellField::FindGroups() {
    // Forgetting the old ids lets this run again after isUsed has changed.
    for (CellData& cell : cells) cell.Id = -1;
    IleGrup = 0;
    std::vector<ZestawShepow> groups;
    for (const CellData& cell : cells) {
        std::vector<Cell> shape = FloodFill(cell.PozucjaNaGridzie);
        if (!shape.empty()) groups.push_back({std::move(shape), IleGrup++});
    }
    return groups;
}

std::vector<Cell> CellField::FloodFill(Cell from) {
    std::vector<Cell> shape, next{from};
    while (!next.empty()) {
        Cell at = next.back();
        next.pop_back();
        // A cell can be waiting several times, pushed by different neighbours; the id lets it in
        // once. Used also turns away places outside the field.
        if (!Used(at) || (*this)[at].Id != -1) continue;
        (*this)[at].Id = IleGrup;
        shape.push_back(at);
        // The stack hands out what was pushed last, so pushing backwards makes the right neighbour
        // the first to be explored.
        for (int side = 3; side >= 0; --side) next.push_back(at + Sides[side]);   // the first one comes next
    }
    return shape;
}

std::vector<Cell> CellField::FindBorderShapes(const std::vector<Cell>& shape) const {
    std::unordered_set<Cell> inside(shape.begin(), shape.end());
    std::vector<Cell> border;
    for (Cell at : shape) {
        for (Cell side : Sides) {
            // Places beyond the field are not in the set either, so ground at its rim counts as
            // border.
            if (inside.contains(at + side)) continue;
            border.push_back(at);
            // One open side is enough; going on would list a corner cell twice.
            break;
        }
    }
    return border;
}

Ref<Circkle> MakeDot(const Ref<Object>& prefab, const Ref<Object>& parent, Vector2 place, float scale, Color color) {
    Ref<Object> dot = Copy(prefab, place, {}, parent);
    dot->SetLocalScale(scale);
    Ref<Circkle> circle = dot->Get<Circkle>();
    circle->SpriteRenderer->color = color;
    return circle;
}

Ref<OutlineShape> CreateSpriteOutline(const Ref<Object>& prefab, const std::vector<Vector2>& vertices) {
    if (!prefab) {
        Log::Error("SpriteOutline prefab is not assigned!");
        return nullptr;
    }
    Ref<OutlineShape> outline = Copy(prefab, Vector3(), {})->Get<OutlineShape>();
    if (!outline) {
        Log::Error("SpriteOutlineController not found on the instantiated object!");
        return nullptr;
    }
    // The points go in backwards: a path that ran counterclockwise arrives clockwise.
    outline->points.assign(vertices.rbegin(), vertices.rend());
    outline->Changed();
    return outline;
}
