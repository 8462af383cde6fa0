#pragma once

#include <string>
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
    void ShowGoal(bool met);
    Ref<MissionsManager> MenedzerMisji;
    RoutineHandle _korutynaMisji;
    std::vector<Ref<Object>> targets, marks, ore;   // of his lesson; over the bombs among them; with an arrow now
    std::string goal;   // as it stands in its window; empty: there is none
};

// On the next planets: what to dig for, and when that is enough.
Routine RemindOfTheOre();
