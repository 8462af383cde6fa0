#include "game/common/UpgradeStatGenerator.h"

#include <algorithm>
#include <deque>

#include "engine/Engine.h"

namespace {

enum class Step { Health, FireRate, Damage };
constexpr Step Pattern[] = {Step::Health, Step::Health, Step::Health, Step::FireRate, Step::Health, Step::Health, Step::Health, Step::Damage};

UpgradeStatSnapshot After(UpgradeStatSnapshot stats, size_t level) {
    // A step that can improve no more leaves its turn to the next one.
    for (size_t place = level - 2;; ++place) {
        switch (Pattern[place % std::size(Pattern)]) {
            case Step::Health:
                ++stats.MaxZdrowie;
                return stats;
            case Step::FireRate:
                if (stats.FireRate <= UpgradeStatGenerator::MIN_FIRERATE) break;
                stats.FireRate = std::max(stats.FireRate - 0.05f, UpgradeStatGenerator::MIN_FIRERATE);
                return stats;
            case Step::Damage:
                if (stats.Damage >= UpgradeStatGenerator::MAX_DAMAGE) break;
                ++stats.Damage;
                return stats;
        }
    }
}

// Entry 0 is level 1. References to entries stay good while they grow.
std::deque<UpgradeStatSnapshot> crew, captain;

const EngineHook clear(Engine::Moment::ClearState, [] {
    crew.clear();
    captain.clear();
});

}

const UpgradeStatSnapshot& UpgradeStatGenerator::PobierzOdpLevel(int level, bool CzyToPlayer) {
    auto& table = CzyToPlayer ? captain : crew;
    if (table.empty()) table.push_back(CzyToPlayer ? UpgradeStatSnapshot{Engine::IsPhone() ? 10 : 30, 1, 0.26f} : UpgradeStatSnapshot{10, 1, 0.6f});
    constexpr int Highest = 10000;   // nobody gets there, but a damaged saved game may claim any level
    size_t wanted = static_cast<size_t>(std::clamp(level, 1, Highest));
    while (table.size() < wanted) table.push_back(After(table.back(), table.size() + 1));
    return table[wanted - 1];
}
