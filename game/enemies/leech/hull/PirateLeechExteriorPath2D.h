#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"

// Ways round a ship: its rooms are rectangles that nobody may come nearer than a given clearance. Knows nothing of the game.
namespace PirateLeechExteriorPath2D {

inline constexpr int MaxCells = 60000;

// One room, at any angle.
struct RoomFootprint {
    Vector2 Center, AxisX, AxisY;   // unit axes
    Vector2 HalfSize;
    Vector2 Min, Max;               // of the upright box around it

    RoomFootprint() = default;
    RoomFootprint(Vector2 center, Vector2 axisX, Vector2 axisY, Vector2 halfSize);
    static RoomFootprint Of(const Bounds& upright);

    float SqrDistance(Vector2 point) const;   // 0 inside
    bool Contains(Vector2 point) const { return SqrDistance(point) < 1e-6f; }
};
using Footprints = std::vector<RoomFootprint>;

// A side of a room: its outward normal, the way along it, and how far it is from the middle and long to each side.
struct Side {
    Vector2 normal, along;
    float out, halfLength;
};
Side SideOf(const RoomFootprint& room, int number);   // 0 to 3: +x, -x, +y, -y

bool IsBlocked(const Footprints& rooms, Vector2 point, float clearance);
bool LineClear(const Footprints& rooms, Vector2 from, Vector2 to, float clearance, float sampleStep);
// A blocked point is moved to the nearest clear one just outside a room. False: it isn't blocked, or there is none.
bool TryProjectOutside(const Footprints& rooms, Vector2 position, float clearance, Vector2& corrected, Vector2& outward);
// The points to fly through, without the start, the goal last.
bool TryPlan(const Footprints& rooms, Vector2 start, Vector2 goal, float clearance, std::vector<Vector2>& route, float cellSize);

}
