#include "engine/render/ArcLine.h"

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
    for (int i = 0; i < steps + (whole < 360 ? 1 : 0); ++i)
        line->points.emplace_back(Direction(whole * (static_cast<float>(i) / static_cast<float>(steps) - 0.5f)) * radius);
    const Ref<MeshRenderer> filled = object->Get<MeshRenderer>();
    if (!filled) return;
    if (!mesh) filled->mesh = mesh = Mesh::Make("Sector");
    mesh->Clear();
    for (const Vector3& corner : line->points) mesh->vertices.push_back({corner, {}, Color32(corner == Vector3() ? fill.WithAlpha(0) : fill), {}});
    for (uint32_t i = 2; i < mesh->vertices.size(); ++i) mesh->triangles.insert(mesh->triangles.end(), {0, i - 1, i});
    mesh->Changed();
}
