/*
 * Draws a closed outline as a filled area with a band around it and gives the same points to the
 * object's OutlineCollider. Build makes all of this at once and does nothing while built is set,
 * so a change to the points must clear it. OnEnable, LocalBounds and Draw call Build first.
 */
#include "engine/render/OutlineShape.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Texture.h"

DESCRIBE_FROM(OutlineShape, Renderer, points, smooth, steps, fill, line, fillTexture, textureSize, lineWidth)

void Triangulate(const std::vector<Vector3>& polygon, std::vector<uint32_t>& triangles) {
    triangles.clear();
    static std::vector<uint32_t> left;   // corners not cut off yet
    left.resize(polygon.size());
    float area = 0;
    for (size_t i = 0; i < left.size(); ++i) {
        left[i] = static_cast<uint32_t>(i);
        area += Cross(Vector2(polygon[i]), Vector2(polygon[(i + 1) % polygon.size()]));
    }
    // The sum is twice the signed area, negative when the corners run clockwise. The tests below
    // need them the other way round.
    if (area < 0) std::reverse(left.begin(), left.end());
    // Cuts off one corner after the other that holds none of the others.
    for (size_t i = 0, tried = 0; left.size() > 2 && tried < left.size();) {
        size_t count = left.size();
        i %= count;
        uint32_t corner[] = {left[(i + count - 1) % count], left[i], left[(i + 1) % count]};
        Vector2 a = polygon[corner[0]], b = polygon[corner[1]], c = polygon[corner[2]];
        // Zero counts as well, so corners on a straight line are cut off too, with an empty
        // triangle.
        bool ear = Cross(b - a, c - b) >= 0;
        for (size_t k = 0; k < count && ear; ++k) {
            Vector2 p = polygon[left[k]];
            if (left[k] == corner[0] || left[k] == corner[1] || left[k] == corner[2]) continue;
            ear = !(Cross(b - a, p - a) > 0 && Cross(c - b, p - b) > 0 && Cross(a - c, p - c) > 0);
        }
        if (!ear) {
            ++i;
            // Counts failures since the last cut. When all remaining corners have failed, as can
            // happen with an outline that crosses itself, the loop ends and the rest stays
            // unfilled.
            ++tried;
            continue;
        }
        triangles.insert(triangles.end(), std::begin(corner), std::end(corner));
        left.erase(left.begin() + static_cast<ptrdiff_t>(i));
        tried = 0;
    }
}

void OutlineShape::SetPoint(size_t index, Vector3 position) {
    points.at(index) = position;
    built = false;
}

void OutlineShape::OnEnable() {
    Renderer::OnEnable();
    Build();   // the collider must not wait for a camera
}

void OutlineShape::Build() {
    if (built) return;
    built = true;
    // Kept for their room: shapes may change every frame.
    static Spline curve({}, true);
    static std::vector<Vector3> way;
    way = points;
    if (smooth && points.size() > 2) {
        curve.knots.resize(points.size());
        for (size_t i = 0; i < points.size(); ++i) curve.knots[i].position = points[i];
        // Four points with 8 steps give 33 samples, of which 32 stay. The repeat has to go because
        // filling and band both close the ring themselves.
        curve.Sample(static_cast<int>(points.size()) * steps + 1, way);
        way.pop_back();   // the first one again
    }
    inside.clear();
    bounds = {};
    for (Vector3 point : way) {
        if (inside.empty()) bounds = Bounds(point, {});
        bounds.Include(point);
        // The texture is tied to the object's space, not to the shape's size: with a textureSize
        // of 2, x = 3 gives u = 1.5.
        inside.push_back({point, {point.x / textureSize, point.y / textureSize}, fill, {}});
    }
    bounds.Grow(lineWidth);
    Triangulate(way, insideTriangles);
    Ribbon ribbon;
    ribbon.startWidth = ribbon.endWidth = lineWidth;
    ribbon.gradient = Gradient(line);
    // With a fixed view along z the band lies flat in the shape's plane and need not be rebuilt
    // when the camera turns.
    ribbon.Build(way, true, {0, 0, 1}, around, aroundTriangles);
    if (Ref<OutlineCollider> collider = object->Get<OutlineCollider>()) collider->SetPoints({way.begin(), way.end()});
}

Bounds OutlineShape::LocalBounds() {
    Build();
    return bounds;
}

void OutlineShape::Draw(DrawList& list) {
    Build();
    DrawItem& area = AddItem(list);
    area.Show(inside, insideTriangles);
    area.texture = fillTexture.get();
    if (lineWidth > 0) AddItem(list).Show(around, aroundTriangles);
}
