/*
 * Turns a gradient into a coloured mesh, a strip or a disc of rings, for a canvas or the world.
 * OnCreate picks one of the two outputs; BuildMesh derives the colour points, lays out vertices
 * from them in a fixed order and hands the mesh over. UpdateMeshColors relies on that order to
 * recolour without a rebuild, and MeshGraphic stretches the shared mesh over its area.
 */
#include "game/scenery/GradientMesh.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

DESCRIBE_ENUM(GradientMesh::GradientType, Linear, Radial)
DESCRIBE(GradientMesh, gradient, gradientType, sectorCount, sortingLayer, orderInLayer, useMaterial, isCanvas, BuildMesh)
DESCRIBE_FROM(MeshGraphic, Graphic)

void MeshGraphic::Build(GraphicMesh& mesh, Rect area, float) {
    if (!shown) return;
    mesh.Use(nullptr, material.get());
    // Positions run from -0.5 to 0.5, so centre plus position times size fills the area from edge
    // to edge.
    for (const Vertex& vertex : shown->vertices) mesh.Corner(area.Center() + vertex.position.XY() * area.Size(), vertex.uv, vertex.color);
    mesh.triangles = shown->triangles;
}

void GradientMesh::OnCreate() {
    // BuildGradientPoints takes the front and back of its points, so there has to be a key.
    if (gradient.colors.empty()) gradient = Gradient({0, 1, 0}, {1, 0, 0});
    if (isCanvas) {
        graphic = object->GetOrAdd<MeshGraphic>();
        graphic->pointerTarget = false;
        if (!graphic->GetMaterial()) graphic->SetMaterial(useMaterial);
    } else {
        renderer = object->GetOrAdd<MeshRenderer>();
        if (!renderer->material) renderer->material = useMaterial;
    }
    BuildMesh();
}

void GradientMesh::OnDestroy() {
    if (mesh) Discard(mesh);
}

// The gradient's keys in order, from 0 to 1. A step becomes two points close together, so that the edge is hard.
void GradientMesh::BuildGradientPoints() {
    colorPoints.clear();
    auto add = [this](float time) { colorPoints.push_back({gradient.At(time), time}); };
    auto sort = [this] {
        std::stable_sort(colorPoints.begin(), colorPoints.end(), [](const auto& a, const auto& b) { return a.position < b.position; });
    };
    for (const Gradient::ColorKey& key : gradient.colors) add(key.time);
    for (const Gradient::AlphaKey& key : gradient.alphas) {
        // An alpha key at the time of a colour key would only double that point.
        bool there = std::any_of(colorPoints.begin(), colorPoints.end(), [&](const auto& point) { return Approximately(point.position, key.time); });
        if (!there) add(key.time);
    }
    sort();
    // The end colours are carried out to 0 and 1: keys at 0.2 and 0.7 give points at 0, 0.2, 0.7
    // and 1.
    if (colorPoints.front().position > 0) colorPoints.insert(colorPoints.begin(), {colorPoints.front().color, 0});
    if (colorPoints.back().position < 1) colorPoints.push_back({colorPoints.back().color, 1});
    if (!gradient.stepped) return;
    // The count is taken once because add makes the list longer. Points 0, 0.5 and 1 become 0,
    // 0.0001, 0.5, 0.5001 and 1.
    for (size_t i = 0, count = colorPoints.size() - 1; i < count; ++i) add(colorPoints[i].position + 0.0001f);
    sort();
}

void GradientMesh::BuildMesh() {
    sectorCount = std::max(sectorCount, 3);
    if (!mesh) mesh = Mesh::Make("GradientMesh");
    mesh->Clear();
    BuildGradientPoints();
    auto add = [this](Vector2 at, Vector2 uv, const Color& color) { mesh->vertices.push_back({at, uv, Color32(color), {}}); };
    auto triangle = [this](uint32_t a, uint32_t b, uint32_t c) { mesh->triangles.insert(mesh->triangles.end(), {a, b, c}); };
    auto count = static_cast<uint32_t>(colorPoints.size());
    if (gradientType == GradientType::Linear) {
        for (uint32_t i = 0; i < count; ++i) {
            float height = colorPoints[i].position - 0.5f;
            for (float x : {0.0f, 1.0f}) add({x - 0.5f, height}, {x, height}, colorPoints[i].color);
            if (i == 0) continue;
            // Point i owns corner 2i on the left and 2i + 1 on the right; for i = 1 the triangles
            // are 0 2 3 and 3 1 0.
            triangle(2 * i - 2, 2 * i, 2 * i + 1);
            triangle(2 * i + 1, 2 * i - 1, 2 * i - 2);
        }
    } else {
        auto sectors = static_cast<uint32_t>(sectorCount);
        add({}, {}, colorPoints[0].color);
        for (uint32_t i = 1; i < count; ++i) {
            // With 8 sectors, i = 2 has inner 1 and outer 9. For i = 1 inner wraps below zero, but
            // the fan around the centre does not use it.
            uint32_t inner = sectors * (i - 1) + 1 - sectors, outer = sectors * (i - 1) + 1;   // first corners of two rings
            for (uint32_t j = 0; j < sectors; ++j) {
                add(Direction(static_cast<float>(j) * 360 / static_cast<float>(sectors)) * (colorPoints[i].position / 2), {}, colorPoints[i].color);
                // The last sector joins up with the ring's first corner.
                uint32_t next = (j + 1) % sectors;
                if (i == 1) {
                    triangle(0, outer + next, outer + j);
                    continue;
                }
                triangle(inner + j, inner + next, outer + j);
                triangle(inner + next, outer + next, outer + j);
            }
        }
    }
    mesh->Changed();
    if (graphic) {
        graphic->shown = mesh;
        graphic->Changed();
    }
    if (!renderer) return;
    renderer->mesh = mesh;
    renderer->sortingLayer = sortingLayer;
    renderer->order = orderInLayer;
}

void GradientMesh::UpdateMeshColors() {
    size_t before = colorPoints.size();
    BuildGradientPoints();
    // With another number of points the vertices no longer match them, so the mesh is built anew.
    if (!mesh || colorPoints.size() != before) return BuildMesh();
    size_t sectors = static_cast<size_t>(sectorCount);
    for (size_t i = 0; i < mesh->vertices.size(); ++i) {
        // Undoes the order of BuildMesh: with 8 sectors, vertex 0 is point 0, vertices 1 to 8 are
        // point 1, and 9 starts point 2.
        size_t point = gradientType == GradientType::Linear ? i / 2 : i == 0 ? 0 : (i - 1) / sectors + 1;
        mesh->vertices[i].color = Color32(colorPoints[point].color);
    }
    mesh->Changed(false);
    if (graphic) graphic->Changed();
}

int GradientMesh::getTriangleCount() const { return mesh ? static_cast<int>(mesh->triangles.size() / 3) : 0; }
