#pragma once

#include <string>

#include "engine/time/Routine.h"
#include "game/progress/missions/Mission.h"

class Object;

// What places ask of the captain.

// An arrow leads to whoever waits in a capsule nearest to the lander; none: nobody does.
Ref<Object> PointAtNearestCastaway();

// Bring all capsules of the place to the lander.
class RescueMission : public Mission {
public:
    RescueMission() : Mission(MissionsManager::MisionType::RescueMission) {}
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;

    void ZasobZebranyPrzezPlayera(Ref<Object> target);
    void ZasobZebranyPrzezStatek(Ref<Object> target);

private:
    Routine SprawdzamCzyWszystkieKapsulyZebrane();
    Ref<MissionsManager> _missionsManager;
    RoutineHandle looking;
};

// No enemy is seen for four seconds.
class KillAllEnemy : public Mission {
public:
    KillAllEnemy() : Mission(MissionsManager::MisionType::KillAllEnemy) {}
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;

    bool CzySaWrogowie() const;
    void MisjaWykonana();

private:
    Routine Sprawdzam();
    Ref<MissionsManager> _missionsManager;
    RoutineHandle looking;
};

// Blow up the pirate ship.
class DestroyTheShip : public Mission {
public:
    DestroyTheShip() : Mission(MissionsManager::MisionType::DestroyTheShip) {}
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;
    void MisjaWykonana();

private:
    Ref<MissionsManager> _missionsManager;
};

// A count in a small window: so many of all. Once all are there the line is crossed out, and 3 s later it is done.
class CountingMission : public Mission {
public:
    using Mission::Mission;
    void CancelMission() override;

protected:
    void Open(Ref<MissionsManager> manager, std::string lineTerm, int howMany);
    void Show(int remaining);
    void CloseWindow();   // else the crossed-out line stays until the missions are cleared

private:
    Routine Finish();
    std::string Line() const;
    void Translate();
    Ref<MissionsManager> missionsManagerTemp;
    std::string term;   // of its line: "{0} of {1}"
    int all = 0, left = 0;
    RoutineHandle finishing;
};

// Kill the enemies that carry meat.
class HuntDownTheBugsMision : public CountingMission {
public:
    HuntDownTheBugsMision() : CountingMission(MissionsManager::MisionType::HuntDownTheBugsMision) {}
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;
    void OnEnemyWithMeatKilled(int remainingEnemies);
};

// Mine all the uranium of the planet.
class WydobadzCaleZloto : public CountingMission {
public:
    WydobadzCaleZloto() : CountingMission(MissionsManager::MisionType::WydobadzCaleZloto) {}
    void StartMission(Ref<MissionsManager> missionsManager) override;
    void CancelMission() override;
    void OdjecieMineralowZPlanety();
};
