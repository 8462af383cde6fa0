/*
 * Chooses where houses go without touching the ground. Plan takes shuffled left edges from
 * Candidates, drops those too near to a chosen house or refused by Stands, and stops at the wished
 * count. The same earth and wish give the same plan. TrySurfaceHeight is a later, separate test on
 * measured heights.
 */
#include "game/planet/outposts/PlanetOutpostPlacement.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Random.h"
#include "game/save/records/PlanetaData.h"

// Cells with nothing above them, and with offsets every left edge from which a house would reach over one.
static std::vector<Cell> Candidates(std::span<const Cell> earth, const PlanetOutpostPlacement::Solid& solid, const PlanetOutpostPlacement::Wish& wish) {
    std::vector<Cell> found;
    for (Cell cell : earth) {
        if (solid(cell + Cell(0, 1))) continue;
        // With a width of 3, earth at x 10 offers the left edges 10, 9 and 8.
        for (int offset = 0; offset < (wish.exploreOffsets ? wish.width : 1); ++offset) found.push_back(cell - Cell(offset, 0));
    }
    auto order = [](Cell a, Cell b) { return a.x != b.x ? a.x < b.x : a.y < b.y; };
    // Sorting brings duplicates together for unique, and makes the shuffle independent of the
    // order in which the earth came.
    std::ranges::sort(found, order);
    found.erase(std::unique(found.begin(), found.end()), found.end());
    SeededRandom random(wish.seed);
    for (size_t n = found.size(); n > 1; --n) std::swap(found[n - 1], found[static_cast<size_t>(random.Range(0, static_cast<int>(n)))]);
    return found;
}

static bool Stands(Cell place, const PlanetOutpostPlacement::Solid& solid, const PlanetOutpostPlacement::Wish& wish) {
    for (int x = place.x; x < place.x + wish.width; ++x) {
        // When columns needn't stand, this starts as true and only the air above is tested.
        bool ground = !wish.everyColumnStands;
        for (int down = 0; down <= wish.depth && !ground; ++down) ground = solid({x, place.y - down});
        if (!ground) return false;
        for (int up = 1; up <= wish.height; ++up) {
            if (solid({x, place.y + up})) return false;
        }
    }
    return true;
}

std::vector<Shared<PlanetOutpostState>> PlanetOutpostPlacement::Plan(std::span<const Cell> earth, const Solid& solid, const Wish& wish) {
    std::vector<Shared<PlanetOutpostState>> planned;
    if (wish.variants < 1) return planned;
    // Between left edges: width 9 and gap 5 give 14, so houses on 0 to 8 and 14 to 22 leave five
    // columns free. Height doesn't count.
    const int apart = wish.gap + wish.width;
    for (Cell place : Candidates(earth, solid, wish)) {
        if (static_cast<int>(planned.size()) >= wish.count) break;
        if (std::ranges::any_of(planned, [&](const auto& other) { return std::abs(other->X - place.x) < apart; }) || !Stands(place, solid, wish)) continue;
        auto house = Shared<PlanetOutpostState>::New();
        house->X = place.x;
        house->Y = place.y;
        house->Width = wish.width;
        house->Variant = static_cast<int>(planned.size()) % wish.variants;
        planned.push_back(house);
    }
    return planned;
}

bool PlanetOutpostPlacement::TrySurfaceHeight(std::span<const float> samples, float shelfCenter, float cellHeight, float& height) {
    if (samples.empty()) return false;
    auto [low, high] = std::ranges::minmax(samples);
    if (!std::isfinite(low) || !std::isfinite(high)) return false;
    // With a cell of 1 and a center of 10 the ground must lie within 9.5 and 11 and differ by at
    // most 0.5.
    if (low < shelfCenter - cellHeight / 2 || high > shelfCenter + cellHeight || high - low > cellHeight / 2) return false;
    height = high;
    return true;
}
