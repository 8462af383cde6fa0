/*
 * Builds a rounded outline as a closed band of triangles within a rectangle. Create puts it on a
 * stretched child of the parent and keeps it from being a pointer target, Configure stores the
 * sizes and calls Changed, and Build reads those sizes to fill the mesh.
 */
#include "game/dialogs/views/RoundedButtonStroke.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/ui/Layout.h"

DESCRIBE_FROM(RoundedButtonStroke, Graphic, strokeWidth, cornerRadius)

Ref<RoundedButtonStroke> RoundedButtonStroke::Create(Ref<Object> parent) {
    Ref<RectTransform> rect = RectTransform::Create("CanonicalStroke", parent);
    rect->Stretch();
    // The child stretches over its parent, so a layout there must not place it as one more item.
    rect->object->Add<LayoutElement>()->SetIgnoresLayout(true);
    Ref<RoundedButtonStroke> stroke = rect->object->Add<RoundedButtonStroke>();
    stroke->pointerTarget = false;
    return stroke;
}

void RoundedButtonStroke::Configure(Color tint, float width, float radius) {
    SetColor(tint);
    strokeWidth = std::max(width, 0.0f);
    cornerRadius = std::max(radius, 0.0f);
    Changed();
}

void RoundedButtonStroke::Build(GraphicMesh& mesh, Rect area, float pixelsPerUnit) {
    // An area of 100 by 20 cuts a radius of 18 to 10, so corner arcs can't overlap; the width
    // can't exceed the radius.
    float radius = std::min(cornerRadius, std::min(area.width, area.height) / 2), width = std::min(strokeWidth, radius);
    if (radius <= 0 || width <= 0) return;
    float pixel = 1 / std::max(0.01f, pixelsPerUnit);
    mesh.Use(nullptr, material.get());

    // Four rings, each so far inward. The stroke lies between the two in the middle; beside it, it fades over a pixel.
    const Vector2 centers[] = {{area.x + area.width - radius, area.y + area.height - radius},
                               {area.x + radius, area.y + area.height - radius},
                               {area.x + radius, area.y + radius},
                               {area.x + area.width - radius, area.y + radius}};
    const float inward[] = {-pixel, 0, width, width + pixel};
    for (int ring = 0; ring < 4; ++ring) {
        Color32 tint(255, 255, 255, ring == 1 || ring == 2 ? 255 : 0);
        for (int corner = 0; corner < 4; ++corner) {
            for (int k = 0; k <= SegmentsPerCorner; ++k) {
                // Corner 1 with k = 8 of 16 gives 135 degrees; the centers are listed in the same
                // turning order.
                float angle = 90 * (static_cast<float>(corner) + static_cast<float>(k) / SegmentsPerCorner);
                mesh.Corner(centers[corner] + Direction(angle) * std::max(0.0f, radius - inward[ring]), {}, tint);
            }
        }
    }
    constexpr uint32_t Around = 4 * (SegmentsPerCorner + 1);
    for (uint32_t ring = 0; ring < 3; ++ring) {
        for (uint32_t j = 0; j < Around; ++j) {
            // The modulo closes the ring: after point 67 comes point 0 of the same ring, not the
            // next one's first.
            uint32_t a = ring * Around + j, b = ring * Around + (j + 1) % Around;
            mesh.Triangle(a, b, a + Around);
            mesh.Triangle(b, b + Around, a + Around);
        }
    }
}
