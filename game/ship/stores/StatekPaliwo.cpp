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
#include "game/hud/PointerManager.h"
#include "game/interface/ShortTexts.h"
#include "game/interface/PreloaderFromSpriteRender.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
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

// An arrow leads newcomers to it.
static bool ArrowAllowed() { return PointerManager::instance && FuelGuide::IsTaught() && ShipState() != MyShip_Manager::StanStatku::TutorialWylaczonyInterface; }

void StatekCzyMaPaliwo::ShowWay(bool on) {
    if (!ArrowAllowed()) return;
    PointerManager& pointers = *PointerManager::instance;
    if (!on) pointers.RemovePointer(object);
    else if (!pointers.IsThisTargetOnTheList(object)) pointers.AddPointer(object, pointers.RegularArrow, true, true, true, 0.04f, false, true);
}

// An arrow that leads him here, and in a moment to a board, would mislead him.
bool StatekCzyMaPaliwo::IsNext() {
    constexpr float Settles = 1;   // s
    const Ref<PointerManager>& pointers = PointerManager::instance;
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    const bool elsewhere = pointers && pointers->LeadsElsewhere(object);
    wasElsewhere |= elsewhere;
    if (!wasElsewhere) return true;
    const bool more = elsewhere || ShipTutorial::IsNext() || (banner && banner->IsBeingRead()) || KomoraHibernacyjna::SomebodyWakes();
    if (more) elsewhereUntil = Time::Now();
    if (Time::Now() - elsewhereUntil < Settles) return false;
    wasElsewhere = false;
    return true;
}

void StatekCzyMaPaliwo::Update() {
    using enum MyShip_Manager::StanStatku;
    if (Gotowy) ShowWay(ShipState() != AtakNaStatek && ShipState() != WLocieDoNastepnejGalaktyki && IsNext());   // the map takes every arrow away
    guide.Update(object, Gotowy);
}

bool StatekCzyMaPaliwo::HeCanLeave() {
    const Ref<StatekCzyMaPaliwo> lander = StatekPaliwo::instance ? StatekPaliwo::instance->StatekCzyMaPaliwoSkr : nullptr;
    return !ToCoNiose::CaptainCarries() && !PointerManager::HasErrand(lander ? lander->guide.Goal() : nullptr);
}

// Somebody else may have filled it while he was on his way: his cans go back to the stores.
Routine StatekCzyMaPaliwo::StoreSpareFuel() {
    constexpr float Lands = 0.8f, Each = 0.25f;   // s; his last one may still be on its way into the tank
    co_await Seconds(Lands);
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
    bool attack = ShipState() == MyShip_Manager::StanStatku::AtakNaStatek;
    ShowWay(!attack);
    if (attack && ArrowAllowed()) return;   // newcomers stay and fight
    Save(SavedReady, true);
    KomoraHibernacyjna::CallHim();
    Show(true);
    storesFuel.Stop();
    storesFuel = StartRoutine(StoreSpareFuel());
    Play(FedbackGotowyDolatania, FedbackBrakPaliwa);
    Actions::CzyGotowyDoLatania.Raise(true);
}

void StatekCzyMaPaliwo::BrakPaliwa() {
    Save(SavedReady, false);
    if (PointerManager::instance) PointerManager::instance->RemovePointer(object);
    Show(false);
    Play(FedbackBrakPaliwa, FedbackGotowyDolatania);
}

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
    // A new game begins with a full one; a trip took it all.
    bool newGame = !DataCr::instance || !DataCr::instance->InstDataKlas->IntDict->Contains(SavedLevel);
    bool cameHome = Assets::Find<ShipRooms>("Ship/Rooms")->BylNaMisji();
    ObecnyStanPaliwa = newGame ? PojemnoscBaku : cameHome ? 0 : std::max(0, DataCr::instance->LoadInt(SavedLevel));
    Save(SavedLevel, ObecnyStanPaliwa);
    InputPulki->Zablokowany = CzyZatankowany();
}

void StatekPaliwo::Start() {
    if (CzyZatankowany()) StatekCzyMaPaliwoSkr->GotowyDoLatania();
    else if (!Assets::Find<ShipRooms>("Ship/Rooms")->BylNaMisji()) StatekCzyMaPaliwoSkr->BrakPaliwa();   // else it still flies
    UpdatePreloader();
    UpdateIleCzegoPotrzbujeEvent();
    CallLater("SprawdzGotowosc", 1, 1);
}

void StatekPaliwo::OnDestroy() {
    if (PointerManager::instance && StatekCzyMaPaliwoSkr) PointerManager::instance->RemovePointer(StatekCzyMaPaliwoSkr->object);
}

std::vector<Ref<IMaszyna>> StatekPaliwo::Boilers() {
    std::vector<Ref<IMaszyna>> boilers = Assets::Find<AsortymentStatkuSO>("Ship/Assortment")->BoilRoomListPolki;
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
        const std::pair merits(shelf->PulkaSkrypt->IleMamTowaru() < wanted, captain ? Distance(captain->Position().XY(), shelf->object->Position().XY()) : 0);
        if (!best || merits < least) best = shelf->object, least = merits;
    }
    return best;
}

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
    if (CzyZatankowany() && !StatekCzyMaPaliwoSkr->Gotowy) StatekCzyMaPaliwoSkr->GotowyDoLatania();
}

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

bool StatekPaliwo::TryConsumeFuelForExplosion() { return ObecnyStanPaliwa > 0 && PobierzCalePaliwo(); }

void StatekPaliwo::DodajEnergie(int Ile) {
    ObecnyStanPaliwa += Ile;
    UpdatePreloader();
}

void StatekPaliwo::UpdatePreloader() {
    InputPulki->maxPrzedmiotowWRzedzie = std::max(IlePotrzebujeT(), 1);   // what flies there counts, too: nothing is brought in vain
    if (MyPrel) MyPrel->Set(Clamp(static_cast<float>(ObecnyStanPaliwa) / static_cast<float>(std::max(1, PojemnoscBaku)), 0, 1));
}

void StatekPaliwo::UpdateIleCzegoPotrzbujeEvent() { IleCzegoPotrzbujeEvent.Raise(IlePotrzebujeT(), Zasoby::Fuel); }

// --- The interface

void JesliJestPaliwoWStatku::OnEnable() {
    CzyJestPalio(DataCr::instance && DataCr::instance->LoadBool(SavedReady));
    Actions::CzyGotowyDoLatania.Add(this, &JesliJestPaliwoWStatku::CzyJestPalio);
}

void JesliJestPaliwoWStatku::OnDisable() { Actions::CzyGotowyDoLatania.Remove(this, &JesliJestPaliwoWStatku::CzyJestPalio); }

void JesliJestPaliwoWStatku::CzyJestPalio(bool czyJest) {
    if (WlaczGdyJestPaliwo) WlaczGdyJestPaliwo->SetActive(czyJest);
    if (WylaczGdyJestPaliwo) WylaczGdyJestPaliwo->SetActive(!czyJest);
}
