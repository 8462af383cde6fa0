#include "game/interface/EmptySlots.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Layout.h"

DESCRIBE_FROM(EmptySlots, Graphic, grid, sprite)

void EmptySlots::Build(GraphicMesh& mesh, Rect area, float) {
    if (!grid || !sprite) return;
    constexpr float CanvasUnit = 100;   // of them are one unit of the world
    const Vector2 cell = grid->CellSize(), step = cell + grid->Spacing();
    const Padding& padding = grid->GetPadding();
    const float left = area.x + static_cast<float>(padding.left), top = area.Max().y - static_cast<float>(padding.top);
    mesh.Use(sprite->texture.get(), material.get());
    for (float y = top - cell.y; y >= area.y; y -= step.y) {
        for (float x = left; x + cell.x <= area.Max().x; x += step.x)
            SpriteShape::Sliced(*sprite, {x, y, cell.x, cell.y}, mesh.vertices, mesh.triangles, CanvasUnit / sprite->pixelsPerUnit);
    }
}
