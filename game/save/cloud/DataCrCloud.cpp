/*
 * Keeps a cloud copy of the game in step with the local one, under a name derived from the save
 * slot. Going up, UploadSoon starts a throttled routine that leads to SendDataToCloud, which first
 * looks into the cloud while the slot is marked as unseen. Coming down, LoadDataFromCloud asks the
 * services layer, and the answer arrives in one of the two loadSnapshot events. Both lead to
 * CompleteCloudLoad, which stores the error, settles an open comparison and calls the waiting
 * listener. The copy stays in Clouddata, from which NadpiszLocalDate can make it the local game.
 */
#include "engine/language/Language.h"
#include "engine/object/Record.h"
#include "engine/services/Web.h"
#include "engine/time/Time.h"
#include "game/common/GameplayMilestones.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"

// The copy of the saved game at the games service.

static bool SignedIn() { return MyGooglePlayServices::instance && MyGooglePlayServices::instance->isSignedIn(); }
std::string DataCr::SnapshotName() const { return SaveSlotService::GetGooglePlaySnapshotName(slot); }

// --- Up --------------------------------------------------------------------------------------------------------------

// One upload for all saves of eleven seconds, and none right after the start.
void DataCr::UploadSoon() {
    if (Time::Now() > 10 && !WysylamDane && ActiveAndEnabled()) StartRoutine(WysylamDaneWChmure());
}

Routine DataCr::WysylamDaneWChmure() {
    Log::Message("WysylamDaneWChmure IEnumerator Kroki: " + std::to_string(InstDataKlas->Kroki));
    // Cleared however the routine ends, or no later save would ever go up.
    struct Sending {
        // A Ref, because the store can be destroyed while the routine waits; the destructor then
        // leaves it alone.
        Ref<DataCr> store;
        explicit Sending(DataCr* store) : store(store) { store->WysylamDane = true; }
        ~Sending() {
            if (store) store->WysylamDane = false;
        }
    } sending(this);
    // Saves made within this second share the upload, since the game is turned into JSON only
    // after it.
    co_await Seconds(1);
    if (instance) instance->SendDataToCloud();
    co_await Seconds(10);
}

void DataCr::SendDataToCloud() {
    if (!Web::Reachable()) return;
    if (!SignedIn()) return Log::Message("Nothing is sent: the player is not signed in to the games service");
    // Must come after the sign-in test, as LookBeforeUpload uses the services instance without
    // checking it.
    if (SaveSlotService::IsCloudUnseen(slot)) return LookBeforeUpload();
    MyGooglePlayServices::instance->saveSnapshot(SnapshotName(), ToJson(*InstDataKlas), "Velmor save slot");
    Log::Message("Wyslane " + std::to_string(PlayerDataHolder->Kroki));
}

// This game was begun without a look into the cloud. A copy there is the player's to choose, not ours to replace.
void DataCr::LookBeforeUpload() {
    // Copied, because slot may have changed when the answer arrives.
    int looked = slot;
    MyGooglePlayServices::instance->LoadSnapshotBytes(
        SnapshotName(),
        [looked](const std::string& bytes) {
            if (!bytes.empty()) return Log::Message("The cloud holds another game for this slot; nothing is sent");
            // Clearing the mark comes first: SendDataToCloud would otherwise come back here and
            // look again instead of uploading.
            SaveSlotService::ClearCloudUnseen(looked);
            if (instance && instance->slot == looked) instance->SendDataToCloud();
        },
        [](const std::string& error) { Log::Message("The cloud can't be read, so nothing is sent: " + error); });
}

void DataCr::AwaitComparison() {
    if (SaveSlotService::IsCloudUnseen(slot)) return;   // the player must choose anyway
    // The mark holds uploads back if the cloud has a copy; comparisonOpen records that this call
    // set it, so only then may SettleComparison take it away.
    SaveSlotService::MarkCloudUnseen(slot);
    comparisonOpen = true;
}

void DataCr::SettleComparison(const Shared<PlayerData>& copy) {
    // With Kroki 80 here and 120 in the cloud the mark stays and the player must choose; with 80
    // or less there, or no copy, it is cleared and uploads can go ahead.
    if (!comparisonOpen || (copy && copy->Kroki > InstDataKlas->Kroki)) return;
    comparisonOpen = false;
    SaveSlotService::ClearCloudUnseen(slot);
}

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
    // Reported as a failed load, so a listener in OnCloudDataLoaded still gets its answer.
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
    Clouddata = CachedCloudData = data;
    CompleteCloudLoad(data, {});
    if (data) Log::Message("Tu12LocalKroki" + std::to_string(InstDataKlas->Kroki) + "      |CloudKroki" + std::to_string(data->Kroki));
}

void DataCr::loadSnapshotFailedEvent(const std::string& error) {
    Log::Message("loadSnapshotFailedEvent: " + error);
    CompleteCloudLoad(nullptr, error);
}

void DataCr::CompleteCloudLoad(const Shared<PlayerData>& data, const Text& error) {
    LastCloudLoadError = error;
    // Forgets an earlier copy, so that ZapytakCzyNadpisac and NadpiszLocalDate can't work with one
    // from a previous load.
    if (!data) Clouddata = CachedCloudData = nullptr;
    // After an error the cloud's content is unknown, so the comparison stays open and the mark
    // stays.
    if (!error) SettleComparison(data);
    // Emptied before the call, so the listener runs once and may register a new one for another
    // load without losing it.
    if (auto waiting = std::exchange(OnCloudDataLoaded, nullptr)) waiting(data);
}

void DataCr::ZapytakCzyNadpisac() {
    Log::Message("ZapytakCzyNadpisac");
    if (!Clouddata) return;
    if (InstDataKlas->Kroki < Clouddata->Kroki) {
        auto summary = [](const std::string& start, const PlayerData& data) {
            return start + Language::Text("World") + ": " + std::to_string(data.PoziomTrudnosci) + "\n" + Language::Text("Kingdom") + ": " +
                   std::to_string(data.Stage) + "\n" + Language::Text("Coins") + ":  <sprite name=coins>" + std::to_string(data.TotalCoins) + "\n" +
                   Language::Text("Gems") + ": <sprite name=gems>" + std::to_string(data.TotalGems);
        };
        CloudMesage = summary(Language::Text("CLOUD") + ":<size=50%>\n", *Clouddata);
        LocalMesage = summary(Language::Text("Local") + ":<size=50%>\n ", *InstDataKlas);
    }
    OtwieramOknowCloud = true;
}

void DataCr::NadpiszLocalDate() {
    if (!Clouddata) return Log::Error("Nie można nadpisać lokalnego save'a: brak poprawnych danych z chmury.");
    Clouddata->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    SaveSlotService::ClearCloudUnseen(slot);
    InstDataKlas = Clouddata;
    GameplayMilestones::Report(MilestoneKind::SaveLoaded);
    SaveZmienne(false);
    if (!LastLocalSaveSucceeded()) {
        return Log::Error("Nie przeładowano sceny, ponieważ zapis danych z chmury na dysk nie powiódł się.");
    }
    Log::Message("NadpiszLocalDate  totalCoins-" + std::to_string(InstDataKlas->Kroki));
    // Raised only once the cloud data is on disk, so that whoever reloads the scene in answer
    // doesn't read the old save.
    Replaced.Raise();
}
