/*
 * Keeps a small record of an advertised revive in the saved game and moves it through its states.
 * Begin notes a token and the place and saves them, Confirm marks that same record as rewarded,
 * HasConfirmed tells whether a rewarded one still fits the run, and Clear drops it. Begin has to
 * come first, since Confirm accepts just the token noted there. InspectStartup goes over what an
 * earlier session left and keeps a confirmed record only.
 */
#include "game/ui/windows/ReviveAdRecovery.h"

#include "engine/data/Guid.h"
#include "game/flow/startup/AdLifecycleDiagnostics.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"

// Pending alone means an ad was begun, Pending with Rewarded that it was paid. Without Pending the
// other keys count for nothing, which is why Clear may leave the place behind.
static constexpr const char *Pending = "ReviveAdPending", *Rewarded = "ReviveAdRewardConfirmed", *Token = "ReviveAdToken", *Area = "ReviveAdArea",
                            *Sector = "ReviveAdSector";

// Null unless the data is what the store holds now: the store's Save calls write to its own data,
// which could belong to another game.
static DataCr* StoreOf(const PlayerData* data) {
    DataCr* store = DataCr::instance.get();
    return store && data && store->InstDataKlas.get() == data ? store : nullptr;
}

// A key missing on either side counts as another place. Sector 5 noted and sector 6 now gives
// false, and so does a run that isn't unfinished.
static bool InTheSamePlace(const PlayerData& data) {
    const auto& numbers = *data.IntDict;
    auto same = [&](const char* noted, const char* now) {
        const int *a = numbers.Find(noted), *b = numbers.Find(now);
        return a && b && *a == *b;
    };
    return same(Area, SavedKeys::LastZone) && same(Sector, SavedKeys::LastSector) && data.BoolDict->Get(SavedKeys::RunUnfinished);
}

std::string ReviveAdRecovery::Begin(PlayerData* data) {
    DataCr* store = StoreOf(data);
    if (!store) return "";
    std::string token = Guid::New();
    int zone = store->LoadInt(SavedKeys::LastZone), sector = store->LoadInt(SavedKeys::LastSector);
    store->SaveBool(Pending, true);
    store->SaveBool(Rewarded, false);
    store->SaveString(Token, token);
    store->SaveInt(Area, zone);
    store->SaveInt(Sector, sector);
    AdLifecycleDiagnostics::Log("revive_ad_pending area=" + std::to_string(zone) + " sector=" + std::to_string(sector));
    store->SaveZmienne(false);
    // Without a record on disk a killed program would forget the revive, so the mark is taken back
    // and the caller gets no token.
    if (store->LastLocalSaveSucceeded()) return token;
    store->SaveBool(Pending, false);
    AdLifecycleDiagnostics::Log("revive_ad_aborted_checkpoint_save_failed");
    return "";
}

bool ReviveAdRecovery::Confirm(PlayerData* data, const std::string& token) {
    DataCr* store = StoreOf(data);
    // Rewarded already being set fails as well, so a token is accepted once.
    if (!store || token.empty() || store->LoadString(Token) != token || !store->LoadBool(Pending) || store->LoadBool(Rewarded) || !InTheSamePlace(*data)) return false;
    store->SaveBool(Rewarded, true);
    store->SaveZmienne(false);
    AdLifecycleDiagnostics::Log(std::string("revive_reward_checkpoint saved=") + (store->LastLocalSaveSucceeded() ? "True" : "False"));
    return true;
}

bool ReviveAdRecovery::HasConfirmed(const PlayerData* data) {
    return data && data->BoolDict->Get(Pending) && data->BoolDict->Get(Rewarded) && InTheSamePlace(*data);
}

// A token given must match the noted one, so a late answer to an older ad can't wipe the record of
// a newer one.
void ReviveAdRecovery::Clear(const std::string& token) {
    DataCr* store = DataCr::instance.get();
    if (!store || !store->InstDataKlas || !store->LoadBool(Pending) || (!token.empty() && store->LoadString(Token) != token)) return;
    ResumeRequested = false;
    store->SaveBool(Pending, false);
    store->SaveBool(Rewarded, false);
    store->UsunDaneZString(Token);
    store->SaveZmienne(false);
    AdLifecycleDiagnostics::Log("revive_checkpoint_cleared");
}

void ReviveAdRecovery::InspectStartup() {
    ResumeRequested = false;
    DataCr* store = DataCr::instance.get();
    if (!store || !store->InstDataKlas || !store->LoadBool(Pending)) return;
    bool confirmed = HasConfirmed(store->InstDataKlas.get());
    AdLifecycleDiagnostics::Log(std::string("startup_interrupted_revive confirmed=") + (confirmed ? "True" : "False"));
    if (!confirmed) Clear();
}
