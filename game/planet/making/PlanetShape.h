#pragma once

#include <array>
#include <vector>

#include "engine/math/Rect.h"
#include "game/planet/SO_SetPlanety.h"

// Which cells of the grid belong to a planet. The order of all draws is what saved seeds rely on: never change it.
class PlanetShape {
public:
    struct Place {
        Bounds grid;             // of the whole grid, in the world
        int columns = 0, rows = 0;
        float cellSize = 1;      // world units
        int radius = 0;          // world units
    };
    PlanetShape(SO_SetPlanety::TypPlanety kind, int seed, const Place& place);

    // `corner`: the cell's lower left one in the world. `inner`: it lies deep enough to have a back wall.
    bool Has(Cell cell, Vector3 corner, bool& inner) const;

private:
    struct Disc {
        Vector3 center;
        int radius;
    };
    float Edge(float angle) const;       // of an asteroid, as a part of the radius
    int Surface(int column) const;       // the highest row of mountains and valleys

    SO_SetPlanety::TypPlanety kind;
    Place place;
    float radius;
    int seed;
    std::vector<Disc> discs;
    std::array<float, 3> phases{};       // radians
    float edgeNoise = 0, landNoise = 0;
    std::vector<int> surface;            // by column
};
