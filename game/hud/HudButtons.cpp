#include "game/hud/HudButtons.h"

#include "engine/object/Describe.h"
#include "game/flow/GameMenager.h"
#include "game/flow/interface/InGameUILoader.h"
#include "game/ui/SettingsDialogController.h"

DESCRIBE(HudButtons, Pause, Settings, Inventory)

void HudButtons::Pause() { GameMenager::instance->PauseUILoader->LoadUI(); }
void HudButtons::Settings() { SettingsDialogController::Show(); }
void HudButtons::Inventory() {
    if (GameMenager::instance->InventoryUI) GameMenager::instance->InventoryUI->LoadUI();
}
