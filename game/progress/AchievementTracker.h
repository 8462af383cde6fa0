#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/object/Event.h"
#include "game/save/records/AchievementState.h"

// The rules of the 30 achievements. Facts come in; what was told before counts once only, also after a reload.
class AchievementTracker {
public:
    const Shared<AchievementState> State;   // in the saved game
    Event<AchievementId> Unlocked;          // once for each
    Event<> Changed;

    // All of these kinds of rooms must have been built for ShipArchitect.
    AchievementTracker(Shared<AchievementState> state, std::vector<std::string> requiredTypes);

    int Progress(AchievementId id) const;   // its counter; 1 for an unlocked one without steps
    bool Unlock(AchievementId id);          // false when it was
    void EvaluateTotals();

    // Places. A visit lasts until the captain leaves; what he brings home from it counts once for each receipt.
    void VisitLocation(const std::string& location, bool planet);
    void BeginVisit(const std::string& planet, const std::string& visit);
    void EndVisit();
    void Collect(const std::string& visit, const std::string& receipt, bool meat, bool iron, int amount);
    void RegisterPlanetResources(const std::string& planet, const std::vector<std::string>& required);
    void CollectPlanetResource(const std::string& planet, const std::string& resource);

    // The ship
    void ModuleBuilt(const std::string& receipt, const std::string& type);
    void CrewOnShip(int currentLivingCrew);
    void WeaponsOnShip(int currentWeapons);
    void Refuel(int before, int after, int maximum, bool playerAction);
    void BeginAttack(const std::string& id);
    void PlayerDefenseAction();
    void FinishAttack(const std::string& id, bool survived);
    void CompleteShipEvent(const std::string& id, bool emergency);
    void BackfillShipHistory(int completedAttacks);   // attacks won before there were achievements

    // Fights and days
    void EnemyKilled(const std::string& receipt, bool pirate, bool cactus, bool onPirateShip, bool onPlanet);
    void MissionCompleted(float hp, float maximum);
    void BombCascade(int distinctBombs, bool onPlanet);
    void RecordCalendarDay(DateTime localDate);
    void DayReached(int absoluteDay);

private:
    bool Receipt(const std::string& category, const std::string& id);   // true for a new one

    std::vector<std::string> requiredModuleTypes;
};
