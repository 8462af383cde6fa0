#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"

// Where a flat shape lies: two axes, which also carry scale and mirroring, and an origin.
struct FlatPlace {
    Vector2 right{1, 0}, up{0, 1}, origin;

    FlatPlace() = default;
    FlatPlace(Vector2 right, Vector2 up, Vector2 origin) : right(right), up(up), origin(origin) {}
    explicit FlatPlace(const Matrix& place) : right(place.right), up(place.up), origin(place.origin) {}
    static FlatPlace At(Vector2 origin, float degrees) {
        Vector2 axis = Direction(degrees);
        return {axis, axis.Perpendicular(), origin};
    }

    Vector2 Point(Vector2 p) const { return right * p.x + up * p.y + origin; }
    Vector2 Vector(Vector2 v) const { return right * v.x + up * v.y; }
    float LargestScale() const { return std::max(right.Length(), up.Length()); }
    // This place as seen from a frame that is only moved and turned.
    FlatPlace SeenFrom(Vector2 frameOrigin, float cosine, float sine) const;
};

// A point, a line or a convex polygon (counter-clockwise), grown by a radius: what every collider consists of.
struct Convex {
    static constexpr int Most = 8;

    Vector2 points[Most];
    int count = 0;
    float radius = 0;

    static Convex Point(Vector2 at, float radius = 0);
    static Convex Segment(Vector2 a, Vector2 b, float radius = 0);
    static Convex Box(const FlatPlace& place, Vector2 size, float radius = 0);
    static Convex Capsule(const FlatPlace& place, Vector2 size);
    void Add(Vector2 point) { points[count++] = point; }
    void TurnLeft();   // puts the corners of a mirrored polygon in order again

    Vector2 Center() const;                          // mean of the corners
    void Reach(Vector2& low, Vector2& high) const;   // the box around it
    float Area() const;                              // without the rounded rim
    // Area, centre of area and inertia about that centre for a density of 1, rim included.
    float Spread(Vector2& center, float& inertia) const;
};

// How two shapes lie to each other.
struct ShapeGap {
    float distance = 0;   // below 0: how deep they overlap
    Vector2 onA, onB;     // the points nearest to each other
    Vector2 normal;       // from A towards B
};
ShapeGap Between(const Convex& a, const Convex& b);
float DistanceFrom(const Convex& shape, Vector2 point);     // 0 or less: inside
Vector2 NearestPoint(const Convex& shape, Vector2 point);   // the point itself when inside

struct TravelEnd {
    float distance = 0;   // travelled until then
    Vector2 normal;       // of the resting shape
    Vector2 point;        // on its surface
};
// A shape travels along a unit direction. One that starts inside or touching has travelled 0.
bool Travel(const Convex& moving, Vector2 direction, float length, const Convex& resting, TravelEnd& touch);
// The same for a point grown by a radius.
bool TravelPoint(Vector2 from, float radius, Vector2 direction, float length, const Convex& resting, TravelEnd& touch);

// Cuts a simple polygon, however hollow, into convex ones. Empty when its outline crosses itself or has no area.
std::vector<Convex> CutConvex(std::vector<Vector2> outline);
