/*
 * Sends unlocks and step counts to the games service until they are confirmed. Flush compares the
 * tracker's progress with the acknowledged steps, sends what is higher and notes it as pending;
 * the answer clears that note and, if accepted, records the steps. Raising the generation makes
 * answers to earlier requests void.
 */
#include "game/progress/AchievementSynchronizer.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/services/GamesServices.h"
#include "game/progress/AchievementTracker.h"

void AchievementSynchronizer::ResetSession() {
    ++*generation;
    pending.clear();
    acknowledged.clear();
    account.clear();
}

void AchievementSynchronizer::ExpirePending() {
    if (pending.empty()) return;
    ++*generation;
    pending.clear();
}

std::string AchievementSynchronizer::Status(AchievementId id) const {
    if (IsBlank(mapping(id))) return "Missing platform ID";
    if (!GamesServices::SignedIn()) return "Offline / signed out";
    if (pending.contains(id)) return "Pending";
    auto known = acknowledged.find(id);
    return known == acknowledged.end() ? "Queued" : "Acknowledged: " + std::to_string(known->second);
}

bool AchievementSynchronizer::Flush(const AchievementTracker& tracker) {
    if (!GamesServices::SignedIn()) {
        ResetSession();
        return false;
    }
    if (account != GamesServices::AccountId()) {
        ResetSession();
        account = GamesServices::AccountId();
    }
    bool outstanding = false;
    for (const AchievementDefinition& one : AchievementCatalog::All()) {
        int progress = std::clamp(tracker.Progress(one.Id), 0, one.Steps);
        if (progress == 0) continue;
        std::string name = mapping(one.Id);
        if (IsBlank(name)) {
            if (warned.insert(one.Id).second) Log::Message("[Achievements] Missing platform ID: " + one.Name);
            continue;
        }
        if (auto known = acknowledged.find(one.Id); known != acknowledged.end() && known->second >= progress) continue;
        outstanding = true;
        // A request under way isn't doubled. If 3 steps are pending and progress is now 5, the
        // answer confirms 3 and the next Flush sends 5.
        if (!pending.emplace(one.Id, progress).second) continue;
        auto answer = [this, alive = std::weak_ptr(generation), epoch = *generation, id = one.Id, progress](bool accepted) {
            // The answer may come after this object is gone, so the weak pointer is tested before
            // any member is touched.
            if (alive.expired() || *generation != epoch) return;
            pending.erase(id);
            if (accepted) acknowledged[id] = progress;
        };
        if (one.Incremental) GamesServices::SetStepsAtLeast(name, progress, answer);
        else GamesServices::Unlock(name, answer);
    }
    return outstanding;
}
