/*
 * Keeps the counters of one expedition and the bests of all of them directly in the shared saved
 * state. BeginExpedition opens or resumes a run, RecordKill adds to it, and FinalizeExpedition
 * closes it and settles the kill record. The depth record moves already at the beginning, so the
 * id of the expedition that set it is kept for the final result.
 */
#include "game/progress/LeaderboardTracker.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Guid.h"

LeaderboardTracker::LeaderboardTracker(Shared<LeaderboardState> state) : State(std::move(state)) {
    if (!State) throw std::invalid_argument("state");
    State->Normalize();
}

// Equalling the record is not a new best; the zone must be greater.
bool LeaderboardTracker::Deepen(int zone) {
    if (State->DeepestJourney >= zone) return false;
    State->DeepestJourneyRecordExpeditionId = State->ExpeditionId;
    State->DeepestJourney = zone;
    return true;
}

void LeaderboardTracker::BeginExpedition(bool freshExpedition, int zone, const std::string& expeditionId) {
    zone = std::max(0, zone);
    LeaderboardState& state = *State;
    if (!freshExpedition && state.ExpeditionActive && !state.ExpeditionId->empty()) {
        bool further = state.CurrentExpeditionZone < zone;
        if (further) state.CurrentExpeditionZone = zone;
        // Deepen stands first because it has to run even when `further` is already true.
        if (Deepen(zone) || further) Changed.Raise();
        return;
    }
    state.ExpeditionId = IsBlank(expeditionId) ? Guid::New() : expeditionId;
    state.CurrentExpeditionKills = 0;
    state.CurrentExpeditionZone = zone;
    state.ExpeditionKillReceipts->Clear();
    // Cleared so that only a record set by this run counts as new at its end. Deepen below needs
    // the new id in place, since it copies it.
    state.DeepestJourneyRecordExpeditionId = "";
    state.ExpeditionActive = true;
    state.ExpeditionFinalized = false;
    Deepen(zone);
    Changed.Raise();
}

bool LeaderboardTracker::RecordKill(const std::string& receipt) {
    // The receipt is added last, so a kill refused for another reason leaves no trace in the set.
    if (!State->ExpeditionActive || State->ExpeditionFinalized || IsBlank(receipt) || !State->ExpeditionKillReceipts->Add(receipt)) return false;
    ++State->CurrentExpeditionKills;
    Changed.Raise();
    return true;
}

LeaderboardResult LeaderboardTracker::FinalizeExpedition(int fallbackZone) {
    LeaderboardState& state = *State;
    LeaderboardResult result;
    // A run that has no zone of at least 1 takes the fallback: 0 with a fallback of 3 gives 3.
    result.Zone = state.CurrentExpeditionZone < 1 ? std::max(0, fallbackZone) : state.CurrentExpeditionZone;
    if (state.ExpeditionActive && !state.ExpeditionFinalized) {
        result.DeepestJourneyNewBest = state.DeepestJourneyRecordExpeditionId == state.ExpeditionId;
        // Compared before the best is raised, otherwise it could never be smaller. Five kills
        // against a best of five are no new best.
        result.BeastwatchNewBest = state.BestBeastwatchKills < state.CurrentExpeditionKills;
        state.BestBeastwatchKills = std::max(state.BestBeastwatchKills, state.CurrentExpeditionKills);
        state.ExpeditionActive = false;
        state.ExpeditionFinalized = true;
        Changed.Raise();
    }
    result.ExpeditionKills = state.CurrentExpeditionKills;
    result.DeepestJourneyBest = state.DeepestJourney;
    result.BeastwatchBest = state.BestBeastwatchKills;
    return result;
}
