/*
 * Builds and measures the corner and triangle lists of a mesh. Clear and Quad change only the
 * lists; Changed must follow to raise the version and, unless told otherwise, renew the bounds.
 */
#include "engine/render/Mesh.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"

DESCRIBE(Mesh)

Ref<Mesh> Mesh::Make(const std::string& name) {
    auto* mesh = new Mesh;
    mesh->name = name;
    return mesh;
}

Mesh::~Mesh() { Painter::Forget(device); }

void Mesh::Clear() {
    vertices.clear();
    triangles.clear();
    parts.clear();
}

void Mesh::Quad(Rect area, Rect uv, Color32 color) {
    auto first = static_cast<uint32_t>(vertices.size());
    // The corners go round from (0, 0) over (1, 0) and (1, 1) to (0, 1). Each also keeps this
    // place in extra, whatever uv is.
    for (int i = 0; i < 4; ++i) {
        float x = i == 1 || i == 2 ? 1.0f : 0.0f, y = i >= 2 ? 1.0f : 0.0f;
        vertices.push_back({{area.x + area.width * x, area.y + area.height * y, 0}, {uv.x + uv.width * x, uv.y + uv.height * y}, color, {x, y}});
    }
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) triangles.push_back(first + corner);
}

void Mesh::RecomputeBounds() {
    if (vertices.empty()) {
        bounds = {};
        return;
    }
    // Starting at a corner, not at zero, keeps the origin out of the bounds unless the mesh
    // reaches it.
    Vector3 low = vertices[0].position, high = low;
    for (const Vertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y), std::min(low.z, vertex.position.z)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y), std::max(high.z, vertex.position.z)};
    }
    bounds = Bounds::FromCorners(low, high);
}
