#include "game/devtools/OpeningShow.h"

#include "engine/object/Describe.h"
#include "game/devtools/LabFolder.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/save/SaveSlotService.h"

DESCRIBE(OpeningShow)

void OpeningShow::Start() {
    UseLabFolder("opening-show");
    Text error;
    SaveSlotService::TryDeleteLocalSlot(SaveSlotService::ActiveSlotIndex(), error);   // of the last time
    LegalConsentService::AcceptCurrentTerms();
    GameLaunchFlow::StartSelectedSlot("GamePlay");
}
