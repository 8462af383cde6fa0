/*
 * Plans the points that the leech flies through outside the hull, from its position to the front
 * of the chosen wall. It needs the bounds, rooms and wall point that ChooseWall leaves behind.
 * With room rectangles it first gets clear of the hull and then searches a path between them;
 * without, it runs around a padded box by the shorter way. A stored retreatNormal makes the route
 * begin by leaving the old wall, and a plan that succeeds uses it up.
 */
#include <algorithm>

#include "engine/object/Object.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"

// The way from where the leech is to the place before its wall.

using namespace PirateLeechExteriorPath2D;

bool PirateLeechBoss2D::PlanExteriorRoute() {
    routeIndex = 0;
    exteriorRoute.clear();
    if (!hullReady) return false;
    if (!roomFootprints.empty()) return PlanRoomExteriorRoute();
    PlanBoxRoute();
    return true;
}

bool PirateLeechBoss2D::PlanRoomExteriorRoute() {
    constexpr float SampleStep = 0.45f;
    const float radius = GetHeadRadius() + 0.3f, away = standOff + exteriorRouteClearance;
    Vector2 from = Position();
    auto step = [&](Vector2 to) {
        // The head must fit at the end of a step, but the line to it is tested with radius 0, so a
        // leech that starts close to the hull can still get away.
        if (IsBlocked(roomFootprints, to, radius) || !LineClear(roomFootprints, from, to, 0, SampleStep)) return false;
        exteriorRoute.push_back(to);
        from = to;
        return true;
    };
    // A failed step leaves from where it was, and the four directions below are tried instead.
    if (retreatNormal.LengthSquared() > 0.5f) step(from + retreatNormal.Normalized() * (radius + away));
    if (IsBlocked(roomFootprints, from, radius)) {
        bool free = false;
        for (Vector2 way : {Vector2(-1, 0), Vector2(1, 0), Vector2(0, -1), Vector2(0, 1)}) {
            for (float far = radius + 0.5f; far < away + 6 && !free; far += 0.75f) free = step(from + way * far);
            if (free) break;
        }
        if (!free) {
            exteriorRoute.clear();
            return false;
        }
    }
    std::vector<Vector2> planned;
    if (!TryPlan(roomFootprints, from, wallPoint + wallNormal * (radius + away), radius, planned, exteriorGridCellSize)) {
        exteriorRoute.clear();
        return false;
    }
    exteriorRoute.insert(exteriorRoute.end(), planned.begin(), planned.end());
    // Cleared on success alone: after a failed plan the next attempt still knows which way leads
    // off the wall.
    retreatNormal = {};
    return true;
}

namespace {

// A ring around the hull's box, run counter-clockwise from its lower left corner. Sides: bottom, right, top, left.
struct Ring {
    Vector2 low, high;

    static int SideFromNormal(Vector2 normal) {
        if (std::fabs(normal.x) > std::fabs(normal.y)) return normal.x > 0 ? 1 : 3;
        return normal.y > 0 ? 2 : 0;
    }
    int NearestSide(Vector2 point) const {
        // Left, right, bottom, top, which Sides turns into the numbers of the ring.
        const float away[] = {std::fabs(point.x - low.x), std::fabs(point.x - high.x), std::fabs(point.y - low.y), std::fabs(point.y - high.y)};
        constexpr int Sides[] = {3, 1, 0, 2};
        return Sides[std::ranges::min_element(away) - std::begin(away)];
    }
    Vector2 ProjectToSide(Vector2 point, int side) const {
        const float x = Clamp(point.x, low.x, high.x), y = Clamp(point.y, low.y, high.y);
        return side == 0 ? Vector2(x, low.y) : side == 1 ? Vector2(high.x, y) : side == 2 ? Vector2(x, high.y) : Vector2(low.x, y);
    }
    // Distance along the ring from the lower left corner. On a ring 10 by 6, a point 2 up the
    // right side is at 12 and one 2 below the top on the left side is at 28.
    float PerimeterPosition(Vector2 point, int side) const {
        const Vector2 size = high - low;
        if (side == 0) return point.x - low.x;
        if (side == 1) return size.x + point.y - low.y;
        if (side == 2) return size.x + size.y + high.x - point.x;
        return 2 * size.x + size.y + high.y - point.y;
    }
    float Length() const { return 2 * (high.x - low.x + high.y - low.y); }
    Vector2 Corner(int number) const { return {number == 1 || number == 2 ? high.x : low.x, number >= 2 ? high.y : low.y}; }
    float CornerPosition(int number) const {
        const Vector2 size = high - low;
        return number == 0 ? 0 : number == 1 ? size.x : number == 2 ? size.x + size.y : 2 * size.x + size.y;
    }
};

}

void PirateLeechBoss2D::PlanBoxRoute() {
    const float pad = standOff + exteriorRouteClearance;
    const Ring ring{hullBounds.Min().XY() - Vector2(pad, pad), hullBounds.Max().XY() + Vector2(pad, pad)};
    const int startSide = retreatNormal.LengthSquared() > 0.5f ? Ring::SideFromNormal(retreatNormal) : ring.NearestSide(Position());
    const int endSide = Ring::SideFromNormal(wallNormal);
    const Vector2 start = ring.ProjectToSide(Position(), startSide), end = ring.ProjectToSide(wallPoint, endSide);
    const float from = ring.PerimeterPosition(start, startSide), length = ring.Length();
    // On that ring of length 32, going from 5 to 12 is 7 counter-clockwise and passes the corner
    // at 10. From 5 to 28 it would be 23, more than half, so it goes 9 clockwise past the corner
    // at 0.
    const float around = Repeat(ring.PerimeterPosition(end, endSide) - from, length);
    const bool counterClockwise = around <= length / 2;
    const float way = (counterClockwise ? around : length - around) - 0.01f;

    exteriorRoute.push_back(start);
    std::vector<std::pair<float, int>> corners;
    for (int corner = 0; corner < 4; ++corner) {
        const float at = ring.CornerPosition(corner) - from, passed = Repeat(counterClockwise ? at : -at, length);
        // Corners that nearly coincide with the start or the end are dropped, so the route doesn't
        // hold the same point twice there.
        if (passed > 0.01f && passed < way) corners.emplace_back(passed, corner);
    }
    // The loop finds corners by number, but the leech must meet them by distance from its start.
    std::ranges::sort(corners);
    for (const auto& [passed, corner] : corners) exteriorRoute.push_back(ring.Corner(corner));
    exteriorRoute.push_back(end);
    retreatNormal = {};
}
