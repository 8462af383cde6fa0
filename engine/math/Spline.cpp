/*
 * Turns knots into a chain of cubic Bezier curves and finds points and directions along it. A
 * position from 0 to 1 goes through Find, which picks the leg and the place within it; LegAt then
 * builds the control points, and the curve is evaluated there. Distances are measured along
 * straight lines between knots, so speed along the curve is only roughly even. Nothing is cached,
 * so knots may be changed between calls.
 */
#include "engine/math/Spline.h"

Spline::Spline(const std::vector<Vector3>& points, bool closed) : closed(closed) {
    for (Vector3 point : points) Add(point);
}

// The weights add up to 1: t = 0 gives a, t = 1 gives d, and t = 0.5 weighs the four points 1/8,
// 3/8, 3/8 and 1/8.
Vector3 Spline::Leg::At(float t) const {
    float u = 1 - t;
    return a * (u * u * u) + b * (3 * u * u * t) + c * (3 * u * t * t) + d * (t * t * t);
}

// index must be below Legs(); the remainder leads the last leg of a closed spline back to knot 0.
// With open automatic knots at x = 0, 3 and 9, leg 1 has reach 6 and tangents of length 2, so its
// control points are 3, 5, 7 and 9.
Spline::Leg Spline::LegAt(size_t index) const {
    size_t count = knots.size();
    const Knot &from = knots[index], &to = knots[(index + 1) % count];
    // An automatic tangent runs along the line between the neighbours, a third of the way to the next knot.
    auto tangent = [&](size_t i, float reach) {
        // An end of an open spline stands in for its missing neighbour, so its tangent points
        // along its only leg.
        bool first = i == 0 && !closed, last = i + 1 == count && !closed;
        Vector3 before = knots[first ? i : (i + count - 1) % count].position, after = knots[last ? i : (i + 1) % count].position;
        Vector3 way = after - before;
        float length = way.Length();
        // Neighbours in the same place give no direction, as in a closed spline of two knots; a
        // zero tangent avoids the division by zero.
        return length > 0 ? way * (reach / length / 3) : Vector3();
    };
    float reach = Distance(from.position, to.position);
    Vector3 out = from.automatic ? tangent(index, reach) : from.tangentOut;
    // The tangent points forward along the spline, but the incoming control point lies behind the
    // knot, hence the minus.
    Vector3 in = to.automatic ? -tangent((index + 1) % count, reach) : to.tangentIn;
    return {from.position, from.position + out, to.position + in, to.position};
}

float Spline::Length() const {
    float length = 0;
    for (size_t i = 0; i < Legs(); ++i) length += Distance(knots[i].position, knots[(i + 1) % knots.size()].position);
    return length;
}

Spline::Leg Spline::Find(float way, float& within) const {
    float left = Clamp01(way) * Length();
    for (size_t i = 0; i < Legs(); ++i) {
        float leg = Distance(knots[i].position, knots[(i + 1) % knots.size()].position);
        // The last leg is never skipped, so a remainder from rounding ends there and is clamped.
        if (left > leg && i + 1 < Legs()) {
            left -= leg;
            continue;
        }
        within = leg > 0 ? Clamp01(left / leg) : 0;
        return LegAt(i);
    }
    // Without a leg all four points coincide: At() gives the single knot or the origin, and
    // Direction() gives zero.
    within = 0;
    Vector3 only = knots.empty() ? Vector3() : knots[0].position;
    return {only, only, only, only};
}

Vector3 Spline::At(float way) const {
    float within;
    Leg leg = Find(way, within);
    return leg.At(within);
}

// The derivative of the curve by its place within the leg, so its length changes with the spacing
// of the control points.
Vector3 Spline::Direction(float way) const {
    float t;
    Leg leg = Find(way, t);
    float u = 1 - t;
    return (leg.b - leg.a) * (3 * u * u) + (leg.c - leg.b) * (6 * u * t) + (leg.d - leg.c) * (3 * t * t);
}

void Spline::Sample(int count, std::vector<Vector3>& points) const {
    points.clear();
    // A single sample is the start, which also avoids dividing by zero; a count of 0 or less
    // leaves the list empty.
    for (int i = 0; i < count; ++i) points.push_back(At(count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) : 0));
}
