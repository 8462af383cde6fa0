/*
 * Prepares saved games for sample scenes, so that play starts past the opening or in a later zone.
 * UseOwnSavedGames has to run before StartLaterGame, since it changes the folder and clears the
 * slot that is then launched. StartLaterGame only registers a listener and launches; the save is
 * filled in when the GamePlay scene reports that it has loaded.
 */
#include "game/devtools/LaterGame.h"

#include <memory>

#include "engine/scene/Scene.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/devtools/LabFolder.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SaveSlotService.h"
#include "game/save/SavedKeys.h"
#include "game/ship/stores/StoreManager.h"

// The opening flag doubles as the mark that this has run: a save that has it is left alone, so
// crew and fuel are not handed out twice.
static void LeaveOpeningBehind() {
    DataCr& store = *DataCr::instance;
    if (store.LoadBool(SavedKeys::OpeningDone)) return;
    for (const char* seen : {SavedKeys::OpeningDone, SavedKeys::RepairsTaught, SavedKeys::GunsTaught, SavedKeys::CrewTaught, SavedKeys::LandingTaught}) store.SaveBool(seen, true);
    store.SaveInt(SavedKeys::FuelAboard, 3);   // a full tank
    for (const char* room : {"Kuchnia", "KomoraRozkwitu", "Generator"}) ZalogaManager::TrzoeNowegoZaloganta()->GdziePracuje = room;
    for (const KompZestawStoreI& entry : Assets::Find<ZestawStoreItemsow>("Ship/Parts")->Zestaw) {   // announced long ago
        if (entry.OdKtoregoLewelu <= 1) store.SaveBool(StoreManager::UnlockKey(static_cast<SO_StoreShipPart&>(*entry.StoreItem)), true);
    }
}

void StartLaterGame(const std::string& ship) {
    // The listener must know its own token to remove itself, but the token exists only once Add
    // has returned. The shared pointer bridges that and outlives this function.
    auto token = std::make_shared<Event<Scene*, LoadMode>::Token>();
    *token = Scenes::loaded.Add([token, ship](Scene* scene, LoadMode) {
        if (scene->name != "GamePlay") return;
        // Other scenes may load first, so it goes only now; later loads of GamePlay are then left
        // alone.
        Scenes::loaded.Remove(*token);
        LeaveOpeningBehind();   // before anybody reads it
        // Puts the chosen ship's objects into the asset in memory. With the default name it
        // assigns the list to itself.
        Assets::Find<OB_ObiektyZespamowane>("Ship/Start")->ComposeObiekty = Assets::Find<OB_ObiektyZespamowane>(ship)->ComposeObiekty;
    });
    GameLaunchFlow::StartSelectedSlot("GamePlay");
}

void ReachZone(int zone, int places) {
    DataCr& store = *DataCr::instance;
    store.InstDataKlas->Level = store.InstDataKlas->OdblokowanyLevel = zone;
    store.SaveInt(SavedKeys::LastZone, zone);
    store.SaveInt(SavedKeys::LastSector, places);
}

void UseOwnSavedGames(const std::string& name) {
    // The folder must change first, or the deletion below would hit the player's own slot.
    UseLabFolder(name);
    Text error;
    SaveSlotService::TryDeleteLocalSlot(SaveSlotService::ActiveSlotIndex(), error);   // of the last time
    LegalConsentService::AcceptCurrentTerms();
}
