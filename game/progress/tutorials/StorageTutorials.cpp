/*
 * A room queues the tutorial of its kind shortly after it starts, unless that one's key is saved;
 * the tutorial then opens its shelf and leaves the queue at once.
 */
#include "game/progress/tutorials/StorageTutorials.h"

#include "engine/object/Describe.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/TutorialHelp.h"
#include "game/save/DataCr.h"

DESCRIBE_ENUM(WlaczTutorial::Typ, Gotowanie, Gadzety)
DESCRIBE(WlaczTutorial, JakiTyp, NKoniec)

void StorageTutorial::StartMission(Ref<MissionsManager> missionsManager) {
    // Without a true result from UnlockShelf the key stays unset, so a later room can try again.
    if (UnlockShelf(opens)) DataCr::instance->SaveBool(saved, true);
    std::erase(missionsManager->MissionsToComplete, this);   // others wait until they are alone
}

void WlaczTutorial::Start() { CallLater("NKoniec", 1); }

void WlaczTutorial::NKoniec() {
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    if (!missions) return;
    StorageTutorial* tutorial = missions->Tu_Jadalnia_.get();
    if (JakiTyp == Typ::Gadzety) tutorial = missions->Tu_Gadzety_.get();
    if (!DataCr::instance->LoadBool(tutorial->saved)) missions->AddMisionToComplete(tutorial);
}

void WlaczTutorial::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }
