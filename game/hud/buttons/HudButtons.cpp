/*
 * Holds the handlers behind the buttons of the HUD, each of which passes the press on to the
 * manager or window in charge. Those that need the ship or its hangar test the instance first, so
 * elsewhere a press does nothing.
 */
#include "game/hud/buttons/HudButtons.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/captain/lander/Statek.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ui/settings/SettingsDialogController.h"

DESCRIBE(HudButtons, walk, map, bag, cancel, placing, Pause, Settings, Inventory, Equipment, Map, Walk, Cockpit, Cancel)

void HudButtons::Pause() {
    if (!GameMenager::instance->PlayerIsDeadB) GameMenager::instance->PauseUILoader->LoadUI();   // nobody goes home to escape his death
}
void HudButtons::Settings() { SettingsDialogController::Show(); }
void HudButtons::Inventory() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->BtnInventoryClick();
}
void HudButtons::Equipment() { UI_Equipment::Open(); }
void HudButtons::Map() {
    // Either of the two is enough to ignore the press.
    const bool busy = Statek::HoldsCaptain() || InGameUILoader::AnyOnItsWay();   // or the map would lie over the ship
    if (MyShip_Manager::instance && !busy) MyShip_Manager::instance->BtnClickedMap();
}
void HudButtons::Walk() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->Click_Btn_SterujLudkiem();
}
void HudButtons::Cockpit() {
    // Goes through the hangar and not through the ship's manager, so it depends on a Hangar being
    // there.
    if (Hangar::instance) Hangar::instance->IdzDoKokpitu();
}
void HudButtons::Cancel() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->Btn_NieBudujRezygnuj();
}
