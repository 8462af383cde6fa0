#include "game/devtools/LaterGame.h"

#include <memory>

#include "engine/scene/Scene.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/devtools/LabFolder.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"

static void LeaveOpeningBehind() {
    DataCr& store = *DataCr::instance;
    if (store.LoadBool("Tu_LecPoZasobyDoNaprStatku")) return;
    for (const char* seen : {"Tu_LecPoZasobyDoNaprStatku", "Tu_NaprawaStatku", "Tut_UpgradeStatku", "Tut_TeamUI", "Tut_NaPlaneciePierwszRaz"}) store.SaveBool(seen, true);
    for (const char* room : {"Kuchnia", "KomoraRozkwitu", "Generator"}) ZalogaManager::TrzoeNowegoZaloganta()->GdziePracuje = room;
}

void StartLaterGame() {
    auto token = std::make_shared<Event<Scene*, LoadMode>::Token>();
    *token = Scenes::loaded.Add([token](Scene* scene, LoadMode) {
        if (scene->name != "GamePlay") return;
        Scenes::loaded.Remove(*token);
        LeaveOpeningBehind();   // before anybody reads it
    });
    GameLaunchFlow::StartSelectedSlot("GamePlay");
}

void UseOwnSavedGames(const std::string& name) {
    UseLabFolder(name);
    Text error;
    SaveSlotService::TryDeleteLocalSlot(SaveSlotService::ActiveSlotIndex(), error);   // of the last time
    LegalConsentService::AcceptCurrentTerms();
}
