/*
 * Chooses which mechs a battle sends, from a seed alone. Both rosters reduce Entries to a list
 * sorted by id without repeats, then draw from it with a generator seeded by the planet's number
 * and a tag of their own, so the same list and seed give the same roster.
 */
#include "game/enemies/mechs/finale/CreatureMechEnemyLibrary.h"

#include <algorithm>

#include "engine/object/Describe.h"

using Entry = CreatureMechEnemyLibrary::Entry;

DESCRIBE(Entry, ModelId, Prefab)
DESCRIBE(CreatureMechEnemyLibrary, TrialEnabled, MinimumCount, MaximumCount, Entries)

CreatureMechSeed2D::CreatureMechSeed2D(int32_t seed, uint32_t tag) {
    uint32_t x = static_cast<uint32_t>(seed) ^ tag;
    x = (x ^ x >> 16) * 0x7FEB352Du;
    x = (x ^ x >> 15) * 0x846CA68Bu;
    x ^= x >> 16;
    // The shifts in Next would keep a zero state at zero for good, so zero is replaced.
    state = x != 0 ? x : 0x6D2B79F5u;
}

int CreatureMechSeed2D::Next(int maximum) {
    // A range of one leaves the state as it was.
    if (maximum < 2) return 0;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return static_cast<int>(state % static_cast<uint32_t>(maximum));
}

std::vector<Entry> CreatureMechEnemyLibrary::ValidEntries() const {
    std::vector<Entry> valid;
    for (const Entry& entry : Entries) {
        if (entry.Prefab && entry.ModelId.find_first_not_of(" \t\n") != std::string::npos) valid.push_back(entry);
    }
    // A stable sort keeps equal ids in listed order, so the first listed survives.
    std::ranges::stable_sort(valid, {}, &Entry::ModelId);
    const auto repeated = std::ranges::unique(valid, {}, &Entry::ModelId);
    valid.erase(repeated.begin(), repeated.end());
    return valid;
}

// Draws with repeats; valid must not be empty.
static std::vector<Entry> Draw(const std::vector<Entry>& valid, int count, CreatureMechSeed2D seed) {
    std::vector<Entry> roster;
    for (int i = 0; i < count; ++i) roster.push_back(valid[static_cast<size_t>(seed.Next(static_cast<int>(valid.size())))]);
    return roster;
}

std::vector<Entry> CreatureMechEnemyLibrary::BuildRoster(int planetSeed) const {
    const std::vector<Entry> valid = ValidEntries();
    if (valid.empty()) return {};
    // A minimum of 3 with a maximum of 2 gives exactly 3.
    const int lower = std::clamp(MinimumCount, 2, 4), upper = std::clamp(MaximumCount, lower, 4);
    CreatureMechSeed2D seed(planetSeed, 0x4D454348);
    const int count = lower + seed.Next(upper - lower + 1);
    return Draw(valid, count, seed);
}

std::vector<Entry> CreatureMechEnemyLibrary::BuildFinaleRoster(int planetSeed) const {
    const std::vector<Entry> valid = ValidEntries();
    if (valid.empty()) return {};
    const int area = planetSeed / 100;
    // Seed 1500 is area 15: 2 + (15 - 7) / 4 = 4. Areas below 11 give 2, from 19 on 5.
    return Draw(valid, 2 + std::clamp((area - 7) / 4, 0, 3), {planetSeed, 0x46494E41});
}
