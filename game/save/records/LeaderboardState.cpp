/*
 * Describes the leaderboard record to the engine and replaces its null fields.
 */
#include "game/save/records/LeaderboardState.h"

#include "engine/object/Describe.h"

DESCRIBE(LeaderboardState, Version, DeepestJourney, BestBeastwatchKills, CurrentExpeditionKills, CurrentExpeditionZone, ExpeditionActive,
         ExpeditionFinalized, ExpeditionId, DeepestJourneyRecordExpeditionId, ExpeditionKillReceipts, SubmittedAccountId,
         SubmittedDeepestJourney, SubmittedBeastwatchKills)

void LeaderboardState::Normalize() {
    if (!ExpeditionKillReceipts) ExpeditionKillReceipts = New;
    // Pointers, so that the assignment reaches the fields themselves; null becomes an empty
    // string, and a filled text stays.
    for (Text* text : {&ExpeditionId, &DeepestJourneyRecordExpeditionId, &SubmittedAccountId}) {
        if (!*text) *text = "";
    }
}
