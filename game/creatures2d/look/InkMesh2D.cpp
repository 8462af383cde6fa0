/*
 * Collects coloured triangles in one mesh that is refilled between Begin and Finish. Begin empties
 * it and takes the target's world-to-local transform, the shape methods add to it through Vertex,
 * and Finish hands over the bounds gathered on the way. Shapes are built from one another: strokes
 * are quads with discs at their ends, and ribbons are chains of strokes.
 */
#include "game/creatures2d/look/InkMesh2D.h"

#include <array>

#include "engine/object/Object.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

namespace {

constexpr int MostSegments = 20;

// Points on the unit circle, so that a disc costs no sine.
const Vector2* CirclePoints(int segments) {
    // Built once, at the first call. Row n holds n + 1 points, the last equal to the first: i %
    // count gives angle 0 again, so the rim closes without a rounding gap. The caller must keep
    // segments within 1 to MostSegments.
    static const auto tables = [] {
        std::array<std::array<Vector2, MostSegments + 1>, MostSegments + 1> made;
        for (int count = 1; count <= MostSegments; ++count) {
            for (int i = 0; i <= count; ++i) {
                const float angle = 2 * Pi * static_cast<float>(i % count) / static_cast<float>(count);
                made[static_cast<size_t>(count)][static_cast<size_t>(i)] = {std::cos(angle), std::sin(angle)};
            }
        }
        return made;
    }();
    return tables[static_cast<size_t>(segments)].data();
}

}

InkMesh2D::InkMesh2D(Ref<Object> target, Ref<Material> material, int sortingOrder) : target(target) {
    mesh = Mesh::Make("Procedural 2D ink");
    mesh->vertices.reserve(8192);
    mesh->triangles.reserve(16384);
    meshRenderer = target->GetOrAdd<MeshRenderer>();
    meshRenderer->mesh = mesh;
    if (!material) {
        Ref<Shader> shader = Shader::Load("Brindlecast/Creatures2D/VertexColor");
        // Only a material made here is kept in ownedMaterial; one passed in belongs to the caller
        // and is not discarded by the destructor.
        material = ownedMaterial = Material::Make(shader ? shader : Shader::Load("Sprites/Plain"));
    }
    meshRenderer->material = material;
    meshRenderer->order = sortingOrder;
}

InkMesh2D::~InkMesh2D() {
    // The renderer stays on the target, so it must let go of the mesh before that is discarded,
    // unless it already shows another.
    if (meshRenderer && meshRenderer->mesh == mesh) meshRenderer->mesh = nullptr;
    Discard(mesh);
    if (ownedMaterial) Discard(ownedMaterial);
}

void InkMesh2D::Begin() {
    mesh->vertices.clear();
    mesh->triangles.clear();
    // Read once for the whole picture: if the target moved before Finish, earlier and later shapes
    // would no longer fit together.
    const Matrix toLocal = target->ToLocal();
    right = toLocal.right;
    up = toLocal.up;
    origin = toLocal.origin;
    // Inverted limits, so the first vertex sets both corners.
    low = {Infinity, Infinity};
    high = {-Infinity, -Infinity};
}

void InkMesh2D::Finish() {
    // With no vertices the limits are still infinite, so empty bounds are given instead.
    mesh->bounds = mesh->vertices.empty() ? Bounds() : Bounds::FromCorners(low, high);
    mesh->Changed(false);
}

void InkMesh2D::SetVisible(bool visible) {
    if (meshRenderer->Enabled() != visible) meshRenderer->SetEnabled(visible);
}

int InkMesh2D::Vertex(Vector2 world, Color32 color) {
    const Vector2 local = right * world.x + up * world.y + origin;
    low = {std::min(low.x, local.x), std::min(low.y, local.y)};
    high = {std::max(high.x, local.x), std::max(high.y, local.y)};
    mesh->vertices.push_back({local, {}, color, {}});
    return static_cast<int>(mesh->vertices.size()) - 1;
}

void InkMesh2D::Triangle(Vector2 a, Vector2 b, Vector2 c, Color32 color) {
    const uint32_t first = static_cast<uint32_t>(Vertex(a, color));
    Vertex(b, color);
    Vertex(c, color);
    mesh->triangles.insert(mesh->triangles.end(), {first, first + 1, first + 2});
}

void InkMesh2D::Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color32 color) {
    // Two triangles share the diagonal from a to c, so the corners must be given in order around
    // the edge.
    const uint32_t first = static_cast<uint32_t>(Vertex(a, color));
    Vertex(b, color);
    Vertex(c, color);
    Vertex(d, color);
    mesh->triangles.insert(mesh->triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void InkMesh2D::Plate(Vector2 center, Vector2 forward, Vector2 up, Vector2 halfSize, float bevel, Color32 color) {
    // The bevel may not exceed the shorter half side, or corners would cross. Half sizes 0.5 and
    // 0.2 with a bevel of 0.3 use 0.2, which brings both ends to a point.
    const float x = std::max(halfSize.x, 0.001f), y = std::max(halfSize.y, 0.001f), b = Clamp(bevel, 0, std::min(x, y));
    const Vector2 corners[] = {{b - x, y}, {x - b, y}, {x, y - b}, {x, b - y}, {x - b, -y}, {b - x, -y}, {-x, b - y}, {-x, y - b}};
    const uint32_t middle = static_cast<uint32_t>(Vertex(center, color));
    for (Vector2 corner : corners) Vertex(center + forward * corner.x + up * corner.y, color);
    // A fan around the middle; i % 8 + 1 leads from corner 8 back to corner 1.
    for (uint32_t i = 1; i <= 8; ++i) mesh->triangles.insert(mesh->triangles.end(), {middle, middle + i, middle + i % 8 + 1});
}

void InkMesh2D::Ellipse(Vector2 center, Vector2 radius, float degrees, Color32 color, int segments) {
    const uint32_t middle = static_cast<uint32_t>(Vertex(center, color));
    const int count = std::min(segments, MostSegments);
    if (count < 1) return;
    const Vector2 axis = degrees == 0 ? Vector2(1, 0) : Direction(degrees);
    const Vector2 along = axis * radius.x, across = axis.Perpendicular() * radius.y;
    const Vector2* rim = CirclePoints(count);
    // The rim has count + 1 vertices, so the last triangle finds its second corner without
    // wrapping around.
    for (int i = 0; i <= count; ++i) Vertex(center + along * rim[i].x + across * rim[i].y, color);
    for (uint32_t i = 1; i <= static_cast<uint32_t>(count); ++i) {
        mesh->triangles.insert(mesh->triangles.end(), {middle, middle + i, middle + i + 1});
    }
}

void InkMesh2D::Disc(Vector2 center, float radius, Color32 color, int segments) { Ellipse(center, {radius, radius}, 0, color, segments); }

void InkMesh2D::Taper(Vector2 a, Vector2 b, float widthA, float widthB, Color32 color, bool rounded) {
    // Points closer than about 0.001 have no usable direction; a fixed side keeps the stroke
    // drawable, and its discs still show a dot.
    const Vector2 way = b - a, side = way.LengthSquared() <= 1e-6f ? Vector2(0, 1) : way.Normalized().Perpendicular();
    Quad(a + side * widthA, b + side * widthB, b - side * widthB, a - side * widthA, color);
    if (!rounded) return;
    Disc(a, widthA, color, 10);
    Disc(b, widthB, color, 10);
}

void InkMesh2D::Ribbon(std::span<const Vector2> points, float startRadius, float endRadius, Color32 color) {
    // Fewer than two points draw nothing, and the division by zero for a single point is never
    // reached. Five points from radius 0.2 to 0 make the first piece run from 0.2 to 0.15. The
    // round ends fill the gaps at bends.
    const float last = static_cast<float>(points.size()) - 1;
    for (size_t i = 1; i < points.size(); ++i) {
        const float from = static_cast<float>(i - 1) / last, to = static_cast<float>(i) / last;
        Taper(points[i - 1], points[i], Lerp(startRadius, endRadius, from), Lerp(startRadius, endRadius, to), color);
    }
}
