#pragma once

#include <string>
#include <vector>

#include "engine/time/Routine.h"
#include "game/progress/missions/Mission.h"
#include "game/save/SavedKeys.h"

// What he is here for, in a small window at the edge.
class OreGoal {
public:
    ~OreGoal() { Hide(); }
    void Show(int dug, int wanted, bool met, const std::string& below = "");   // met: crossed out; below: another line
    void Hide();
    bool IsShown() const { return !shown.empty(); }
    static bool IsOpen();   // he was asked to dig, and hasn't dug enough

private:
    std::string shown;   // empty: there is no window
};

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
    OreGoal goal;
};

// On the next planets: what to dig for (unless he is told something else), and when that is enough. Until then a newcomer sees
// some ore marked.
Routine RemindOfTheOre(bool tells);
