/*
 * Lets one captain at a time hold a sleeping seat, given that it is usable.
 */
#include "game/ship/rooms/CaptainSleepSeat.h"

#include "engine/object/Describe.h"
#include "game/ship/rooms/Kokpit.h"

DESCRIBE(CaptainSleepSeat, sleepingPosition, cockpit, facingDirection, sortingLayer, sortingOrder)

bool CaptainSleepSeat::IsUsable() const {
    if (!ActiveAndEnabled() || !sleepingPosition) return false;
    // A linked cockpit must be disabled, unoccupied and not ready to leap.
    return !cockpit || (!cockpit->ActiveAndEnabled() && !cockpit->SiedzeWKokpicie && !cockpit->GotowyDoSkuku);
}

bool CaptainSleepSeat::TryReserve(const Ref<Object>& captain) {
    if (!captain || !IsAvailable()) return false;
    occupant = captain;
    return true;
}

void CaptainSleepSeat::Release(const Ref<Object>& captain) {
    // A release by anyone but the holder changes nothing.
    if (IsOwnedBy(captain)) occupant = nullptr;
}
