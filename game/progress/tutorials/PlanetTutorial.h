#pragma once

#include <vector>

#include "engine/time/Routine.h"
#include "game/progress/missions/Mission.h"
#include "game/save/SavedKeys.h"

// The first landing: he digs for the two nearest pieces of ore, learns what the bombs in the rock are, and that he may leave.
class Tut_NaPlaneciePierwszRaz : public Mission {
public:
    static constexpr const char* Done = SavedKeys::LandingTaught;   // saved
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;

private:
    Routine PrzebiegMisji();
    void PointAtTargets();
    void ForgetTargets();
    bool IsThereEnough() const;
    Ref<MissionsManager> MenedzerMisji;
    RoutineHandle _korutynaMisji;
    std::vector<Ref<Object>> targets, marks, ore;   // of his lesson; over the bombs among them; with an arrow now
};

// On the next planets a newcomer reads what to dig for, sees some ore marked, and hears when
// that is enough.
Routine RemindOfTheOre();
