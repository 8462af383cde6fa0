/*
 * Builds the row of crew cards and sells upgrades from them. Start slows the game, puts the ship's
 * interface into a reduced state and fills the row from the saved records; OnDestroy gives the
 * controls back. A purchase arrives with a record, which CardOf turns into its card, and the card
 * knows the price and whether it can be paid. Zespamowane keeps the cards in the order of the row,
 * so a position in it is also the index to scroll to.
 */
#include "game/ui/windows/Team_UI.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "game/common/Actions.h"
#include "game/controls/MenuFocus.h"
#include "game/flow/GameMenager.h"
#include "game/interface/CardRow.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Rows.h"
#include "game/interface/Themes.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/pieces/CrewProfileCard.h"

DESCRIBE(Team_UI, Wind_Prefab, KontenerDoSpamowaina, scrollRect, MojaScenaLoader, BtnExitObj, ExitButton, BtnExit)

void Team_UI::Start() {
    standstill.Begin(0.001f);
    if (const Ref<MyShip_Manager>& ship = MyShip_Manager::instance; ship && ship->ScenKontener->Active()) {   // not hidden by the map
        ship->WylaczZaznaczonyRoom();
        ship->SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::TylkoResourcyNaGorze);
        GameMenager::instance->StopSterowanieZajaca();
    }
    BuildRow();
}

void Team_UI::OnDestroy() {
    if (!Engine::Playing()) return;
    // The counterpart of Start, under the same condition: with the ship hidden by the map, its
    // interface and the captain's controls are left as they are.
    if (const Ref<MyShip_Manager>& ship = MyShip_Manager::instance; ship && ship->ScenKontener->Active()) {
        ship->SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::SterujLudkiem);
        if (GameMenager::instance) GameMenager::instance->StartSterowanieZajaca();
    }
    standstill.End();
}

// --- The row

void Team_UI::BuildRow() {
    if (!DataCr::instance) return;
    PlayerData& saved = *DataCr::instance->InstDataKlas;
    std::vector<Shared<ZalogantData>> everybody;
    for (const auto& [name, member] : saved.DictMyZaloganci) everybody.push_back(member);
    // Members with no health left move to the front, and within both groups the order stays.
    // Health of 5, 0, 3 becomes 0, 5, 3; the captain is then put before them all.
    std::ranges::stable_partition(everybody, [](const Shared<ZalogantData>& member) { return member->Zdrowie <= 0; });
    saved.PlayerZalogData->Name = "Player";
    everybody.insert(everybody.begin(), saved.PlayerZalogData);
    for (const Shared<ZalogantData>& one : everybody) {
        Ref<CrewProfileCard> card = Copy(Wind_Prefab, KontenerDoSpamowaina->object)->Get<CrewProfileCard>();
        // The second argument marks the captain's card, known by his record and not by his name.
        card->Inicjalizacja(one, one == saved.PlayerZalogData);
        Zespamowane.push_back(card);
    }
    scrollRect->Arrange();
    ScrollTo(0);
    KontenerDoSpamowaina->object->Add<MenuFocusBootstrap>();   // keys begin at the first card
}

void Team_UI::ScrollTo(int index) { scrollRect->ScrollTo(index, 0.5f); }

// The card should be one of the row: for another one the search ends at the number of cards, an
// index past the last.
void Team_UI::BeginAt(const Ref<CrewProfileCard>& card) {
    ScrollTo(static_cast<int>(std::ranges::find(Zespamowane, card) - Zespamowane.begin()));
    const Ref<MenuFocusBootstrap> keys = KontenerDoSpamowaina->object->Get<MenuFocusBootstrap>();
    // The default is changed while the component is off, so that it is already in place when
    // enabling it starts the keys anew.
    keys->SetEnabled(false);
    keys->ExplicitDefault = card->BtnBuyUpgrade->_button;
    keys->SetEnabled(true);
}

Ref<CrewProfileCard> Team_UI::CardOf(const Shared<ZalogantData>& record) const {
    auto found = std::ranges::find_if(Zespamowane, [&](const Ref<CrewProfileCard>& card) { return card->ZalogantDataWczytana == record; });
    return found == Zespamowane.end() ? nullptr : *found;
}

// A record without a card is ignored. If the price can't be paid, nothing is taken and the missing
// coins are reported; otherwise the coins go first and the card then applies the upgrade.
void Team_UI::BtnBuyClick(Shared<ZalogantData> zalogantData) {
    Ref<CrewProfileCard> card = CardOf(zalogantData);
    if (!card) return;
    if (!card->CzyMnieStac) {
        ZasobyNaStatku::PlayRefused();
        return GameMenager::instance->BrakujeKasu(Zasoby::Coins, card->Cena);
    }
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Coins, card->Cena);
    card->GetUpgradeEfekt();
    DataCr::instance->SaveBool(SavedKeys::CrewTaught, true);   // whomever he trained
    // Fewer coins may put other things out of reach, so whoever shows prices is told to check
    // again.
    Actions::SprawdzNaCoMnieStac.Raise();
}

// --- Leaving

void Team_UI::Update() {
    // Escape belongs to the topmost scene; without this test it would also close the crew screen
    // beneath another window.
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void Team_UI::BtnExit() { MojaScenaLoader->UnloadUI(); }
