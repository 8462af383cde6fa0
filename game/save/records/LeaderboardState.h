#pragma once

#include <string>

#include "engine/data/Set.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"

// The player's bests and the expedition under way, as the saved game holds them.
struct LeaderboardState {
    int Version = 1;
    int DeepestJourney = 0;          // best zone ever reached
    int BestBeastwatchKills = 0;     // most kills in one expedition
    int CurrentExpeditionKills = 0;
    int CurrentExpeditionZone = 0;
    bool ExpeditionActive = false;
    bool ExpeditionFinalized = false;
    Text ExpeditionId;
    Text DeepestJourneyRecordExpeditionId;   // the expedition that raised DeepestJourney, while it lasts
    Shared<Set<std::string>> ExpeditionKillReceipts = New;
    Text SubmittedAccountId;                 // whose confirmed values these are:
    int SubmittedDeepestJourney = 0;
    int SubmittedBeastwatchKills = 0;

    void Normalize();   // makes what an older saved game lacks
};
