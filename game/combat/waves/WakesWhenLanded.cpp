/*
 * Asks again and again whether the captain is active and off the lander; once he is, it cancels
 * the repeating call and switches the listed objects on.
 */
#include "game/combat/waves/WakesWhenLanded.h"

#include "engine/object/Describe.h"
#include "game/captain/lander/Statek.h"
#include "game/common/MyFunction.h"

DESCRIBE(WakesWhenLanded, wakes, Look)

void WakesWhenLanded::Look() {
    const Ref<Object>&captain = MyFunction::Shared()->Player, &ship = MyFunction::Shared()->StatekPlayer;
    Ref<Statek> lander = ship ? ship->Get<Statek>() : nullptr;
    if (!captain || !captain->Active() || (lander && lander->PlayerIsOnShip)) return;
    CancelCalls();
    for (const Ref<Object>& one : wakes) one->SetActive(true);
}
