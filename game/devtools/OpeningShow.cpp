#include "game/devtools/OpeningShow.h"

#include "engine/data/Files.h"
#include "engine/object/Describe.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/save/SaveSlotService.h"

DESCRIBE(OpeningShow)

void OpeningShow::Start() {
    const std::string folder = Files::Folder() + "/opening-show";
    Files::CreateFolder(folder);
    Files::SetFolder(folder);
    Text error;
    SaveSlotService::TryDeleteLocalSlot(SaveSlotService::ActiveSlotIndex(), error);   // of the last time
    LegalConsentService::AcceptCurrentTerms();
    GameLaunchFlow::StartSelectedSlot("GamePlay");
}
