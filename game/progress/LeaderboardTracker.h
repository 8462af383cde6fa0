#pragma once

#include <string>

#include "engine/data/Shared.h"
#include "engine/object/Event.h"
#include "game/save/records/LeaderboardState.h"

enum class LeaderboardKind { DeepestJourney, Beastwatch /* most kills in one expedition */ };

// What the card at the end of an expedition shows.
struct LeaderboardResult {
    int Zone = 0, ExpeditionKills = 0, DeepestJourneyBest = 0, BeastwatchBest = 0;
    bool DeepestJourneyNewBest = false, BeastwatchNewBest = false;
};

// Counts an expedition's kills and zones, and keeps the bests.
class LeaderboardTracker {
public:
    const Shared<LeaderboardState> State;   // in the saved game
    Event<> Changed;

    explicit LeaderboardTracker(Shared<LeaderboardState> state);

    void BeginExpedition(bool freshExpedition, int zone, const std::string& expeditionId);   // or goes on with the one under way
    bool RecordKill(const std::string& receipt);                 // false when it was counted, or no expedition is under way
    LeaderboardResult FinalizeExpedition(int fallbackZone);      // again: the same numbers, no new bests

private:
    bool Deepen(int zone);
};
