#include "game/combat/waves/EnemyGroup.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(EnemyGroup, Szablon, IleWrogowMinMax, Od_Levelu)

int EnemyGroup::Count() const { return Random::Range(IleWrogowMinMax[0], IleWrogowMinMax[1]); }

const EnemyGroup* EnemyGroup::Any(const std::vector<EnemyGroup>& groups, int level) {
    std::vector<const EnemyGroup*> eligible;
    for (const EnemyGroup& group : groups) {
        if (level >= group.Od_Levelu) eligible.push_back(&group);
    }
    return eligible.empty() ? nullptr : Random::Of(eligible);
}

int EnemyGroup::ZoneNow() { return DataCr::instance ? DataCr::instance->InstDataKlas->Level : 0; }
bool EnemyGroup::LightOnesAttack() { return ZoneNow() == 2 || ZoneNow() == 3; }
bool EnemyGroup::OnAFirstPirateShip() { return LightOnesAttack() && !MyShip_Manager::instance && !MojaPlaneta::instance; }
