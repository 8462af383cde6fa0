/*
 * Turns a kind of planet, a seed and a grid into a yes or no for a cell. The constructor makes the
 * random draws and, for mountains and valleys, works out the surface row of the columns. Has then
 * changes no state and draws nothing, so cells can be asked in whatever order. It measures from
 * the centre of the grid for the round and square kinds, and compares rows for the landscapes.
 */
#include "game/planet/making/PlanetShape.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "game/planet/making/FindRandomPozOnGrid.h"

using Kind = SO_SetPlanety::TypPlanety;

// A seed of its own for each use; it wraps.
static int32_t Mixed(int seed, uint32_t salt) { return static_cast<int32_t>(static_cast<uint32_t>(seed) * 397u ^ salt); }

// Discs, edge and land have a generator each, so a further draw for one does not shift the numbers
// of the others. Within one generator the order still counts: the phases come before edgeNoise.
PlanetShape::PlanetShape(Kind kind, int seed, const Place& place) : kind(kind), place(place), radius(static_cast<float>(place.radius)), seed(seed) {
    SeededRandom discDraws(seed), edgeDraws(Mixed(seed, 0x2D3816FE)), landDraws(Mixed(seed, 0x5F356495));
    for (float& phase : phases) phase = 2 * Pi * static_cast<float>(edgeDraws.Sample());
    edgeNoise = 1000 * static_cast<float>(edgeDraws.Sample());
    landNoise = 1000 * static_cast<float>(landDraws.Sample());

    if (kind == Kind::KilkaOkregow) {
        int count = discDraws.Range(2, 5);
        std::vector<Vector3> centers = FindRandomPozOnGrid::GetRandomCellsCenters(place.grid, 4, 4, count, seed);
        for (Vector3 center : centers) {
            // Kept between 5 and 30: with a radius of 20, a draw of -20 gives 0 and so 5, a draw
            // of 15 gives 35 and so 30.
            int size = std::max(5, std::min(place.radius + discDraws.Range(-20, 20), 30));
            float x = static_cast<float>(discDraws.Range(-5, 5)), y = static_cast<float>(discDraws.Range(-5, 5));
            discs.push_back({center + Vector3(x, y), size});
        }
    }
    // Surface reads landNoise, so this has to come after the draws.
    if (kind == Kind::LandscapeGory || kind == Kind::LandscapeDolina) {
        for (int column = 0; column < place.columns; ++column) surface.push_back(Surface(column));
    }
}

float PlanetShape::Edge(float angle) const {
    // The angle enters through whole multiples and through its cosine and sine, so the edge meets
    // itself without a jump where atan2 goes from pi to -pi. The clamp lets a bulge reach 8
    // percent beyond the radius.
    float edge = 0.84f + 0.12f * std::sin(3 * angle + phases[0]) + 0.08f * std::sin(5 * angle + phases[1]) + 0.04f * std::sin(9 * angle + phases[2]) +
                 0.18f * (PerlinNoise(0.9f * std::cos(angle) + edgeNoise, 0.9f * std::sin(angle) + edgeNoise) - 0.5f);
    return Clamp(edge, 0.62f, 1.08f);
}

int PlanetShape::Surface(int column) const {
    float x = static_cast<float>(column);
    float a = PerlinNoise((landNoise + x) * 0.075f, landNoise * 0.013f);
    float height;
    if (kind == Kind::LandscapeGory) {
        float b = PerlinNoise((landNoise + x) * 0.038f + 17.31f, landNoise * 0.021f + 9.17f);
        // The ridge is 1 where b is 0.5 and falls to 0 at b = 0 and b = 1. With a radius of 20,
        // hills is 11 and base 7; a = b = 0.5 then gives 7 + 8.25 = 15.25, row 15.
        float hills = std::max(4.0f, 0.55f * radius), base = std::max(4.0f, 0.35f * radius), ridge = 1 - std::fabs(2 * b - 1);
        height = base + 0.75f * hills * ridge * ridge + 0.6f * hills * (a - 0.5f);
    } else {
        // 0 in the middle column and 0.5 at both ends: the floor stays flat up to 0.18, and the
        // slopes reach full height at 0.5.
        float side = std::fabs(x / static_cast<float>(std::max(place.columns - 1, 1)) - 0.5f);
        height = 2 * a + 4 + std::max(6.0f, 0.7f * radius) * SmoothStep(0, 1, (side - 0.18f) / 0.32f);
    }
    int row = RoundToInt(height);
    // Stopping at rows - 2 keeps the top row of the grid empty.
    return row < 4 ? 4 : std::min(row, place.rows - 2);
}

// `inner` means something only along with a true result: kinds that don't set it leave it true
// outside the planet as well.
bool PlanetShape::Has(Cell cell, Vector3 corner, bool& inner) const {
    inner = true;
    Vector3 way = corner - place.grid.center;
    float far = way.Length(), size = place.cellSize;
    auto belowSurface = [&](int highest) {
        // The top three rows get no back wall: with a highest row of 10, it begins at row 7.
        inner = cell.y <= highest - 3;
        return cell.y <= highest;
    };
    switch (kind) {
        case Kind::Kwadratowa: return std::fabs(way.x) <= radius && std::fabs(way.y) <= radius;
        case Kind::AsteroidaNieregularna: return way.XY().Length() <= Edge(std::atan2(way.y, way.x)) * radius;
        case Kind::KilkaOkregow:
            return std::ranges::any_of(discs, [&](const Disc& disc) { return (corner - disc.center).Length() < static_cast<float>(disc.radius); });
        case Kind::Pierscien: {
            // Radius 20 and cells of 1 give a hole of 9, with back walls from 11 to 18. On a tiny
            // planet the lower limit can exceed the radius, and the next line then shrinks the
            // hole so that a ring remains.
            float hole = std::max(1.5f * size, std::min(0.45f * radius, radius - 3 * size));
            if (hole >= radius) hole = 0.4f * radius;
            inner = far >= hole + 2 * size && far <= radius - 2 * size;
            return far <= radius && far >= hole;
        }
        case Kind::Polksiezyc: {
            // An even seed cuts from the right, an odd one from the left. With a radius of 20 the
            // cut lies 8.4 aside and is 15.6 wide, which leaves 12.8 units at the thickest place.
            Vector3 cut = place.grid.center + Vector3((seed % 2 == 0 ? 0.42f : -0.42f) * radius, 0);
            float cutRadius = std::max(2 * size, 0.78f * radius), fromCut = (corner - cut).Length();
            inner = fromCut >= cutRadius + 2 * size && far <= radius - 2 * size;
            return fromCut >= cutRadius && far <= radius;
        }
        case Kind::Landscape: return belowSurface(std::max(5, std::min(place.radius / 2, 1000)));
        case Kind::LandscapeGory:
        case Kind::LandscapeDolina: return belowSurface(surface[static_cast<size_t>(cell.x)]);
        default: return far <= radius;
    }
}
