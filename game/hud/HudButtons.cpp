/*
 * Forwards the buttons of the HUD to the windows and managers that do the work, and keeps no state
 * itself. Those that need the ship's manager do nothing where there is none.
 */
#include "game/hud/HudButtons.h"

#include "engine/object/Describe.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/places/UI_Space.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/ui/settings/SettingsDialogController.h"

DESCRIBE(HudButtons, Pause, Settings, Inventory, Crew, Equipment, Map, ShipView)

void HudButtons::Pause() { GameMenager::instance->PauseUILoader->LoadUI(); }
void HudButtons::Settings() { SettingsDialogController::Show(); }
void HudButtons::Inventory() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->BtnInventoryClick();
}
void HudButtons::Crew() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->BtnTeamClick();
}
void HudButtons::Equipment() { UI_Equipment::Open(); }
void HudButtons::Map() { UI_Space::Open(); }
// One button switches both ways. The direction is read from the ship's current state at each
// click, so it stays right even if the view was changed elsewhere.
void HudButtons::ShipView() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship) return;
    if (ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujStatkiem) ship->Click_Btn_SterujLudkiem();
    else ship->Click_Btn_SterujStatkiem();
}
