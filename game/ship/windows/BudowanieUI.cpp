#include "game/ship/windows/BudowanieUI.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/window/Screen.h"
#include "game/controls/MenuFocus.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/ship/events/NowaCzescStatkuOdbl.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/Scroll_Store.h"
#include "game/ui/pieces/CardRow.h"

DESCRIBE(BudowanieUI, AllCzesci, BudWindowPrefab, KontenerDoSpamowaina, scrollRect, carousel, unlocked, MojaScenaLoader, BtnExitObj, ExitButton, BtnExit)

// --- Opening and leaving ------------------------------------------------------------------------------------------------

void BudowanieUI::OnCreate() {
    instance = this;
    Actions::ZmianaResousowNaStatku.Add(this, &BudowanieUI::ShowPrices);
}

void BudowanieUI::Start() {
    standstill.Begin(0.001f);
    if (const Ref<MyShip_Manager>& ship = MyShip_Manager::instance) {
        ship->WylaczZaznaczonyRoom();
        ship->SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::TylkoResourcyNaGorze);
        GameMenager::instance->StopSterowanieZajaca();
    }
    if (StoreManager::instance) StoreManager::instance->HeLooks();
    FindFresh();
    const Ref<MyEventManager>& events = MyEventManager::instance;
    if (!myEvent && events && !events->EventsInQue.empty()) OnEventReceived(events->EventsInQue.front());   // he was quicker
    if (myEvent) fresh.insert(fresh.end(), myEvent->shipParts.begin(), myEvent->shipParts.end());
    Spamuj();
    ShowForScreen();
    ShowMostUseful();
    if (myEvent) WlaczEfektOdblokowaniaKart();
}

void BudowanieUI::Leave() {
    MojaScenaLoader->UnloadUI();
    if (GameMenager::instance) GameMenager::instance->StartSterowanieZajaca();
    standstill.End();
    instance = nullptr;   // the hub may go on
    if (MyShip_Manager::instance) MyShip_Manager::instance->WyjscieZBudujUI();
}

void BudowanieUI::OnDestroy() {
    Actions::ZmianaResousowNaStatku.Remove(this, &BudowanieUI::ShowPrices);
    if (!Engine::Playing()) return;
    if (myEvent && MyEventManager::instance) MyEventManager::instance->EventCompleted(myEvent.get());
    standstill.End();   // closed from outside
}

void BudowanieUI::BtnExit() {
    UnlockTheRest();
    Leave();
}

// What he hasn't seen yet is his all the same.
void BudowanieUI::UnlockTheRest() {
    if (!presenting) return;
    for (const Ref<SO_StoreShipPart>& part : myEvent->shipParts) StoreManager::instance->Odblokuj(part);
}

static constexpr float CardsCome = 0.8f;   // s

void BudowanieUI::BtnBuduj(const Ref<SO_StoreShipPart>& part) {
    const InputPlayer* player = Controllers::Player(0);
    if (presenting && player && player->WentDown("UISubmit") && Time::RealNow() < presentedAt + CardsCome) return;   // it has opened by itself under his thumb
    const Ref<Bud_Window> card = CardOf(part);
    if (!part->czyMnieStac || !part->Odblkowany || (card && card->Locked)) return ZasobyNaStatku::PlayRefused();
    std::string name = part->ItemName();
    UnlockTheRest();
    Leave();
    if (StoreManager::instance) StoreManager::instance->ProbujeBudowac(name);
    if (MyShip_Manager::instance) MyShip_Manager::instance->ProbujBudowac(name);
}

double BudowanieUI::PressBegan() const {
    const InputPlayer* player = Controllers::Player(0);
    return player && player->WentDown("UISubmit") ? Time::RealNow() : pressed;
}

void BudowanieUI::Update() {
    if (Input::WentDown(MouseButton::Left) || std::ranges::count(Input::Touches(), TouchPhase::Began, &Touch::phase)) pressed = Time::RealNow();
    if (upright != Screen::Upright()) ShowForScreen();
    if (pointing) pointing->SetActive(Zespamowane[static_cast<size_t>(carousel->SelectedIndex)] == ledTo);   // not at other rooms' button
    if (!MojaScenaLoader->CzyScenaJestNajwyzsza()) return;
    if (BtnExitObj->Active() && (Input::WentDown(Key::Escape) || DialogNavigationUtility::IsCancelPressedThisFrame())) return BtnExit();
}

// --- The cards ----------------------------------------------------------------------------------------------------------

static bool Serves(const SO_StoreShipPart& part) { return !part.WouldStayEmpty() && part.IsProductUsed(); }

// All that this zone has brought and that he hasn't built yet: such rooms keep their ribbon and their place.
void BudowanieUI::FindFresh() {
    const int zone = DataCr::instance ? DataCr::instance->InstDataKlas->OdblokowanyLevel : 1;
    for (const KompZestawStoreI& entry : AllCzesci->Zestaw) {
        const Ref<SO_StoreShipPart> part = dynamic_cast<SO_StoreShipPart*>(entry.StoreItem.get());
        if (part && part->Odblkowany && zone > 1 && entry.OdKtoregoLewelu == zone && part->Standing() == 0) fresh.push_back(part);
    }
}

// Not one whose goods nobody uses yet.
bool BudowanieUI::IsFresh(const Ref<SO_StoreShipPart>& part) const { return std::ranges::count(fresh, part) > 0 && Serves(*part); }

auto BudowanieUI::Rank(const Ref<SO_StoreShipPart>& part) const {
    return std::tuple(part == recommended, IsFresh(part), part->Odblkowany, Serves(*part) && !part->OnlyLeadsOn(), Serves(*part), !part->Need().empty(),
                      part->Standing() == 0);
}

// What the ship needs, also if he has to save for it; else what it lacks and he can pay for.
Ref<SO_StoreShipPart> BudowanieUI::Recommended() const {
    using Merits = std::tuple<bool, bool, bool>;
    Merits most;
    Ref<SO_StoreShipPart> best;
    for (const KompZestawStoreI& entry : AllCzesci->Zestaw) {
        const Ref<SO_StoreShipPart> part = dynamic_cast<SO_StoreShipPart*>(entry.StoreItem.get());
        if (!part || !part->Odblkowany || part->Standing() >= part->MaxIleMozeBycNaStatku || !Serves(*part) || part->OnlyLeadsOn()) continue;
        const bool lacks = !part->Need().empty();
        const Merits merits(part->IsUrgent(), part->czyMnieStac && (part->Standing() == 0 || lacks), part->czyMnieStac && lacks);
        if (merits <= most) continue;
        most = merits;
        best = part;
    }
    return best;
}

void BudowanieUI::ShowRibbon(Object& ribbon, const Ref<SO_StoreShipPart>& part) const {
    const bool next = part && part == recommended, isNew = IsFresh(part);
    ribbon.SetActive(next || isNew);
    if (next || isNew) ribbon.GetBelow<Label>(true)->SetText(Language::Text(next && part->IsUrgent() ? "Build/Needed" : isNew ? "Build/New" : "Build/GoodChoice"));
}

void BudowanieUI::Spamuj() {
    constexpr float OneByOne = 0.1f, Longest = 0.7f;   // s from card to card; until all are there: late rooms are presented then
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    bool opening = ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface;
    if (!opening) recommended = Recommended();
    constexpr int LateOnes = 2;   // that one page promises after another: nobody turns twenty
    int late = 0;
    float delay = -OneByOne;
    std::vector<KompZestawStoreI> entries = AllCzesci->Zestaw;
    // What is recommended comes first, then what is new, then the most useful. What he can pay for doesn't matter: cards
    // would change places from visit to visit.
    auto known = [](const KompZestawStoreI& entry) { return Ref<SO_StoreShipPart>(dynamic_cast<SO_StoreShipPart*>(entry.StoreItem.get())); };
    const auto locked = std::ranges::stable_partition(entries, [&](const auto& entry) { return known(entry) && (known(entry)->Odblkowany || IsFresh(known(entry))); }).begin();
    std::reverse(entries.begin(), locked);   // the newest before its equals
    std::stable_sort(entries.begin(), locked, [&](const auto& one, const auto& other) {
        return Rank(known(one)) > Rank(known(other));
    });
    for (const auto& entry : entries) {
        delay = std::min(delay + OneByOne, Longest);
        Ref<SO_StoreShipPart> part = dynamic_cast<SO_StoreShipPart*>(entry.StoreItem.get());
        if (!part) continue;
        part->NieMogeJuzIchBudowac = part->Standing() >= part->MaxIleMozeBycNaStatku;
        if (part->NieMogeJuzIchBudowac || (opening && part->JakaCzesciaJestem == ShipRooms::RodzajCzesciStatku::ShipExit)) continue;
        Ref<Bud_Window> card = Copy(BudWindowPrefab, KontenerDoSpamowaina)->Get<Bud_Window>();
        card->Inicjuj(this, part, entry.OdKtoregoLewelu);
        card->ComeIn(delay);
        Zespamowane.push_back(card);
        ZespamowaneRodzaje[part->JakaCzesciaJestem] = card;
        if (part->Odblkowany || IsFresh(part) || ++late <= LateOnes) offered.push_back(part);
    }
    scrollRect->Arrange();
    scrollRect->ScrollTo(0, 0);
}

void BudowanieUI::ShowPrices(Zasoby::ItemType, int) {
    if (Zespamowane.empty() || !StoreManager::instance) return;
    StoreManager::instance->UpdateNaCoMnieStacNatychmiast();
    for (const Ref<Bud_Window>& card : Zespamowane) card->ShowPrice();
    if (carousel->object->ActiveSelf()) carousel->ShowUnlocked();
}

void BudowanieUI::ShowForScreen() {
    const bool oneByOne = carousel->object->ActiveSelf();
    upright = Screen::Upright();
    scrollRect->object->SetActive(!upright);
    carousel->object->SetActive(upright);
    if (carousel->object->ActiveSelf() && !offered.empty()) carousel->Show(std::exchange(offered, {}));
    if (oneByOne == carousel->object->ActiveSelf()) return;
    if (oneByOne) SnapTo(carousel->SelectedIndex, 0);   // what he looked at stays in the middle
    else carousel->scrollView->Select(scrollRect->Middle());
}

int BudowanieUI::MostUseful() const {
    auto best = std::ranges::find(Zespamowane, recommended, &Bud_Window::So_Part);
    if (best == Zespamowane.end()) best = std::ranges::find_if(Zespamowane, [](const Ref<Bud_Window>& card) { return card->So_Part->Odblkowany && card->So_Part->czyMnieStac && Serves(*card->So_Part) && !card->So_Part->OnlyLeadsOn(); });
    return best == Zespamowane.end() ? 0 : static_cast<int>(best - Zespamowane.begin());
}

void BudowanieUI::ShowMostUseful() {
    const int best = MostUseful();
    const Ref<Bud_Window> card = Zespamowane.empty() ? nullptr : Zespamowane[static_cast<size_t>(best)];
    const Ref<Control> first = !card || card->Locked ? ExitButton : card->buttonBuy->_button;
    if (card && upright) carousel->scrollView->Select(best);
    else if (card) SnapTo(best, 0);
    object->Get<Canvas>()->firstSelected = first;
    SelectForKeys(first);
}

Ref<Bud_Window> BudowanieUI::CardOf(const Ref<SO_StoreShipPart>& part) const {
    auto card = std::ranges::find_if(Zespamowane, [&](const Ref<Bud_Window>& one) { return one && one->So_Part == part; });
    return card == Zespamowane.end() ? nullptr : *card;
}

void BudowanieUI::SnapTo(int index, float Duration) { scrollRect->ScrollTo(index, Duration); }
void BudowanieUI::SnapToSOStore(const Ref<SO_StoreShipPart>& so, float Duration) {
    SnapTo(static_cast<int>(std::ranges::find(Zespamowane, CardOf(so)) - Zespamowane.begin()), Duration);
}

void BudowanieUI::UstawWylacznieAktywnaKarteTutoriala(const Ref<Bud_Window>& wymaganaKarta) {
    if (!wymaganaKarta) return;
    ledTo = wymaganaKarta;
    for (const Ref<Bud_Window>& card : Zespamowane) {
        if (!card || card == wymaganaKarta) continue;
        card->SetLock();
        card->object->GetOrAdd<OpacityGroup>()->SetInteractable(false);   // keys don't stray to it either
    }
}

std::string BudowanieUI::WhatComesFirst() const {
    return ledTo ? Format(Language::Text("Build/First"), {Language::Text("_" + ledTo->So_Part->ItemName() + "_Tytul")}) : "";
}

Ref<Object> BudowanieUI::LeadTo(ShipRooms::RodzajCzesciStatku room, const Ref<Object>& hand) {
    const Ref<Bud_Window>* card = ZespamowaneRodzaje.Find(room);
    if (!card || !*card) return nullptr;
    BtnExitObj->SetActive(false);
    UstawWylacznieAktywnaKarteTutoriala(*card);
    SnapToSOStore((*card)->So_Part, 0.6f);
    if (!carousel->object->ActiveSelf()) {
        (*card)->Select();
        return Copy(hand, (*card)->buttonBuy->object);
    }
    carousel->scrollView->Select(static_cast<int>(std::ranges::find(Zespamowane, *card) - Zespamowane.begin()));
    carousel->ShowUnlocked();
    return pointing = Copy(hand, carousel->object->FindChild("Build"));
}

// --- What has just been unlocked ----------------------------------------------------------------------------------------

void BudowanieUI::OnEventReceived(std::shared_ptr<MyEvent> event) { myEvent = std::dynamic_pointer_cast<NowaCzescStatkuOdbl>(event); }

void BudowanieUI::WlaczEfektOdblokowaniaKart() {
    if (Zespamowane.empty()) return;   // it is just opening
    ShowForScreen();
    StartRoutine(Present(myEvent->shipParts));
}

Routine BudowanieUI::Look(float seconds) {
    for (float left = seconds; left > 0 && !hurried; left -= Time::RealDelta()) co_await NextFrame();
}

// They open where they stand: the row stays where he looks, and he can leave all the time.
Routine BudowanieUI::Present(std::vector<Ref<SO_StoreShipPart>> parts) {
    constexpr float Glance = 1.8f;   // s
    std::shared_ptr<NowaCzescStatkuOdbl> shown = myEvent;
    presenting = true;
    presentedAt = Time::RealNow();
    hurried = false;
    std::vector<Ref<Bud_Window>> cards;
    for (const Ref<Bud_Window>& card : Zespamowane) {   // the most useful first
        if (std::ranges::count(parts, card->So_Part)) cards.push_back(card);
    }
    if (upright && !cards.empty()) {
        for (const Ref<Bud_Window>& card : cards) card->Unlock();   // it can be built from the moment it is seen
        carousel->scrollView->Select(static_cast<int>(std::ranges::find(Zespamowane, cards.front()) - Zespamowane.begin()));
        carousel->ShowUnlocked();
        unlocked->Play();
        co_await Look(Glance);
    } else {
        for (const Ref<Bud_Window>& card : cards) card->Announce();
        co_await RealSeconds(CardsCome);
        for (const Ref<Bud_Window>& card : cards) card->EfektOdblokowania();
        co_await Look(Bud_Window::UnlockSeconds);
        for (const Ref<Bud_Window>& card : cards) card->Unlock();
    }
    presenting = false;
    if (myEvent == shown) myEvent = nullptr;
    if (shown && MyEventManager::instance) MyEventManager::instance->EventCompleted(shown.get());
    ShowForScreen();
}
