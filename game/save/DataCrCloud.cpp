/*
 * Sends the live record to the games service as JSON and takes the copy there back. UploadSoon
 * starts WysylamDaneWChmure, which waits and then calls SendDataToCloud. A download begins in
 * LoadDataFromCloud; both its good and its bad end pass through CompleteCloudLoad, which hands the
 * result to the one waiting in OnCloudDataLoaded. NadpiszLocalDate needs such a load to have
 * filled Clouddata before.
 */
#include "engine/language/Language.h"
#include "engine/object/Record.h"
#include "engine/services/Web.h"
#include "engine/time/Time.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/MyGooglePlayServices.h"
#include "game/progress/GameplayMilestones.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"

// The copy of the saved game at the games service.

static bool SignedIn() { return MyGooglePlayServices::instance && MyGooglePlayServices::instance->isSignedIn(); }
static std::string SnapshotName() { return SaveSlotService::GetGooglePlaySnapshotName(SaveSlotService::ActiveSlotIndex()); }

// --- Up --------------------------------------------------------------------------------------------------------------

// One upload for all saves of eleven seconds, and none right after the start.
void DataCr::UploadSoon() {
    if (Time::Now() > 10 && !WysylamDane && ActiveAndEnabled()) StartRoutine(WysylamDaneWChmure());
}

Routine DataCr::WysylamDaneWChmure() {
    Log::Message("WysylamDaneWChmure IEnumerator Kroki: " + std::to_string(InstDataKlas->Kroki));
    WysylamDane = true;
    // The JSON is made only after this second, so changes made meanwhile go up too.
    co_await Seconds(1);
    if (instance) instance->SendDataToCloud();
    co_await Seconds(10);
    WysylamDane = false;
}

void DataCr::SendDataToCloud() {
    // Nothing is queued when the service is out of reach or nobody is signed in; a later call has
    // to send.
    if (!Web::Reachable()) return;
    if (!SignedIn()) return Log::Message("Nothing is sent: the player is not signed in to the games service");
    MyGooglePlayServices::instance->saveSnapshot(SnapshotName(), ToJson(*InstDataKlas), "Velmor save slot");
    Log::Message("Wyslane " + std::to_string(PlayerDataHolder->Kroki));
}

// Only the copy at the service goes: the local game and an already loaded Clouddata stay.
void DataCr::SkasujCloudDate() {
    if (MyGooglePlayServices::instance) MyGooglePlayServices::instance->deleteSnapshot(SnapshotName());
    Log::Message("SkasujCloudDate");
}

// --- Down ------------------------------------------------------------------------------------------------------------

void DataCr::LoadDataFromCloud() {
    Log::Message("LoadDataFromCloud");
    if (SignedIn()) {
        Log::Message("LoadDataFromCloud 1");
        return MyGooglePlayServices::instance->loadSnapshot(SnapshotName());
    }
    Log::Message("LoadDataFromCloud 2 MyGooglePlayServices.instance.isSignedIn() == false");
    // Takes the path of a failed load, so that whoever waits gets an answer here too.
    loadSnapshotFailedEvent("The games service user is not signed in.");
}

void DataCr::authenticationSucceededEvent() {
    Log::Message("authenticationSucceededEvent: ");
    LoadDataFromCloud();
}

void DataCr::loadSnapshotSucceededEvent(const std::string& snapshot) {
    Log::Message("loadSnapshotSucceededEvent");
    if (snapshot.empty()) return CompleteCloudLoad(nullptr, {});   // this slot has no copy yet
    Shared<PlayerData> data;
    try {
        data = FromJson<PlayerData>(snapshot, "cloud save");
    } catch (const std::exception& error) {
        return loadSnapshotFailedEvent(std::string("Cloud save JSON is invalid: ") + error.what());
    }
    if (data) data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    // Set before the waiting one is called, since it may go straight on to NadpiszLocalDate, which
    // reads Clouddata.
    Clouddata = CachedCloudData = data;
    CompleteCloudLoad(data, {});
    if (data) Log::Message("Tu12LocalKroki" + std::to_string(InstDataKlas->Kroki) + "      |CloudKroki" + std::to_string(data->Kroki));
}

void DataCr::loadSnapshotFailedEvent(const std::string& error) {
    Log::Message("loadSnapshotFailedEvent: " + error);
    CompleteCloudLoad(nullptr, error);
}

// No copy and a failure both hand over none; LastCloudLoadError tells them apart, being empty in
// the first case.
void DataCr::CompleteCloudLoad(const Shared<PlayerData>& data, const Text& error) {
    LastCloudLoadError = error;
    if (!data) Clouddata = CachedCloudData = nullptr;
    // Taken out before the call, so that the callback may register a new one without losing it.
    if (auto waiting = std::exchange(OnCloudDataLoaded, nullptr)) waiting(data);
}

void DataCr::NadpiszLocalDate() {
    if (!Clouddata) return Log::Error("Nie można nadpisać lokalnego save'a: brak poprawnych danych z chmury.");
    Clouddata->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    // From here the live game and Clouddata are the same record.
    InstDataKlas = Clouddata;
    GameplayMilestones::Report(MilestoneKind::SaveLoaded);
    // False, because the scene still holds the old game and would write it into the new record.
    SaveZmienne(false);
    if (!LastLocalSaveSucceeded()) {
        return Log::Error("Nie przeładowano sceny, ponieważ zapis danych z chmury na dysk nie powiódł się.");
    }
    Log::Message("NadpiszLocalDate  totalCoins-" + std::to_string(InstDataKlas->Kroki));
    GameLaunchFlow::ReloadGameplayThroughLoading();
}
