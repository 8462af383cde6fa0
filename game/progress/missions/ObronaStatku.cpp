/*
 * Runs the defence of the ship: the start raises the alarm and a routine on the manager keeps
 * choosing rooms to attack, until the end is reported or the mission is cancelled.
 */
#include "game/progress/missions/ObronaStatku.h"

#include <utility>

#include "game/common/Actions.h"
#include "game/flow/GameMenager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/ship/layout/ShipRooms.h"

void ObronaStatku::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    Actions::AlarmBroncieStatku.Raise();
    _missionsManager = missionsManager;
    // Set before the routine starts, because its loop ends once this is false.
    isMissionActive = true;
    MiejaZrobione = false;
    _attackTargetCoroutine = _missionsManager->StartRoutine(LosujCelDoAtakuCo10Sekund());
}

Routine ObronaStatku::LosujCelDoAtakuCo10Sekund() {
    while (isMissionActive) {
        GameMenager::instance->SO_ShipRooms->LosujPokojDoAtaku();
        co_await Seconds(20);
    }
}

void ObronaStatku::NaUkonczenieMisji() {
    _missionsManager->MisjaWykonana(this);
    // The flag holds until the next StartMission, so a second call does not raise
    // FinishObronaStatku again.
    if (!std::exchange(MiejaZrobione, true)) Actions::FinishObronaStatku.Raise();
}

void ObronaStatku::CancelMission() {
    isMissionActive = false;
    _attackTargetCoroutine.Stop();
}
