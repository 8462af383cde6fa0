#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "game/progress/LeaderboardTracker.h"

class DeathEffectManager;
struct GameplayMilestone;
struct PlayerData;

// The games service's names of the two boards.
class LeaderboardConfiguration : public Asset {
public:
    std::string deepestJourneyGooglePlayId, beastwatchGooglePlayId;
    const std::string& GetCurrentPlatformId(LeaderboardKind kind) const;
};

// Follows the player's expeditions: their zones and kills, the bests of the live saved game, and their way to the games
// service. One for the whole program.
class LeaderboardManager : public Component {
public:
    static inline Ref<LeaderboardManager> Instance;
    static void Ensure();   // makes the one, unless it is there

    // A run starts on a place; `freshExpedition`: no unfinished one was saved.
    void BeginExpedition(bool freshExpedition, int zone, int stage, const std::string& placeName);
    // What a kill of this enemy will be counted under; empty when it doesn't count. The same enemy of a place that is
    // loaded again gets the same one.
    std::string RegisterEnemySpawn(const DeathEffectManager* enemy);
    LeaderboardResult FinishExpedition(int fallbackZone);
    void RequestBeastwatchWorldRank(const std::function<void(std::optional<int64_t>)>& completed);

    LeaderboardManager();
    ~LeaderboardManager() override;
    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    bool Bind();   // to the live record; false when there is none
    void BeforeSave() { Bind(); }
    void StateChanged();
    void QueueSync();
    Routine Sync();
    bool Flush();   // true while a best waits for its confirmation
    bool TrySubmit(LeaderboardKind kind, int value, int submitted);
    void ResetSession();
    void AuthenticationChanged(bool authenticated);
    void OnMilestone(const GameplayMilestone& milestone);

    Ref<LeaderboardConfiguration> configuration;
    std::unique_ptr<LeaderboardTracker> tracker;
    const PlayerData* boundData = nullptr;
    RoutineHandle syncRoutine;
    std::map<std::string, int> spawnOrdinals;   // how many of a kind have come at this place
    std::string gameplayContext;                // expedition, zone, stage and place
    std::map<LeaderboardKind, int> pending;     // scores on their way
    int generation = 0;                         // answers to requests of an older one are ignored
};
