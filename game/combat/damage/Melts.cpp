/*
 * Adds the rest of a fire hit as a second one: 2 damage with Times 3 adds 4.
 */
#include "game/combat/damage/Melts.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/common/fights/Contracts.h"

DESCRIBE(Melts, Times, Hit)

void Melts::Hit(DamageInfo& hit) {
    // The extra hit is no Przypieczka, so it ends here instead of multiplying again.
    if (hit.DamageTypeT != DamageType::Przypieczka) return;
    DamageInfo more(object, hit.Damage * (Times - 1), 0, DamageType::Pocisk);
    object->Get<ITakeDamage>()->TakeDamage(more);
}
