/*
 * Keeps count of the lander's fuel and shows whether it can fly. Units arrive through the shelf's
 * event, StatekPaliwo counts and saves them, and a full tank asks StatekCzyMaPaliwo to switch to
 * ready. That switch can be refused during an attack, so a timed check asks again. The ready state
 * also goes out through Actions::CzyGotowyDoLatania, which the interface part listens to after it
 * has read the saved flag.
 */
#include "game/ship/stores/StatekPaliwo.h"

#include <algorithm>
#include <type_traits>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/hints/Hints.h"
#include "game/interface/PreloaderFromSpriteRender.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/ShelfHooks.h"

DESCRIBE(StatekCzyMaPaliwo, statek, FedbackGotowyDolatania, FedbackBrakPaliwa, WlaczyGdyGotowyDoLatania, Czesci, KolorBezPaliwa)
DESCRIBE(StatekPaliwo, MyPrel, PojemnoscBaku, InputPulki, StatekCzyMaPaliwoSkr, FedbackNaDodawanie, IleCzegoPotrzbujeEvent, SprawdzGotowosc)
DESCRIBE(JesliJestPaliwoWStatku, WlaczGdyJestPaliwo, WylaczGdyJestPaliwo)

static constexpr const char *SavedLevel = SavedKeys::FuelAboard, *SavedReady = "GotowyDoLatania";

template <class T>
static void Save(const char* key, T value) {
    if (!DataCr::instance) return;   // a scene on its own
    if constexpr (std::is_same_v<T, bool>) DataCr::instance->SaveBool(key, value);
    else DataCr::instance->SaveInt(key, value);
}

static void Play(const Ref<FeedbackPlayer>& starts, const Ref<FeedbackPlayer>& ends) {
    if (starts) starts->Play();
    if (ends) ends->Stop();
}

static MyShip_Manager::StanStatku ShipState() { return MyShip_Manager::instance ? MyShip_Manager::instance->StanStatkuT() : MyShip_Manager::StanStatku::None; }

// --- What is seen

void StatekCzyMaPaliwo::Update() { guide.Update(Gotowy); }

// Somebody else may have filled it while he was on his way: his cans go back to the stores.
Routine StatekCzyMaPaliwo::StoreSpareFuel() {
    constexpr float Lands = 0.8f, Each = 0.25f;   // s; his last one may still be on its way into the tank
    co_await Seconds(Lands);
    // Captain, hands and bins are looked up anew in each round, as any of them may change while
    // the routine waits. It ends as soon as the lander is no longer ready, or the last thing in
    // his hands isn't fuel; fuel beneath other goods stays with him.
    while (Gotowy) {
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        const Ref<ToCoNiose> hands = captain && captain->Active() ? captain->Get<ToCoNiose>() : nullptr;
        const auto& bins = MyFunction::Shared()->ObiektyKosz;
        if (!hands || bins.empty() || hands->items.empty() || hands->items.back().typ != Zasoby::Fuel) co_return;
        hands->WyslijDoKosza(bins.front());
        co_await Seconds(Each);
    }
}

void StatekCzyMaPaliwo::GotowyDoLatania() {
    const bool attack = ShipState() == MyShip_Manager::StanStatku::AtakNaStatek;
    // Leaves before anything is saved or shown, so Gotowy stays false and SprawdzGotowosc can try
    // again later.
    if (attack && FuelGuide::IsTaught()) return;   // newcomers stay and fight
    Save(SavedReady, true);
    if (FuelGuide::IsTaught()) Hints::Lead(Hints::ShuttleReady, {object}, [this] { return Gotowy; });
    Show(true);
    // A routine from an earlier call is stopped, so that two never empty his hands at once.
    storesFuel.Stop();
    storesFuel = StartRoutine(StoreSpareFuel());
    Play(FedbackGotowyDolatania, FedbackBrakPaliwa);
    Actions::CzyGotowyDoLatania.Raise(true);
}

// Doesn't raise CzyGotowyDoLatania; PobierzCalePaliwo does that itself when fuel is taken.
void StatekCzyMaPaliwo::BrakPaliwa() {
    Save(SavedReady, false);
    Show(false);
    Play(FedbackBrakPaliwa, FedbackGotowyDolatania);
}

// Changes the flag, the door, the objects and the colours together, so that they agree.
void StatekCzyMaPaliwo::Show(bool ready) {
    Gotowy = ready;
    if (statek) ready ? statek->WlaczBtnEnter() : statek->WylaczBtnEnter();
    for (const Ref<Object>& one : WlaczyGdyGotowyDoLatania) one->SetActive(ready);
    for (const Ref<SpriteRenderer>& part : Czesci) part->color = ready ? Color::White : KolorBezPaliwa;
}

// --- The tank

void StatekPaliwo::OnCreate() {
    instance = this;
    InputPulki->NaPrzyjecieEvent.Add(this, &StatekPaliwo::NaPobranie);
    const bool cameHome = Assets::Find<ShipRooms>("Ship/Rooms")->BylNaMisji();   // the trip took it all
    // Without saved data the tank starts empty, and a negative saved level counts as 0.
    ObecnyStanPaliwa = cameHome || !DataCr::instance ? 0 : std::max(0, DataCr::instance->LoadInt(SavedLevel));
    // Writes the level back at once, so the fuel spent on a trip doesn't return with the next
    // load.
    Save(SavedLevel, ObecnyStanPaliwa);
    // A full tank closes its shelf; NaPobranie and PobierzCalePaliwo keep this in step later.
    InputPulki->Zablokowany = CzyZatankowany();
}

void StatekPaliwo::Start() {
    if (CzyZatankowany()) StatekCzyMaPaliwoSkr->GotowyDoLatania();
    else if (!Assets::Find<ShipRooms>("Ship/Rooms")->BylNaMisji()) StatekCzyMaPaliwoSkr->BrakPaliwa();   // else it still flies
    UpdatePreloader();
    UpdateIleCzegoPotrzbujeEvent();
    // Catches a tank that was filled while GotowyDoLatania refused; once Gotowy is set the check
    // does nothing.
    CallLater("SprawdzGotowosc", 1, 1);
}

std::vector<Ref<IMaszyna>> StatekPaliwo::Boilers() {
    std::vector<Ref<IMaszyna>> boilers = Assets::Find<AsortymentStatkuSO>("Ship/Assortment")->BoilRoomListPolki;
    // Drops boilers that lack a shelf on either side, so callers can use both without asking.
    std::erase_if(boilers, [](const Ref<IMaszyna>& boiler) { return !boiler || !boiler->InpuShelf() || !boiler->OutputShel(); });
    return boilers;
}

std::vector<Ref<Pulki>> StatekPaliwo::TraysOfBoilers() {
    std::vector<Ref<Pulki>> trays;
    for (const Ref<IMaszyna>& boiler : Boilers()) trays.push_back(boiler->InpuShelf());
    return trays;
}

Ref<Object> StatekPaliwo::WhereItWaits(Zasoby::ItemType type, int wanted) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    Ref<Object> best;
    std::pair<bool, float> least;   // lacks some, how far
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (!shelf || shelf->PulkaSkrypt->CoPrzyjmujeNaPulke != type || !shelf->PulkaSkrypt->CzyMamTowar()) continue;
        // Pairs compare their first part first, and false comes before true: a shelf with enough
        // beats a nearer one with too little. With 3 wanted, 3 units at distance 10 win over 1
        // unit at distance 2. Without a captain the distances are all 0, and the first of equals
        // stays.
        const std::pair merits(shelf->PulkaSkrypt->IleMamTowaru() < wanted, captain ? Distance(captain->Position().XY(), shelf->object->Position().XY()) : 0);
        if (!best || merits < least) best = shelf->object, least = merits;
    }
    return best;
}

// Turns one delivered object into one unit. With room for 6 and 5 aboard, the next makes 6, locks
// the shelf and asks for readiness; before that, each delivery tells listeners the new shortage.
void StatekPaliwo::NaPobranie(Ref<Pulki>) {
    InputPulki->UsunPierwszyObiekt();
    if (FedbackNaDodawanie) FedbackNaDodawanie->Play();
    ObecnyStanPaliwa = std::min(ObecnyStanPaliwa + 1, PojemnoscBaku);
    UpdatePreloader();
    InputPulki->Zablokowany = CzyZatankowany();
    Save(SavedLevel, ObecnyStanPaliwa);
    if (CzyZatankowany()) SprawdzGotowosc();
    else UpdateIleCzegoPotrzbujeEvent();
}

void StatekPaliwo::SprawdzGotowosc() {
    // The test of Gotowy keeps the effects and the hint from starting again on a lander that is
    // ready.
    if (CzyZatankowany() && !StatekCzyMaPaliwoSkr->Gotowy) StatekCzyMaPaliwoSkr->GotowyDoLatania();
}

// The level drops before the display and the shortage are worked out from it. BrakPaliwa clears
// Gotowy, which also ends the return of spare fuel, and the shelf opens again.
bool StatekPaliwo::PobierzCalePaliwo() {
    ObecnyStanPaliwa = 0;
    StatekCzyMaPaliwoSkr->BrakPaliwa();
    Save(SavedLevel, 0);
    Actions::CzyGotowyDoLatania.Raise(false);
    UpdatePreloader();
    InputPulki->Zablokowany = false;
    UpdateIleCzegoPotrzbujeEvent();
    return true;
}

// An empty tank stops at the first test, so nothing is reset or announced.
bool StatekPaliwo::TryConsumeFuelForExplosion() { return ObecnyStanPaliwa > 0 && PobierzCalePaliwo(); }

void StatekPaliwo::DodajEnergie(int Ile) {
    ObecnyStanPaliwa += Ile;
    UpdatePreloader();
}

void StatekPaliwo::UpdatePreloader() {
    InputPulki->maxPrzedmiotowWRzedzie = std::max(IlePotrzebujeT(), 1);   // what flies there counts, too: nothing is brought in vain
    // The casts keep the fraction: 2 of 6 gives about 0.33, where whole numbers would give 0. The
    // lower limit of 1 prevents a division by zero.
    if (MyPrel) MyPrel->Set(Clamp(static_cast<float>(ObecnyStanPaliwa) / static_cast<float>(std::max(1, PojemnoscBaku)), 0, 1));
}

void StatekPaliwo::UpdateIleCzegoPotrzbujeEvent() { IleCzegoPotrzbujeEvent.Raise(IlePotrzebujeT(), Zasoby::Fuel); }

// --- The interface

void JesliJestPaliwoWStatku::OnEnable() {
    // The event tells only of changes, so the state at the moment of switching on comes from the
    // saved flag.
    CzyJestPalio(DataCr::instance && DataCr::instance->LoadBool(SavedReady));
    Actions::CzyGotowyDoLatania.Add(this, &JesliJestPaliwoWStatku::CzyJestPalio);
}

void JesliJestPaliwoWStatku::OnDisable() { Actions::CzyGotowyDoLatania.Remove(this, &JesliJestPaliwoWStatku::CzyJestPalio); }

void JesliJestPaliwoWStatku::CzyJestPalio(bool czyJest) {
    if (WlaczGdyJestPaliwo) WlaczGdyJestPaliwo->SetActive(czyJest);
    if (WylaczGdyJestPaliwo) WylaczGdyJestPaliwo->SetActive(!czyJest);
}
