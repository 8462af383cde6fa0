/*
 * Holds the shared choice of an enemy group by level: a group qualifies once the level reaches its
 * Od_Levelu, and Count then draws its size, so the default bounds of 1 and 2 give 1.
 */
#include "game/combat/waves/EnemyGroup.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/save/DataCr.h"

DESCRIBE(EnemyGroup, Szablon, IleWrogowMinMax, Od_Levelu)

int EnemyGroup::Count() const { return Random::Range(IleWrogowMinMax[0], IleWrogowMinMax[1]); }

const EnemyGroup* EnemyGroup::Any(const std::vector<EnemyGroup>& groups, int level) {
    std::vector<const EnemyGroup*> eligible;
    for (const EnemyGroup& group : groups) {
        if (level >= group.Od_Levelu) eligible.push_back(&group);
    }
    // Null when no group qualifies. Otherwise it points into the caller's vector, which must not
    // change while the pointer is in use.
    return eligible.empty() ? nullptr : Random::Of(eligible);
}

int EnemyGroup::ZoneNow() { return DataCr::instance ? DataCr::instance->InstDataKlas->Level : 0; }
