#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Object.h"

// Chance for a battle: the same planet gives the same mechs in the same places, on every device.
struct CreatureMechSeed2D {
    uint32_t state;

    CreatureMechSeed2D(int32_t seed, uint32_t tag);   // the tag: what it is for
    int Next(int maximum);                            // [0, maximum)
};

// The mechs that the game can send.
class CreatureMechEnemyLibrary : public Asset {
public:
    static constexpr const char* RuntimeResourcePath = "DizavovuDodoraZav/MechEnemyLibrary";

    struct Entry {
        std::string ModelId;
        Ref<Object> Prefab;                           // template
    };
    bool TrialEnabled = true;                         // mechs may also come without a battle
    int MinimumCount = 2, MaximumCount = 4;           // then so many
    std::vector<Entry> Entries;

    std::vector<Entry> ValidEntries() const;          // by id, each once
    std::vector<Entry> BuildRoster(int planetSeed) const;
    std::vector<Entry> BuildFinaleRoster(int planetSeed) const;   // more of them in later areas
};
