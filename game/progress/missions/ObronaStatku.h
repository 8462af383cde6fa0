#pragma once

#include "engine/time/Routine.h"
#include "game/progress/missions/Mission.h"

// The ship is attacked: crew and guns hear the alarm, and the attackers choose another room every 20 s. Whoever sends
// them calls NaUkonczenieMisji once all are beaten.
class ObronaStatku : public Mission {
public:
    ObronaStatku() : Mission(MissionsManager::MisionType::ObronaStatku) {}
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;

    void NaUkonczenieMisji();

private:
    Routine LosujCelDoAtakuCo10Sekund();
    Ref<MissionsManager> _missionsManager;
    RoutineHandle _attackTargetCoroutine;
    bool MiejaZrobione = false;   // the end was told
};
