/*
 * Shows the card of a room in one of two forms and closes it again. Both ways of opening fill the
 * card before the backdrop appears. Whether a window counts as open is read from the backdrop,
 * while ZamknijWlaczoneOkno goes by the card's own object.
 */
#include "game/ship/windows/UI_OknoRoom.h"

#include "engine/object/Describe.h"
#include "game/interface/UITweener.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/windows/OknoUpgrade.h"

DESCRIBE(UI_OknoRoom, OknoUpgradeSkr, BlackTlo, WylaczOknoZUpgradami, ZamknijWlaczoneOkno)

bool UI_OknoRoom::CzyWlaczoneOkno() const { return BlackTlo && BlackTlo->ActiveSelf(); }

void UI_OknoRoom::WlaczOknoTylkoZOpisem(Ref<Room> room) {
    OknoUpgradeSkr->InicjujSamOpis(room);
    BlackTlo->SetActive(true);
}

void UI_OknoRoom::WlaczOknoZUpgradami(Ref<Room> room, const std::vector<Ref<IUpgradeable>>& Listupgradeable, const std::string& RoomName, bool CzyMnieStac) {
    OknoUpgradeSkr->InicjujKarte(room, Listupgradeable, RoomName, CzyMnieStac);
    BlackTlo->SetActive(true);
}

void UI_OknoRoom::WylaczOknoZUpgradami() {
    OknoUpgradeSkr->object->Get<UITweener>()->Disable(nullptr);
    BlackTlo->SetActive(false);
    // The backdrop is already off here, so CzyWlaczoneOkno says no to whatever the deselection
    // sets off.
    if (MyShip_Manager::instance && MyShip_Manager::instance->ZaznaczonyRoom) MyShip_Manager::instance->WylaczZaznaczonyRoom();
}

void UI_OknoRoom::ZamknijWlaczoneOkno() {
    if (OknoUpgradeSkr->object->Active()) WylaczOknoZUpgradami();
}
