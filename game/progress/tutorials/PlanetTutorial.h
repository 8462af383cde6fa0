#pragma once

#include <vector>

#include "engine/time/Routine.h"
#include "game/progress/missions/Mission.h"
#include "game/save/SavedKeys.h"

// Marks the two pieces of ore that lie nearest to the lander, and tells which.
std::vector<Ref<Object>> PointAtNearestOre();

// The first landing: he digs for the two nearest pieces of ore, and learns what the bombs in the rock are.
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
    std::vector<Ref<Object>> targets, marks;   // of his lesson; over the bombs among them
};
