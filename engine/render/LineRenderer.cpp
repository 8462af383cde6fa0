/*
 * Turns rows of points into flat bands of triangles that face the viewer, for lines with set
 * points and for trails behind a moving object. Ribbon::Build makes the geometry and refills the
 * caller's lists; both renderers call it from Draw, as the band's sides depend on the camera's
 * direction. A trail gathers its points in LateUpdate and keeps their times of birth in a second
 * list, so the two must change together. Bounds come from the points and the widest width, without
 * building the band.
 */
#include "engine/render/LineRenderer.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE_ENUM(Ribbon::TextureMode, Stretched, Repeated)
DESCRIBE(Ribbon, startWidth, endWidth, widthMultiplier, width, gradient, capVertices, cornerVertices, textureMode, textureScale)
DESCRIBE_FROM(LineRenderer, Renderer, points, worldSpace, closed, look)
DESCRIBE_FROM(TrailRenderer, Renderer, seconds, shortestStep, emitting, look, Clear)

namespace {

Vector3 Unit(Vector3 v) {
    float length = v.Length();
    return length > 1e-6f ? v / length : Vector3();
}

Bounds BoundsOf(std::span<const Vector3> points, float width) {
    if (points.empty()) return {};
    Bounds bounds(points[0], {});
    for (Vector3 point : points) bounds.Include(point);
    // The whole width goes in, not half of it, because the cut at a sharp corner can reach that
    // far from its point.
    bounds.Grow(width);
    return bounds;
}

// The two plain widths count even when the curve replaces them, so this may come out larger than
// what is drawn.
float Widest(const Ribbon& look) {
    float widest = std::max(look.startWidth, look.endWidth);
    for (const Curve::Key& key : look.width.keys) widest = std::max(widest, key.value);
    return widest * look.widthMultiplier;
}

}

// From 0.1 to 0.3 with a multiplier of 2, the middle of the way gives 0.2 * 2 = 0.4.
float Ribbon::WidthAt(float way) const {
    return (width.keys.empty() ? LerpUnclamped(startWidth, endWidth, way) : width.At(way)) * widthMultiplier;
}

void Ribbon::Build(std::span<const Vector3> points, bool closed, Vector3 view, std::vector<Vertex>& vertices, std::vector<uint32_t>& triangles) const {
    vertices.clear();
    triangles.clear();
    size_t count = points.size();
    if (count < 2) return;
    size_t legs = closed ? count : count - 1;
    float total = 0;
    for (size_t i = 0; i < legs; ++i) total += Distance(points[i], points[(i + 1) % count]);
    // Points that all lie on one spot would make the cuts divide by zero.
    if (total <= 0) return;

    // A cut across the band: `along` moves it for round ends, `half` is its half width.
    auto cut = [&](Vector3 at, Vector3 side, float half, float distance, float along, Vector3 direction) {
        float way = distance / total;
        Color32 color = gradient.At(way);
        float u = (textureMode == TextureMode::Stretched ? way : distance) * textureScale;
        for (int edge = 0; edge < 2; ++edge) {
            vertices.push_back({at + direction * along + side * (edge ? half : -half), {u, static_cast<float>(edge)}, color, {way, static_cast<float>(edge)}});
        }
        auto last = static_cast<uint32_t>(vertices.size());
        // The first cut has nothing to join. With four corners in the list the triangles are 0 1 3
        // and 0 3 2.
        if (last >= 4) {
            for (uint32_t back : {4u, 3u, 1u, 4u, 1u, 2u}) triangles.push_back(last - back);
        }
    };
    auto sideOf = [&](Vector3 direction) { return Unit(Cross(view, direction)); };

    float distance = 0;
    Vector3 before, beforeSide;
    // A closed line begins at a corner too, so the leg from the last point back to the first gives
    // the side it arrives with.
    if (closed) {
        before = Unit(points[0] - points[count - 1]);
        beforeSide = sideOf(before);
    }
    // One round more than there are legs: an open line ends on its last point, a closed one meets
    // its first again at the full distance, so colour and texture run to their end there.
    for (size_t i = 0; i <= legs; ++i) {
        Vector3 at = points[i % count];
        bool last = i == legs;
        Vector3 direction = last && !closed ? before : Unit(points[(i + 1) % count] - at);
        if (direction == Vector3()) direction = before;   // two points on one spot
        Vector3 side = sideOf(direction);
        float half = WidthAt(distance / total) / 2;
        if (i == 0 && !closed) {
            for (int step = 0; step < capVertices; ++step) {
                // A half circle from its tip inwards. With two cap vertices and half = 1 the cuts
                // reach 0 to each side at 1 behind the point, then 0.71 at 0.71 behind; the full
                // cut after the loop ends it.
                float angle = static_cast<float>(step) / static_cast<float>(capVertices) * Pi / 2;
                cut(at, side, half * std::sin(angle), 0, -half * std::cos(angle), direction);
            }
            cut(at, side, half, 0, 0, direction);
        } else if (last && !closed) {
            cut(at, side, half, distance, 0, direction);
            for (int step = capVertices - 1; step >= 0; --step) {
                float angle = static_cast<float>(step) / static_cast<float>(capVertices) * Pi / 2;
                cut(at, side, half * std::sin(angle), distance, half * std::cos(angle), direction);
            }
        } else {
            float together = Clamp(Dot(beforeSide, side), -1.0f, 1.0f);
            if (cornerVertices == 0 || together > 0.999f) {
                // One cut along the corner's middle, longer the sharper the corner is, within reason.
                Vector3 middle = Unit(beforeSide + side);
                if (middle == Vector3()) middle = side;
                // At a right angle the middle is 45 degrees off the side, so the cut grows to half
                // / 0.71 and the legs keep their width. The 0.5 limits it to twice the half width,
                // reached at a turn of 120 degrees.
                cut(at, middle, half / std::max(Dot(middle, side), 0.5f), distance, 0, direction);
            } else {
                // Both sides are included: one corner vertex gives three cuts, on the old side,
                // halfway and on the new side.
                for (int step = 0; step <= cornerVertices + 1; ++step) {
                    float way = static_cast<float>(step) / static_cast<float>(cornerVertices + 1);
                    Vector3 turned = Unit(beforeSide * (1 - way) + side * way);
                    cut(at, turned == Vector3() ? side : turned, half, distance, 0, direction);
                }
            }
        }
        if (!last) distance += Distance(at, points[(i + 1) % count]);
        before = direction;
        beforeSide = side;
    }
}

// --- Lines

void LineRenderer::TakeLookOf(const LineRenderer& other) {
    material = other.material;
    sortingLayer = other.sortingLayer;
    order = other.order;
    worldSpace = other.worldSpace;
    look = other.look;
    SetValues(other.Values());
}

Bounds LineRenderer::Around() const { return BoundsOf(points, Widest(look)); }

Bounds LineRenderer::LocalBounds() {
    if (!worldSpace) return Around();
    Matrix toLocal = object->ToLocal();
    Bounds world = Around(), local(toLocal.Point(world.center), {});
    // Each bit of corner picks a sign, so 5 is +x, -y, +z. All eight are needed, as a turned
    // object can make any of them the outermost.
    for (int corner = 0; corner < 8; ++corner) {
        Vector3 e = world.extents;
        local.Include(toLocal.Point(world.center + Vector3(corner & 1 ? e.x : -e.x, corner & 2 ? e.y : -e.y, corner & 4 ? e.z : -e.z)));
    }
    return local;
}

Bounds LineRenderer::WorldBounds() { return worldSpace ? Around() : Renderer::WorldBounds(); }

void LineRenderer::Draw(DrawList& list) {
    // The view direction must be in the same space as the points, or the band would not face the
    // camera.
    look.Build(points, closed, worldSpace ? list.forward : object->DirectionToLocal(list.forward), vertices, triangles);
    if (triangles.empty()) return;
    DrawItem& item = AddItem(list);
    item.Show(vertices, triangles);
    if (!worldSpace) return;
    item.matrix = nullptr;
    // Depth of the first point along the view. There is one, since triangles need at least two
    // points.
    item.distance = Dot(points[0] - list.eye, list.forward);
}

// --- Trails

void TrailRenderer::OnEnable() {
    Renderer::OnEnable();
    Clear();
}

void TrailRenderer::Clear() {
    points.clear();
    born.clear();
}

// Births ascend, so expired points are all at the front. Without emitting nothing is added and the
// rest runs out by age.
void TrailRenderer::LateUpdate() {
    double now = Time::Now();
    size_t old = 0;
    while (old < born.size() && born[old] + seconds <= now) ++old;
    points.erase(points.begin(), points.begin() + static_cast<ptrdiff_t>(old));
    born.erase(born.begin(), born.begin() + static_cast<ptrdiff_t>(old));
    if (!emitting) {
        wasEmitting = false;
        return;
    }
    if (!wasEmitting) Clear();   // a new one does not continue where the last one ended
    wasEmitting = true;
    Vector3 at = object->Position();
    // The last point travels with the object until it is far enough from the one before.
    if (points.size() < 2 || Distance(points[points.size() - 2], at) >= shortestStep) {
        points.push_back(at);
        born.push_back(now);
    }
    // With a step of 0.1 and 0.04 moved per frame, the points are 0 and 0.04, then 0 and 0.08,
    // then 0, 0.08 and 0.12: the follower stays where it last was and a new one takes over. Its
    // birth is renewed too, so it does not age while it follows.
    points.back() = at;
    born.back() = now;
}

Bounds TrailRenderer::WorldBounds() { return BoundsOf(points, Widest(look)); }

Bounds TrailRenderer::LocalBounds() {
    Bounds world = WorldBounds();
    return {object->PointToLocal(world.center), world.Size()};
}

void TrailRenderer::Draw(DrawList& list) {
    if (points.size() < 2) return;
    look.Build(points, false, list.forward, vertices, triangles);
    if (triangles.empty()) return;
    DrawItem& item = AddItem(list);
    item.Show(vertices, triangles);
    item.matrix = nullptr;
}
