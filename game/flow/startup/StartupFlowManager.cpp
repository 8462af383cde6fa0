/*
 * Runs the steps between the loaded gameplay scene and play as one chain of routines, each awaited
 * before the next begins. StartGameFlow leads: the offer to resume comes first, then the terms on
 * phones, then consent and ads, then the comparison with the cloud. The windows answer through
 * callbacks that set a shared flag, and the routine that asked waits frame by frame for it.
 * Resuming a run or taking the cloud's save changes the data DataCr holds, so later steps work
 * with what earlier ones left there.
 */
#include "game/flow/startup/StartupFlowManager.h"

#include "engine/Engine.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "game/captain/Player_Data.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GDPR_Script.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/ObslugaReklam.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"
#include "game/save/SavedKeys.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/sound/AudioManager.h"
#include "game/ui/windows/ReviveAdRecovery.h"

DESCRIBE(StartupFlowManager, gdprScript, TestujOknoCloudSave)

static std::string Trimmed(std::string text) {
    while (!text.empty() && text.back() == ' ') text.pop_back();
    // Only spaces at the end go, so translations with and without one give the same line once the
    // caller adds its own; a text of nothing but spaces comes back empty.
    return text;
}

Routine StartupFlowManager::StartGameFlow() {
    co_await Frames(3);
    ReviveAdRecovery::InspectStartup();
    co_await OfferToResume();
    Log::Message("StartGameFlow");
    if (Engine::IsPhone()) {
        // Without the component the step is skipped; with it, nothing below runs until the terms
        // are accepted.
        if (Ref<MediationConsentForIOS> terms = FindAny<MediationConsentForIOS>()) co_await terms->StartRoutine(terms->ShowTermsOfUsePanel());
    }
    if (gdprScript) {
        co_await gdprScript->StartRoutine(gdprScript->PrepareAds());
        // CanUseAds is asked only after PrepareAds has ended; if it refuses, the flow goes on
        // without starting the ads.
        if (ObslugaReklam::instance && GDPR_Script::CanUseAds()) ObslugaReklam::instance->InitializeAds();
    } else {
        Log::Warning("[Privacy] GDPR_Script is missing; continuing without ads.");
    }
    co_await CheckCloudSave();
    Ref<GameMenager> flow = GameMenager::instance;
    if (AudioManager::instance && flow) AudioManager::instance->LoadMusic(flow->MuzkaPlaneta, 2);
    // The order of the tests matters: with a reload pending, or without a flow, the request is not
    // consumed here.
    if (!GameLaunchFlow::IsGameplayReloadPending() && flow && GameLaunchFlow::ConsumeEnterMyShipRequest()) flow->LoadMyShip();
}

// --- An unfinished run

Routine StartupFlowManager::OfferToResume() {
    DataCr& store = *DataCr::instance;
    Ref<GameMenager> flow = GameMenager::instance;
    int zone = store.LoadInt(SavedKeys::LastZone), sector = store.LoadInt(SavedKeys::LastSector);
    if (store.LoadBool(GameMenager::OffTheRoute)) {
        ReviveAdRecovery::Clear();   // nor is there anybody to revive
        co_return;
    }
    // False without a flow, so nothing past the return below meets a null one.
    bool wanted = flow && (flow->continueFromLastStage || ReviveAdRecovery::HasConfirmed(store.InstDataKlas.get()));
    // Independent of `wanted`: an unfinished run with a sector below 1 is never offered, and
    // TakeBack runs instead.
    if (flow && sector < 1 && store.LoadBool(SavedKeys::RunUnfinished)) flow->PerkDataSO->TakeBack();
    if (!wanted || !store.LoadBool(SavedKeys::RunUnfinished) || sector < 1) co_return;
    // The zone is shown as saved, the sector one higher: 2 and 3 read as Zone 2, Sector 4.
    std::string text = Trimmed(Language::Text("Resume battle in Zone:")) + " " + std::to_string(zone) + "\n" + Trimmed(Language::Text("Sector")) + ": " + std::to_string(sector + 1);
    // Shared by this routine and the callbacks, so the flag lives as long as one of them holds it.
    auto answered = std::make_shared<bool>(false);
    auto yes = [=, this] {
        *answered = true;
        ResumeRun(zone, sector);
    };
    auto no = [answered] {
        *answered = true;
        ReviveAdRecovery::Clear();
    };
    auto done = [answered] { *answered = true; };
    // Another question may be open; this one is asked as soon as that one is answered.
    while (!flow->Window2ButtonsInfo("Return to Fight?", text, Language::Text("Yes"), Language::Text("No"), yes, no, done)) co_await NextFrame();
    while (!*answered) co_await NextFrame();
}

// Runs only from the yes answer, once a flow is known to exist. NextPlanetOrStage must stay last,
// after the data is in place.
void StartupFlowManager::ResumeRun(int zone, int sector) {
    GameMenager& flow = *GameMenager::instance;
    Shared<PlayerData> data = DataCr::instance->InstDataKlas;
    // Asked while Level and Stage still stand as loaded; both are overwritten next.
    ReviveAdRecovery::ResumeRequested = ReviveAdRecovery::HasConfirmed(data.get());
    // With Level 4, a saved zone 7 becomes 4 and a zone 0 becomes 1.
    data->Level = Clamp(zone, 1, std::max(data->Level, 1));   // a damaged game may name any
    // Ends one below the clamped sector: with IleStageow 10, sector 3 gives Stage 2 and sector 14
    // gives 9.
    data->Stage = Clamp(sector, 1, std::max(data->IleStageow, 1)) - 1;
    flow.Player_DataSO->Life = DataCr::instance->LoadInt(SavedKeys::CaptainsLife);
    flow.PerkDataSO->LoadPerki();
    flow.MagazynStatkuOB->LoadSent();
    if (DataCr::instance->LoadBool(GameMenager::MidwayInRun)) {   // the place begins again: so do his hold, his purse and his gear
        flow.MagazynStatkuOB->LoadToCoMialemNaStatku();
        flow.MagazynStatkuOB->TakeBackSentFromHere();
        flow.PerkDataSO->ForgetFoundHere();
        if (MojeZasoby::instance) MojeZasoby::instance->myResources->Load(GameMenager::AtStart);
        Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Load(GameMenager::AtStart);
    }
    flow.SO_ShipRooms->SetBylNaMisji(true);
    flow.GdzieWczesniejBylem = GameMenager::Podstrona::HubStatek;   // the map's way back
    flow.MyFunctionSkr->PlayerIsDead = false;
    // Otherwise the last step of StartGameFlow could still find the request and load the ship over
    // the resumed run.
    GameLaunchFlow::CancelEnterMyShipRequest();
    flow.NextPlanetOrStage();
}

// --- The cloud's copy

static std::string Summary(const std::string& whose, const PlayerData& data) {
    // A save that lacks one of its dictionaries shows 0 there.
    return whose + ":\nCrew: " + std::to_string(data.DictMyZaloganci ? data.DictMyZaloganci->Size() : 0) + "\nZone: " +
           std::to_string(data.Level) + "\nCoins: " + std::to_string(data.IntDict ? data.IntDict->Get("CoinsSkrzynia") : 0);
}

// For whoever asks later why the player was asked, or wasn't.
static void LogBoth(const PlayerData& cloud, const PlayerData& local) {
    auto amount = [](const PlayerData& data, const char* key) { return std::to_string(data.IntDict ? data.IntDict->Get(key) : 0); };
    Log::Message("Dane w chmurze: " + std::to_string(cloud.Kroki) + "  lokalne: " + std::to_string(local.Kroki));
    for (const char* key : {"RudaSkrzynia", "RudaMyShip", "CoinsSkrzynia", "CoinsMyShip"}) {
        Log::Message("Dane w chmurze: " + std::string(key) + " " + amount(cloud, key) + "  lokalne: " + amount(local, key));
    }
}

// Gets the cloud's data, decides whether there is anything to ask, then waits for the choice.
// Without services, a sign-in, a timely answer or a reason to ask it ends early, and the local
// save stays in use.
Routine StartupFlowManager::CheckCloudSave() {
    Log::Message("Sprawdzam dane w chmurze...");
    Ref<MyGooglePlayServices> services = FindAny<MyGooglePlayServices>();
    if (!services) co_return;
    DataCr::instance->AwaitComparison();   // also for who signs in later
    if (!services->isSignedIn()) co_return;
    struct Answer {
        Shared<PlayerData> data;
        bool arrived = false, chosen = false;
    };
    auto answer = std::make_shared<Answer>();
    Ref<DataCr> store = DataCr::instance;
    // Data that is already here needs no request, and the wait below ends at once.
    if (store->CachedCloudData) {
        *answer = {store->CachedCloudData, true};
        store->SettleComparison(store->CachedCloudData);
    } else {
        // Set before the request, so that even an immediate answer is caught. `arrived` tells an
        // answer without data from no answer yet.
        store->OnCloudDataLoaded = [answer](const Shared<PlayerData>& data) { *answer = {data, true}; };
        store->LoadDataFromCloud();
    }
    double deadline = Time::RealNow() + CloudLoadTimeoutSeconds;
    while (!answer->arrived && Time::RealNow() < deadline) co_await NextFrame();
    if (!answer->arrived) {
        // Data that comes late must not reach an answer nobody waits for any more.
        store->OnCloudDataLoaded = nullptr;
        Log::Warning("The cloud save did not answer in time; the game goes on with the local one.");
        co_return;
    }
    int slot = SaveSlotService::ActiveSlotIndex();
    if (answer->data) LogBoth(*answer->data, *store->InstDataKlas);
    // Kroki decides: 120 in the cloud against 100 here is newer, 100 against 100 is not.
    bool newer = answer->data && answer->data->Kroki > store->InstDataKlas->Kroki;
    // Cloud data that is not newer still raises the question while the slot is marked unseen;
    // without data there is no question.
    if (!newer && !(answer->data && SaveSlotService::IsCloudUnseen(slot))) co_return;

    // The local data stays as it is and goes to the cloud; the cleared mark is no longer a reason
    // to ask.
    auto useLocal = [=] {
        SaveSlotService::ClearCloudUnseen(slot);
        store->SendDataToCloud();
        answer->chosen = true;
    };
    auto useCloud = [=] {
        SaveSlotService::ClearCloudUnseen(slot);
        // Keeps the old data alive, so that both pointers can go back to it if the write fails.
        Shared<PlayerData> local = store->InstDataKlas;
        answer->data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
        store->InstDataKlas = store->PlayerDataHolder = answer->data;
        store->SaveZmienne(false);
        // Set before the outcome is known: the loop below ends whether the write succeeds or not.
        answer->chosen = true;
        // A successful write leaves the callback here, so the lines below belong to a failed one.
        if (store->LastLocalSaveSucceeded()) return GameLaunchFlow::ReloadGameplayThroughLoading();
        store->InstDataKlas = store->PlayerDataHolder = local;   // the choice would be lost with the next start
        Log::Error("The cloud's saved game could not be written; the local one stays.");
    };
    std::string local = Summary("Local", *store->InstDataKlas), cloud = Summary("Cloud", *answer->data);
    while (!answer->chosen) {   // closed without an answer, it opens again
        GameMenager::instance->WindowWithTwoTextAndTwoButtons("Cloud Save", "Choose which data to keep:", local, cloud, "Use Local", "Use Cloud", useLocal, useCloud);
        co_await NextFrame();
    }
}

// Neither button picks a save: both only log the click and reload the gameplay.
void StartupFlowManager::TestujOknoCloudSave() {
    auto choose = [](const char* what) {
        // Keeps just the pointer, which stays valid because the texts passed in are literals.
        return [what] {
            Log::Message(std::string("Kliknięto: ") + what);
            GameLaunchFlow::ReloadGameplayThroughLoading();
        };
    };
    GameMenager::instance->WindowWithTwoTextAndTwoButtons(
        "Dane w chmurze", "Wybierz, które dane chcesz zachować:", Language::Text("Local") + ":\nCrew: 5\nZone: 2\nCoins: 800",
        Language::Text("Cloud") + ":\nCrew: 7\nZone: 3\nCoins: 1500", "Użyj lokalnych", "Użyj z chmury", choose("użyj lokalnych"), choose("użyj z chmury"));
}
