#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/save/records/AchievementState.h"

class AchievementSynchronizer;
class AchievementTracker;
class DeathEffectManager;
class Room;
struct GameplayMilestone;
struct PlayerData;

// The games service's names of the achievements, and the rooms of a complete ship.
class AchievementConfiguration : public Asset {
public:
    struct PlatformMapping {
        AchievementId achievement = AchievementId::FirstContact;
        std::string googlePlayId;
    };
    std::vector<PlatformMapping> mappings;
    std::vector<std::string> architectModuleTypes = {
        "Dzialko",   "Magazyn",          "Sypialnia",        "Jadalnia",     "Kuchnia", "Generator",       "Bateria",   "KorytarzPoziomy", "BoilRoom",
        "KomoraHibernacji", "PotatoGreenhouse", "ProdGadzetow", "Radar", "KorytarzPionowy", "MedJuicer", "Dzialko2",        "KomoraRozkwitu"};

    std::string GetCurrentPlatformId(AchievementId id) const;   // empty when there is none
};

// Turns what happens in the game into progress of the live saved game's achievements, and brings it to the games service.
// One for the whole program.
class AchievementManager : public Component {
public:
    static inline Ref<AchievementManager> Instance;

    Ref<AchievementConfiguration> Configuration;
    std::unique_ptr<AchievementTracker> Tracker;   // none before the first saved game

    static void Ensure();   // makes the one, unless it is there
    static bool IsPirateFamily(const std::string& templateName);
    static bool IsCactusHunterTarget(const std::string& templateName);

    AchievementManager();
    ~AchievementManager() override;
    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    bool Bind();   // to the live record; false when there is none
    void Backfill(const PlayerData& data);
    void Changed();
    void Show(AchievementId id);   // phones show it themselves; here it is a notice
    void QueueSync();
    Routine Sync();
    Routine CountDays();
    void BeforeSave() { Bind(); }
    void AuthenticationChanged(bool authenticated);
    void OnFocus(bool focused);
    void CheckCalendarDay();
    void OnMilestone(const GameplayMilestone& fact);
    void OnModuleBuilt(const Room* room);
    void CheckWeapons();
    void EnemyDied(const DeathEffectManager* enemy, const std::string& id);
    void OnPlayerDead(Ref<Object> corpse);

    std::unique_ptr<AchievementSynchronizer> synchronizer;
    const PlayerData* boundData = nullptr;
    RoutineHandle syncRoutine, calendarRoutine;
    bool binding = false, onPirateShip = false, inFront = true;
    std::string location;   // the planet or pirate ship of the current place
};
