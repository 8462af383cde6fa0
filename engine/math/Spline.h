#pragma once

#include <vector>

#include "engine/math/Vector.h"

// A smooth way through knots.
struct Spline {
    struct Knot {
        Vector3 position;
        Vector3 tangentIn, tangentOut;   // from the knot; used when it is not `automatic`
        bool automatic = true;           // as smooth as its neighbours allow
    };
    std::vector<Knot> knots;
    bool closed = false;

    Spline() = default;
    explicit Spline(const std::vector<Vector3>& points, bool closed = false);
    void Add(Vector3 position) { knots.push_back({position}); }

    Vector3 At(float way) const;         // 0 to 1 of its length, near enough; the origin without knots
    Vector3 Direction(float way) const;  // not of unit length
    float Length() const;
    void Sample(int count, std::vector<Vector3>& points) const;   // both ends among them

private:
    struct Leg {
        Vector3 a, b, c, d;              // two ends and the points that pull between them
        Vector3 At(float t) const;
    };
    size_t Legs() const { return knots.size() < 2 ? 0 : closed ? knots.size() : knots.size() - 1; }
    Leg LegAt(size_t index) const;
    Leg Find(float way, float& within) const;
};
