/*
 * Makes a row of cards from the set in AllCzesci and fills a carousel from those cards in the same
 * order, so that one index serves both. Start slows the game, refreshes what can be paid for,
 * makes the cards, picks the layout for the screen, and then presents newly unlocked rooms or
 * selects a button for the keys. While the menu is open, a change of resources refreshes the
 * prices, and turning the screen swaps row and carousel. Choosing a room closes the menu before
 * the store and the ship get its name.
 */
#include "game/ship/windows/BudowanieUI.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/controls/MenuFocus.h"
#include "game/flow/GameMenager.h"
#include "game/interface/CardRow.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/ship/events/NowaCzescStatkuOdbl.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/Scroll_Store.h"

DESCRIBE(BudowanieUI, AllCzesci, BudWindowPrefab, KontenerDoSpamowaina, scrollRect, carousel, unlocked, MojaScenaLoader, BtnExitObj, ExitButton, BtnExit)

// --- Opening and leaving ------------------------------------------------------------------------------------------------

void BudowanieUI::OnCreate() {
    instance = this;
    Actions::ZmianaResousowNaStatku.Add(this, &BudowanieUI::ShowPrices);
}

// The order matters: the cards are made from refreshed prices, the layout needs the cards, and the
// selection needs to know which layout is shown.
void BudowanieUI::Start() {
    standstill.Begin(0.001f);
    if (const Ref<MyShip_Manager>& ship = MyShip_Manager::instance) {
        ship->WylaczZaznaczonyRoom();
        ship->SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::TylkoResourcyNaGorze);
        GameMenager::instance->StopSterowanieZajaca();
    }
    if (StoreManager::instance) StoreManager::instance->UpdateNaCoMnieStacNatychmiast();   // what came in just now counts
    Spamuj();
    ShowForScreen();
    if (myEvent) WlaczEfektOdblokowaniaKart();
    else SelectFirst();
}

// Takes back what Start did. The ship is told last, when `instance` is already empty.
void BudowanieUI::BtnExit() {
    MojaScenaLoader->UnloadUI();
    if (GameMenager::instance) GameMenager::instance->StartSterowanieZajaca();
    standstill.End();
    instance = nullptr;   // the hub may go on
    if (MyShip_Manager::instance) MyShip_Manager::instance->WyjscieZBudujUI();
}

void BudowanieUI::OnDestroy() {
    Actions::ZmianaResousowNaStatku.Remove(this, &BudowanieUI::ShowPrices);
    if (!Engine::Playing()) return;
    // `myEvent` is still set here if its presentation did not run to the end. Completing it now
    // keeps the event manager from waiting for a menu that is gone.
    if (myEvent && MyEventManager::instance) MyEventManager::instance->EventCompleted(myEvent.get());
    standstill.End();   // closed from outside
}

// A room that is locked or too dear gets the refusal, and the menu stays open.
void BudowanieUI::BtnBuduj(const Ref<SO_StoreShipPart>& part) {
    if (!part->czyMnieStac || !part->Odblkowany) return ZasobyNaStatku::PlayRefused();
    // Copied before BtnExit, which unloads the menu; the two calls after it need nothing but this
    // string.
    std::string name = part->ItemName();
    BtnExit();
    if (StoreManager::instance) StoreManager::instance->ProbujeBudowac(name);
    if (MyShip_Manager::instance) MyShip_Manager::instance->ProbujBudowac(name);
}

void BudowanieUI::Update() {
    if (upright != Screen::Upright()) ShowForScreen();
    // The carousel has one button for all rooms, so the hand on it is shown just while the
    // selected card is the one in `ledTo`. SelectedIndex can index Zespamowane because both lists
    // have the same order.
    if (pointing) pointing->SetActive(Zespamowane[static_cast<size_t>(carousel->SelectedIndex)] == ledTo);   // not at other rooms' button
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

// --- The cards ----------------------------------------------------------------------------------------------------------

void BudowanieUI::Spamuj() {
    constexpr float OneByOne = 0.1f, Longest = 0.5f;   // s from card to card; until all are there: the last ones may be shown first
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const bool opening = ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface;
    // Starts one step below zero so that the first entry gets 0 s, then 0.1, 0.2 and so on; from
    // the sixth on it stays at 0.5. It advances before the checks below, so a skipped entry still
    // uses up its step.
    float delay = -OneByOne;
    for (const KompZestawStoreI& entry : AllCzesci->Zestaw) {
        delay = std::min(delay + OneByOne, Longest);
        Ref<SO_StoreShipPart> part = dynamic_cast<SO_StoreShipPart*>(entry.StoreItem.get());
        if (!part) continue;
        // Written to the part itself, not to a card: as many standing as the ship may have means
        // no card for it.
        part->NieMogeJuzIchBudowac = part->Standing() >= part->MaxIleMozeBycNaStatku;
        if (part->NieMogeJuzIchBudowac || (opening && part->JakaCzesciaJestem == ShipRooms::RodzajCzesciStatku::ShipExit)) continue;
        Ref<Bud_Window> card = Copy(BudWindowPrefab, KontenerDoSpamowaina)->Get<Bud_Window>();
        card->Inicjuj(this, part, entry.OdKtoregoLewelu);
        card->ComeIn(delay);
        Zespamowane.push_back(card);
        // One card per kind: a later part of the same kind would replace the earlier one here,
        // while Zespamowane keeps both.
        ZespamowaneRodzaje[part->JakaCzesciaJestem] = card;
    }
    // Only after the loop, when the row has all its cards.
    scrollRect->Arrange();
    scrollRect->ScrollTo(0, 0);
}

// The arguments are ignored, as any resource may change what several rooms cost him. OnCreate
// subscribes before Start makes the cards, hence the check for an empty list.
void BudowanieUI::ShowPrices(Zasoby::ItemType, int) {
    if (Zespamowane.empty() || !StoreManager::instance) return;
    StoreManager::instance->UpdateNaCoMnieStacNatychmiast();
    for (const Ref<Bud_Window>& card : Zespamowane) card->ShowPrice();
    if (carousel->object->ActiveSelf()) carousel->ShowUnlocked();
}

void BudowanieUI::ShowForScreen() {
    // Read before the switch below: it tells which of the two was shown until now.
    const bool oneByOne = carousel->object->ActiveSelf();
    upright = Screen::Upright();
    scrollRect->object->SetActive(!upright);
    carousel->object->SetActive(upright);
    // Filled once, from the cards in their order; later turns of the screen only refresh it.
    if (upright && carousel->scrollView->Count() == 0) {
        std::vector<Ref<SO_StoreItem>> rooms;
        for (const Ref<Bud_Window>& card : Zespamowane) rooms.push_back(card->So_Part);
        carousel->Show(rooms);
    } else if (upright) {
        carousel->ShowUnlocked();   // locks may have opened meanwhile
    }
    // `upright` already has its new value, so SnapTo moves the one that is shown now, while the
    // index comes from the one just hidden. With card 3 in the middle of the row, the carousel
    // selects 3.
    if (oneByOne != upright) SnapTo(oneByOne ? carousel->SelectedIndex : scrollRect->Middle(), 0);   // what he looked at stays in the middle
}

void BudowanieUI::SelectFirst() {
    // The first card whose Locked is false. If all are locked, or there are none, the exit button
    // is selected instead; on an upright screen the carousel's shared button stands for the card.
    const auto open = std::ranges::find(Zespamowane, false, &Bud_Window::Locked);
    const Ref<Control> first = open == Zespamowane.end() ? ExitButton : upright ? BuildsShown() : (*open)->buttonBuy->_button;
    object->Get<Canvas>()->firstSelected = first;
    SelectForKeys(first);
}

Ref<Control> BudowanieUI::BuildsShown() const { return carousel->object->FindChild("Build")->Get<Control>(); }

Ref<Bud_Window> BudowanieUI::CardOf(const Ref<SO_StoreItem>& part) const {
    auto card = std::ranges::find_if(Zespamowane, [&](const Ref<Bud_Window>& one) { return one && one->So_Part == part; });
    return card == Zespamowane.end() ? nullptr : *card;
}

// The carousel takes no duration; `Duration` counts for the row alone.
void BudowanieUI::SnapTo(int index, float Duration) { upright ? carousel->scrollView->Select(index) : scrollRect->ScrollTo(index, Duration); }

void BudowanieUI::SnapToSOStore(const Ref<SO_StoreShipPart>& so, float Duration) {
    // The place in Zespamowane is the index that SnapTo wants. The callers here pass the part of
    // an existing card, so it lies within the list.
    SnapTo(static_cast<int>(std::ranges::find(Zespamowane, CardOf(so)) - Zespamowane.begin()), Duration);
}

void BudowanieUI::UstawWylacznieAktywnaKarteTutoriala(const Ref<Bud_Window>& wymaganaKarta) {
    if (!wymaganaKarta) return;
    // Kept for Update, which compares it with the card selected in the carousel.
    ledTo = wymaganaKarta;
    for (const Ref<Bud_Window>& card : Zespamowane) {
        if (!card || card == wymaganaKarta) continue;
        card->SetLock();
        card->object->GetOrAdd<OpacityGroup>()->SetInteractable(false);   // keys don't stray to it either
    }
}

Ref<Object> BudowanieUI::LeadTo(ShipRooms::RodzajCzesciStatku room, const Ref<Object>& hand) {
    const Ref<Bud_Window>* card = ZespamowaneRodzaje.Find(room);
    // Without a card for this room nothing has been changed yet, and the exit button stays.
    if (!card || !*card) return nullptr;
    BtnExitObj->SetActive(false);
    UstawWylacznieAktywnaKarteTutoriala(*card);
    SnapToSOStore((*card)->So_Part, 0.6f);
    // In the row the hand hangs on the card's own button and moves along with it, so it needn't be
    // kept in `pointing`.
    if (!carousel->object->ActiveSelf()) {
        (*card)->Select();
        return Copy(hand, (*card)->buttonBuy->object);
    }
    // The cards have just been locked; this carries their state over to the carousel's cells and
    // button before that button is selected.
    carousel->ShowUnlocked();
    SelectForKeys(BuildsShown());
    return pointing = Copy(hand, BuildsShown()->object);
}

// --- What has just been unlocked ----------------------------------------------------------------------------------------

void BudowanieUI::OnEventReceived(std::shared_ptr<MyEvent> event) { myEvent = std::dynamic_pointer_cast<NowaCzescStatkuOdbl>(event); }

void BudowanieUI::WlaczEfektOdblokowaniaKart() {
    if (Zespamowane.empty()) return;   // it is just opening
    BtnExitObj->SetActive(false);
    // The routine gets its own shared pointer, so the event lives on even if `myEvent` changes
    // meanwhile.
    StartRoutine(Present(myEvent));
}

// One after the other: each comes into the middle, and its lock opens.
Routine BudowanieUI::Present(std::shared_ptr<NowaCzescStatkuOdbl> shown) {
    // Each card takes 3.5 s in all. They are waited for in real time, because the game's own
    // nearly stands still while the menu is open.
    constexpr float Opens = 2.5f, Look = 1;   // s
    std::vector<Ref<Bud_Window>> cards;
    for (const Ref<SO_StoreShipPart>& part : shown->shipParts) {
        if (const Ref<Bud_Window> card = CardOf(part)) cards.push_back(card);
    }
    // All are locked before the first one opens, or the later ones would be seen open before their
    // turn.
    for (const Ref<Bud_Window>& card : cards) card->SetLock();
    scrollRect->view->SetEnabled(false);
    for (const Ref<Bud_Window>& card : cards) {
        SnapToSOStore(card->So_Part, 0);
        SelectForKeys(card->LockKlodka->Get<Control>());
        (upright ? unlocked : card->EfektOdblokowania)->Play();
        co_await RealSeconds(Opens);
        card->SetUnLock();
        // `upright` is asked anew at each step, since the screen may be turned between the waits.
        if (upright) carousel->ShowUnlocked();
        SelectForKeys(upright ? BuildsShown() : card->buttonBuy->_button);
        co_await RealSeconds(Look);
    }
    scrollRect->view->SetEnabled(true);
    BtnExitObj->SetActive(true);
    // Cleared before the event is completed, so that OnDestroy doesn't complete it a second time.
    // An event that came in meanwhile is left alone.
    if (myEvent == shown) myEvent = nullptr;
    if (MyEventManager::instance) MyEventManager::instance->EventCompleted(shown.get());
}
