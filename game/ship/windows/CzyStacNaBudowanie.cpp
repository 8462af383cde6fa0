/*
 * Shows a number on a button and hides it when the number is below 1. `rodzaj` picks the event
 * that brings new numbers; OnEnable subscribes to it and, for two of the three kinds, also fetches
 * the current number at once. Update hides the whole object while an arrow points at its parent.
 */
#include "game/ship/windows/CzyStacNaBudowanie.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/WorldText.h"
#include "game/common/Actions.h"
#include "game/hints/PointerManager.h"
#include "game/interface/Themes.h"
#include "game/ship/hub/ShipRooms_Manager.h"
#include "game/ship/stores/StoreManager.h"

DESCRIBE_ENUM(CzyStacNaBudowanie::Rodzaj, Budowa, UpgradeStatku, TeamUpgrades)
DESCRIBE(CzyStacNaBudowanie, rodzaj, customText, customText2, objDoWlaczenia, ObjGdyMnieNieStac)

static Event<int>& EventOf(CzyStacNaBudowanie::Rodzaj kind) {
    switch (kind) {
        case CzyStacNaBudowanie::Rodzaj::Budowa: return Actions::StacMnieNaZbudowanie;
        case CzyStacNaBudowanie::Rodzaj::UpgradeStatku: return Actions::StacMnieNaUpgradeStatku;
        case CzyStacNaBudowanie::Rodzaj::TeamUpgrades: break;
    }
    // TeamUpgrades leaves the switch to arrive here, which also gives the function a result for
    // any other value.
    return Actions::StacMnieNaTeamUpgrades;
}

static void ShowAmount(const CzyStacNaBudowanie& marker, bool on) {
    if (marker.customText) marker.customText->object->SetActive(on);
    if (marker.customText2) marker.customText2->object->SetActive(on);
    if (marker.objDoWlaczenia) marker.objDoWlaczenia->SetActive(on);
}

void CzyStacNaBudowanie::OnEnable() {
    // Hidden until a number is known. For TeamUpgrades none is fetched below, so it stays hidden
    // until the event is raised.
    ShowAmount(*this, false);
    EventOf(rodzaj).Add(this, &CzyStacNaBudowanie::StacMnieNaZbudowanie);
    const Ref<StoreManager>& store = StoreManager::instance;
    const Ref<ShipRooms_Manager>& rooms = ShipRooms_Manager::instance;
    // Without a store the number counts as 0.
    if (rodzaj == Rodzaj::Budowa) StacMnieNaZbudowanie(store ? store->NaIleRzeczyMnieStac : 0);
    if (rodzaj == Rodzaj::UpgradeStatku) StacMnieNaZbudowanie(rooms ? rooms->NaIleRzeczyMnieStac : 0);
}

// `rodzaj` must be the same as in OnEnable, or the handler would be removed from the wrong event
// and stay on the first.
void CzyStacNaBudowanie::OnDisable() { EventOf(rodzaj).Remove(this, &CzyStacNaBudowanie::StacMnieNaZbudowanie); }

// An arrow that leads to the board would lie over the number.
void CzyStacNaBudowanie::Update() {
    const Ref<PointerManager>& arrows = PointerManager::instance;
    // Scaled to nothing instead of switched off: the object stays active and subscribed, and a
    // later Update can bring it back.
    object->SetLocalScale(arrows && arrows->IsThisTargetOnTheList(object->Parent()) ? 0.0f : 1.0f);
}

void CzyStacNaBudowanie::StacMnieNaZbudowanie(int ile) {
    Log::Message("StacMnieNaZbudowanie: " + std::to_string(ile), this);
    ShowAmount(*this, ile >= 1);
    if (ObjGdyMnieNieStac) ObjGdyMnieNieStac->SetActive(ile < 1);
    // The texts keep their old number, which is hidden now.
    if (ile < 1) return;
    if (customText && customText->_textLabel) customText->_textLabel->SetText(std::to_string(ile));
    if (customText2) customText2->SetText(std::to_string(ile));
}
