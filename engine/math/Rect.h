/*
 * Describes axis-aligned areas in the plane and boxes in space, and tells whether they hold a
 * point or overlap. Rect stores a corner and its full size, Bounds a center and half sizes; both
 * work out their other corners when asked. Rect leaves out its upper and right edge, so
 * neighbouring tiles share no point, while Bounds counts its whole surface. Neither sorts corners
 * or checks for negative sizes.
 */
#pragma once

#include "engine/math/Vector.h"

// An axis-aligned rectangle; y points up.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;   // x, y: lower left corner

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
    // low must be the smaller corner on both axes: (1, 2) and (4, 6) give width 3 and height 4;
    // swapped, they give negative sizes and a rectangle that contains nothing.
    static constexpr Rect FromCorners(Vector2 low, Vector2 high) {
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }

    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr Vector2 Size() const { return {width, height}; }

    // The lower and left edge belong to it, the others don't.
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    // Strict comparisons: spans from 0 to 2 and from 2 to 4 only touch, which is no overlap.
    constexpr bool Overlaps(const Rect& b) const {
        return b.x < x + width && x < b.x + b.width && b.y < y + height && y < b.y + b.height;
    }
    constexpr bool operator==(const Rect&) const = default;
};

// An axis-aligned box in the world.
struct Bounds {
    Vector3 center, extents;   // extents: half the size

    constexpr Bounds() = default;
    constexpr Bounds(Vector3 center, Vector3 size) : center(center), extents(size * 0.5f) {}
    // The constructor takes a full size and halves it: corners at 2 and 6 give center 4 and
    // extents 2.
    static constexpr Bounds FromCorners(Vector3 low, Vector3 high) { return {(low + high) * 0.5f, high - low}; }

    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2; }

    // Edges belong to it.
    constexpr bool Contains(Vector3 p) const {
        Vector3 low = Min(), high = Max();
        return p.x >= low.x && p.y >= low.y && p.z >= low.z && p.x <= high.x && p.y <= high.y && p.z <= high.z;
    }
    constexpr bool Overlaps(const Bounds& b) const {
        Vector3 low = Min(), high = Max(), otherLow = b.Min(), otherHigh = b.Max();
        return low.x <= otherHigh.x && high.x >= otherLow.x && low.y <= otherHigh.y && high.y >= otherLow.y &&
               low.z <= otherHigh.z && high.z >= otherLow.z;
    }
    // A default box is a point at the origin, and that point stays inside: adding (4, 2, 0) to it
    // gives center (2, 1, 0) and extents (2, 1, 0).
    void Include(Vector3 p) {
        Vector3 low = Min(), high = Max();
        *this = FromCorners({std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)},
                            {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)});
    }
    // Two opposite corners are enough, since the sides follow the axes.
    void Include(const Bounds& b) {
        Include(b.Min());
        Include(b.Max());
    }
    // Growing by 2 moves each face out by 1; the center stays.
    void Grow(float by) { extents += Vector3(by, by, by) * 0.5f; }   // by: added to the full size
};
