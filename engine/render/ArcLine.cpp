/*
 * Turns radius and angle into points for the LineRenderer and, where a MeshRenderer stands beside
 * it, into a fan of triangles over the same points. The setters for both draw again at once; a new
 * fill colour shows only with the next drawing.
 */
#include "engine/render/ArcLine.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/MeshRenderer.h"

DESCRIBE(ArcLine, radius, angle, visible, fill, SetVisible)

void ArcLine::OnCreate() {
    Draw();
    SetVisible(visible);
}

void ArcLine::OnDestroy() {
    if (mesh) Discard(mesh);
}

void ArcLine::SetRadius(float worldUnits) {
    radius = worldUnits;
    Draw();
}

void ArcLine::SetAngle(float degrees) {
    angle = degrees;
    Draw();
}

void ArcLine::SetVisible(bool on) {
    visible = on;
    object->Get<LineRenderer>()->SetEnabled(on);
    if (const Ref<MeshRenderer> filled = object->Get<MeshRenderer>()) filled->SetEnabled(on);
}

void ArcLine::Draw() {
    Ref<LineRenderer> line = object->Get<LineRenderer>();
    float whole = Clamp(angle, 0.0f, 360.0f);
    int steps = std::max(CeilToInt(whole / 5), 1);
    line->worldSpace = false;
    line->closed = true;
    line->points.clear();
    if (whole < 360) line->points.emplace_back();
    // An open sector needs one rim point more than it has steps; a whole circle doesn't, since its
    // last would fall on its first. 90 degrees make 18 steps: the middle, then 19 points from -45
    // to 45.
    for (int i = 0; i < steps + (whole < 360 ? 1 : 0); ++i)
        line->points.emplace_back(Direction(whole * (static_cast<float>(i) / static_cast<float>(steps) - 0.5f)) * radius);
    const Ref<MeshRenderer> filled = object->Get<MeshRenderer>();
    if (!filled) return;
    if (!mesh) filled->mesh = mesh = Mesh::Make("Sector");
    mesh->Clear();
    constexpr float Soft = 30;   // degrees from each side
    const float last = static_cast<float>(line->points.size()) - 1;
    for (const Vector3& corner : line->points) {
        // Place 0 is the middle of an open sector. At 90 degrees last is 19: places 1 and 19 get
        // no alpha, 4 and 16 half, 7 to 13 all of it.
        const float place = static_cast<float>(mesh->vertices.size()), fromSide = std::min(place - 1, last - place) * 5;
        const float share = corner == Vector3() ? 0 : whole < 360 ? std::min(fromSide / Soft, 1.0f) : 1;
        mesh->vertices.push_back({corner, {}, Color32(fill.WithAlpha(fill.a * share)), {}});
    }
    for (uint32_t i = 2; i < mesh->vertices.size(); ++i) mesh->triangles.insert(mesh->triangles.end(), {0, i - 1, i});
    mesh->Changed();
}
