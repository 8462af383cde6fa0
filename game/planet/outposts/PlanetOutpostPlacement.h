#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"

struct PlanetOutpostState;

// Looks for the places of houses on a planet's ground. Sizes count cells.
class PlanetOutpostPlacement {
public:
    struct Wish {
        int width = 2, height = 1;          // of a house, and the air that it needs
        int depth = 0;                      // how deep below it ground may be missing
        int gap = 0;                        // between houses
        int count = 1, variants = 1;        // houses, and kinds of them in turn
        int seed = 0;
        bool exploreOffsets = true;         // a cell of earth may be any column of a house
        bool everyColumnStands = true;      // on solid ground
    };
    using Solid = std::function<bool(Cell)>;

    static std::vector<Shared<PlanetOutpostState>> Plan(std::span<const Cell> earth, const Solid& solid, const Wish& wish);
    // Heights of the ground below a house. False: it isn't flat enough to stand on.
    static bool TrySurfaceHeight(std::span<const float> samples, float shelfCenter, float cellHeight, float& height);
};
