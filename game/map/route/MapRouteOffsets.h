#pragma once

#include <vector>

#include "engine/math/Vector.h"

// Where the places of an area stand around its middle. The same area always looks the same.
struct MapRouteOffsets {
    Vector2 halfSize{12, 5};              // of the box that holds them
    float verticalJitter = 3, horizontalJitter = 0.6f;
    float minimumNodeDistance = 3;
    float branchVerticalSeparation = 3.5f;   // between the places of a fork
    float mapSafePadding = 0.8f;

    void GetHorizontalBounds(float& left, float& right) const;
    float ColumnStep(int stages) const;   // from one stage to the next

    // One for each order: the stage of a place, in the order of the map's places. Those below 0 are off the route and go
    // where most room is. `branchOrder`: the stage of the fork, -1 without one.
    std::vector<Vector2> GenerateOffsets(int areaSeed, const std::vector<int>& routeOrders, int stages, int branchOrder) const;
};
