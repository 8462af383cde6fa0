/*
 * Drops one group of enemies from the pool each time the bay is switched on, then switches the bay
 * off again so that the next switching on can drop another. The number of groups already dropped
 * belongs to one life of the ship, told apart by its achievementLifeId. A new id makes the old
 * number count as 0.
 */
#include "game/combat/waves/EnemyStatekSpawner.h"

#include <climits>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/AudioEvent_.h"

DESCRIBE(EnemyStatekSpawner, DoWyboruWrogowie, PozycjaZrzutu, IleMaBycZrzutow, EnemySpawnSound)

// A ship that comes from the pool again is full again, and the bay is switched off while that happens.
std::string EnemyStatekSpawner::LifeOfShip() const {
    Ref<DeathEffectManager> ship = object->GetAbove<DeathEffectManager>(true);
    return ship ? ship->achievementLifeId : "";
}

// Nothing is reset here, the old number is just left out: with 10 dropped in an earlier life, the
// answer is 0 < 10, so yes.
bool EnemyStatekSpawner::CzyMamJeszczeJednostki() const { return (life == LifeOfShip() ? IleJuzZrzucilem : 0) < IleMaBycZrzutow; }

void EnemyStatekSpawner::OnEnable() {
    // INT_MAX is at or above any Od_Levelu, so no group is left out for its level.
    const EnemyGroup* group = EnemyGroup::Any(DoWyboruWrogowie, INT_MAX);
    if (!CzyMamJeszczeJednostki() || !group) return;
    // The reset has to come before the increment, or the first drop of a new life would be added
    // to the old number.
    if (std::string now = LifeOfShip(); life != now) {
        life = now;
        IleJuzZrzucilem = 0;
    }
    ++IleJuzZrzucilem;
    StartRoutine(Drop(group->Szablon, group->Count()));
}

Routine EnemyStatekSpawner::Drop(Ref<Object> kind, int count) {
    for (int i = 0; i < count; ++i) {
        Vector3 place = (PozycjaZrzutu ? PozycjaZrzutu.get() : object)->Position();
        Pools::Get("P").Take(kind, place + Vector3(static_cast<float>(Random::Range(-1, 1)), 0, 0));   // not one inside the other
        if (EnemySpawnSound) EnemySpawnSound->PlayInPoz(place, 2, 1);
        co_await Seconds(0.1f);
    }
    object->SetActive(false);
}
