/*
 * Fills its area with as many slots as the grid's cell size, spacing and padding leave room for,
 * whatever the grid holds. The frames are drawn first and the ghosts, if there are any, over them.
 */
#include "game/interface/EmptySlots.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Layout.h"

DESCRIBE_FROM(EmptySlots, Graphic, grid, sprite, ghosts)

void EmptySlots::Build(GraphicMesh& mesh, Rect area, float) {
    if (!grid || !sprite) return;
    constexpr float CanvasUnit = 100;   // of them are one unit of the world
    const Vector2 cell = grid->CellSize(), step = cell + grid->Spacing();
    const Padding& padding = grid->GetPadding();
    const float left = area.x + static_cast<float>(padding.left), top = area.Max().y - static_cast<float>(padding.top);
    std::vector<Rect> slots;
    // Rows go down from the top, y being a slot's lower edge. Cells of 100 with gaps of 10 fit
    // three times into 320: at 0, 110 and 220.
    for (float y = top - cell.y; y >= area.y; y -= step.y) {
        for (float x = left; x + cell.x <= area.Max().x; x += step.x) slots.emplace_back(x, y, cell.x, cell.y);
    }
    mesh.Use(sprite->texture.get(), material.get());
    for (const Rect& slot : slots) SpriteShape::Sliced(*sprite, slot, mesh.vertices, mesh.triangles, CanvasUnit / sprite->pixelsPerUnit);
    constexpr float Share = 0.5f;   // of the slot's height
    for (size_t i = 0; i < slots.size() && !ghosts.empty(); ++i) {
        const Sprite& ghost = *ghosts[i % ghosts.size()];
        // Keeps the ghost's proportions: in a cell 100 high, a sprite of 40 x 80 becomes 25 x 50.
        const float high = Share * cell.y, wide = high * ghost.Size().x / ghost.Size().y;
        const Vector2 middle = slots[i].Center();
        Vertex corners[4];
        SpriteShape::Simple(ghost, {middle.x - wide / 2, middle.y - high / 2, wide, high}, corners);
        mesh.Use(ghost.texture.get(), material.get());
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (Vertex& corner : corners) {
            corner.color = Color(0.62f, 0.55f, 1, 0.6f);
            mesh.vertices.push_back(corner);
        }
        // The quad's indices count from its own first corner, so with 16 vertices before it corner
        // 2 becomes 18.
        for (uint32_t corner : SpriteShape::QuadTriangles) mesh.triangles.push_back(first + corner);
    }
}
