#include "game/ship/stores/StatekPaliwo.h"

#include <algorithm>
#include <type_traits>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/carrying/ZbieraZMagazynu.h"
#include "game/captain/lander/Statek.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/tasks/Uzupelniaj.h"
#include "game/hud/PointerManager.h"
#include "game/interface/BeginnersHint.h"
#include "game/interface/PreloaderFromSpriteRender.h"
#include "game/interface/ShortTexts.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/save/SavedKeys.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ui/pieces/TextSize.h"

DESCRIBE(StatekCzyMaPaliwo, statek, FedbackGotowyDolatania, FedbackBrakPaliwa, WlaczyGdyGotowyDoLatania, Czesci, KolorBezPaliwa)
DESCRIBE(StatekPaliwo, MyPrel, PojemnoscBaku, InputPulki, StatekCzyMaPaliwoSkr, FedbackNaDodawanie, IleCzegoPotrzbujeEvent, SprawdzGotowosc, FeedBoilers)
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
bool StatekCzyMaPaliwo::ArrowAllowed() const {
    return PointerManager::instance && DataCr::instance && StatekPaliwo::IsTaught() && ShipState() != MyShip_Manager::StanStatku::TutorialWylaczonyInterface;
}

void StatekCzyMaPaliwo::ShowWay(bool on) {
    if (!ArrowAllowed()) return;
    PointerManager& pointers = *PointerManager::instance;
    if (!on) pointers.RemovePointer(object);
    else if (!pointers.IsThisTargetOnTheList(object)) pointers.AddPointer(object, pointers.RegularArrow, true, true, true, 0.04f, false, true);
}

void StatekCzyMaPaliwo::Update() {
    using enum MyShip_Manager::StanStatku;
    attacked = ShipState() == AtakNaStatek;
    const bool elsewhere = PointerManager::instance && PointerManager::instance->LeadsElsewhere(object);
    if (Gotowy) ShowWay(!attacked && !elsewhere && ShipState() != WLocieDoNastepnejGalaktyki);   // the map takes every arrow away
    LeadToFuel();
}

bool StatekCzyMaPaliwo::HeCanLeave() {
    const Ref<StatekCzyMaPaliwo> tank = StatekPaliwo::instance ? StatekPaliwo::instance->StatekCzyMaPaliwoSkr : nullptr;
    return !ToCoNiose::CaptainCarries() && !PointerManager::HasErrand(tank ? tank->fuelWaits : nullptr);
}

// Where a boiler takes potatoes; none while they all have enough.
static Ref<Object> HungryBoiler() {
    for (const Ref<Pulki>& tray : StatekPaliwo::TraysOfBoilers()) {
        if (tray->CzyMogePrzyjacZasob(Zasoby::Potato)) return tray->object;
    }
    return nullptr;
}

// Where a boiler at work will lay its fuel.
static Ref<Object> WorkingBoiler() {
    for (const Ref<IMaszyna>& boiler : StatekPaliwo::Boilers()) {
        if (boiler->InpuShelf()->Zablokowany) return boiler->OutputShel()->object;
    }
    return nullptr;
}

static Ref<OnEnablAddMagazineShelf> StorageAt(const Ref<Object>& place) {
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (shelf && shelf->object == place) return shelf;
    }
    return nullptr;
}

static float FromCaptain(const Ref<Object>& place) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return captain ? Distance(captain->Position().XY(), place->Position().XY()) : 0;
}

static int FuelAt(const Ref<Object>& place) {
    const Ref<Pulki> shelf = place->Get<Pulki>();
    return shelf && shelf->CoPrzyjmujeNaPulke == Zasoby::Fuel ? shelf->IleMamTowaru() : 0;
}

// Nothing that the crew does meanwhile turns him round while there is still something to fetch at that place, unless all that he
// needs lies ready elsewhere, and nearer.
static bool IsWorthTheWay(const Ref<Object>& place) {
    const Ref<OnEnablAddMagazineShelf> shelf = StorageAt(place);
    return shelf && shelf->PulkaSkrypt->CzyMamTowar() && (shelf->PulkaSkrypt->CoPrzyjmujeNaPulke == Zasoby::Fuel || HungryBoiler());
}

// What the tank lacks, but for what flies there and what the crew brings.
static int NobodyBrings() {
    int lacks = StatekPaliwo::instance->IlePotrzebujeT() - StatekPaliwo::instance->InputPulki->PrzedmiotyKtoreDoMnieLeca;
    if (!ZalogaManager::instance) return lacks;
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) {
        const Ref<ToCoNiose> hands = one ? one->object->Get<ToCoNiose>() : nullptr;
        if (hands) lacks -= hands->IleMamZasobu(Zasoby::Fuel);
    }
    return lacks;
}

// Or is about to fetch.
static bool CrewBringsAll() { return NobodyBrings() <= Uzupelniaj_PolkinaStatku::Fetched(StatekPaliwo::instance->InputPulki); }

// Fuel flies into his hands one by one: nobody is sent off with the first of three.
static bool TakesMore(const ToCoNiose& hands, const Ref<Object>& place) {
    constexpr float Beside = 3;   // world units
    const int has = hands.IleMamZasobu(Zasoby::Fuel);
    return has > 0 && has < StatekPaliwo::instance->IlePotrzebujeT() && place && FuelAt(place) > 0 && FromCaptain(place) < Beside && hands.CzyMogePrzyjacObiekt(Zasoby::Fuel);
}

// The next step towards a full tank, after the one to `last`, to which he may be on his way. From the second zone on other
// arrows tell where that belongs which he carries.
static Ref<Object> NextForFuel(const ToCoNiose& hands, const Ref<Object>& last, bool onHisWay) {
    const bool firstZone = DataCr::instance->InstDataKlas->Level < 2;
    if (TakesMore(hands, last)) return last;
    if (hands.CzyMamZasob(Zasoby::Fuel)) return firstZone ? StatekPaliwo::instance->InputPulki->object : nullptr;
    if (hands.CzyMamZasob(Zasoby::Potato)) return firstZone ? HungryBoiler() : nullptr;
    const int lacks = NobodyBrings();
    if (lacks <= 0 || (!onHisWay && CrewBringsAll())) return nullptr;
    const Ref<Object> fuel = StatekPaliwo::WhereItWaits(Zasoby::Fuel, lacks);
    constexpr float MuchNearer = 4;   // world units
    const bool better = last && fuel && FuelAt(fuel) >= lacks && (FuelAt(last) < lacks || FromCaptain(fuel) + MuchNearer < FromCaptain(last));
    if (last && IsWorthTheWay(last) && !better) return last;
    if (fuel) return fuel;
    if (const Ref<Object> boiler = WorkingBoiler()) return boiler;
    return HungryBoiler() ? StatekPaliwo::WhereItWaits(Zasoby::Potato) : nullptr;
}

// He has just been sent there, or walks: then nobody is faster than he.
bool StatekCzyMaPaliwo::FetchesFuel(const ToCoNiose& hands) {
    constexpr float Reads = 3, Longest = 12;   // s
    if (!hands.object->Get<ZbieraZMagazynu>()->StandsStill()) walkedAt = Time::Now();
    return fuelWaits && FuelAt(fuelWaits) > 0 && Time::Now() - std::max(walkedAt, sentAt) < Reads && Time::Now() - sentAt < Longest;
}

// He may only look on, though: then they carry it after a while.
void StatekCzyMaPaliwo::LeaveToTheCaptain(const Ref<Object>& place) {
    constexpr float Beside = 6, Patience = 4;   // world units, s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const bool beside = place && captain && FuelAt(place) > 0 && Distance(captain->Position().XY(), place->Position().XY()) < Beside;
    if (!beside) besideSince = Time::Now();
    const Ref<OnEnablAddMagazineShelf> his = beside && Time::Now() - besideSince < Patience ? StorageAt(place) : nullptr;
    if (his == left) return;
    if (left) left->OnlyForTheCaptain = false;
    if (his && his->OnlyForTheCaptain) return void(left = nullptr);   // a lesson sees to it
    left = his;
    if (left) left->OnlyForTheCaptain = true;
}

// Whatever he was sent to and read before: who stands empty-handed at the tank or the lander wonders what it lacks.
void StatekCzyMaPaliwo::TellAtTheTank(const Ref<ToCoNiose>& hands) {
    constexpr float AtLander = 3, AtTank = 2, Wonders = 0.8f, Shown = 5;   // world units, s
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    const Ref<StatekPaliwo>& tank = StatekPaliwo::instance;
    const bool beside = hands && tank && (FromCaptain(object) < AtLander || FromCaptain(tank->object) < AtTank);
    if (!beside) toldAtTank = false;
    const auto wonders = [hands] { return hands && hands->items.empty() && StatekPaliwo::instance && !StatekPaliwo::instance->CzyZatankowany(); };
    const bool stands = beside && wonders() && hands->object->Get<ZbieraZMagazynu>()->StandsStill();
    if (stands) wonderedAt = Time::Now();
    if (!stands || toldAtTank || !banner || (banner->IsBeingRead() && !banner->IsRemark())) atTankSince = Time::Now();
    if (Time::Now() - atTankSince < Wonders) return;
    told = toldAtTank = true;
    sentAt = Time::Now();
    banner->Answer(StatekPaliwo::TellsWhatToDo(), Shown, wonders);
}

void StatekCzyMaPaliwo::LeadToFuel() {
    using enum MyShip_Manager::StanStatku;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (attacked) told = toldToFill = false;   // what he read before it is forgotten
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<ToCoNiose> hands = captain && captain->Active() ? captain->Get<ToCoNiose>() : nullptr;
    if (hands && hands->CzyMamZasob(Zasoby::Fuel)) carriedAt = Time::Now();
    const bool free = ship && ship->StanStatkuT() == None && !StoreManager::ShouldDeferNewRoomUnlocks() && ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem;
    const Ref<ManagerEventowyNaStatku>& attacks = ManagerEventowyNaStatku::instance;
    const Ref<PointerManager>& pointers = PointerManager::instance;
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    constexpr float OthersCome = 0.6f;   // s: what an attack or a trip has left behind speaks first
    if (!free) freeSince = Time::Now();
    constexpr float OnHisWay = 8;        // s
    const bool hasTime = !Gotowy && free && hands && ArrowAllowed();
    TellAtTheTank(hasTime ? hands : nullptr);
    const bool asks = Time::Now() - wonderedAt < OnHisWay;   // then the arrow waits for nothing else that he is told
    const bool othersFirst = !told && ((attacks && attacks->IsNext()) || Time::Now() - freeSince < OthersCome || ShipTutorial::IsNext() || (!asks && banner && banner->HasNews()));
    const bool otherErrand = (pointers && pointers->LeadsElsewhere(fuelWaits)) || (!told && banner && banner->IsBeingRead());   // the arrow comes with its words
    const bool lacks = hasTime && !othersFirst && (asks || !otherErrand);
    const bool fetches = lacks && FetchesFuel(*hands);
    Uzupelniaj_PolkinaStatku::LeaveToTheCaptain(fetches ? StatekPaliwo::instance->InputPulki : nullptr);
    const Ref<Object> place = lacks ? NextForFuel(*hands, fuelWaits, fetches) : nullptr;
    if (fuelWaits && fuelWaits != place && pointers) pointers->RemovePointer(fuelWaits);
    if (std::exchange(fuelWaits, place) != place) fuelWaitsSince = sentAt = Time::Now();
    constexpr float HandToHand = 0.5f;   // s: what flies from a shelf into somebody's hands is missing for a moment
    if (place && Time::Now() - fuelWaitsSince > HandToHand && pointers && !pointers->IsThisTargetOnTheList(place)) pointers->AddPointer(place, pointers->RegularArrow, true, true, true, 0.06f, false, true);
    LeaveToTheCaptain(place);
    if (place && place == WorkingBoiler() && FuelAt(place) == 0) TellABeginner("FuelCooksTold", "Remarks/FuelCooks", 3, 5, [this, place] { return fuelWaits == place; });
    if (lacks && !toldToFill && banner && hands->CzyMamZasob(Zasoby::Fuel) && !TakesMore(*hands, place) && NobodyBrings() > 0) {
        toldToFill = true;
        banner->WyswietlKomunikat(StatekPaliwo::AsksToFill(), 8, [hands, missing = StatekPaliwo::instance->IlePotrzebujeT()] {
            return hands && hands->CzyMamZasob(Zasoby::Fuel) && StatekPaliwo::instance && StatekPaliwo::instance->IlePotrzebujeT() == missing && NobodyBrings() > 0;
        });
    }
    if (!lacks || otherErrand || told || hands->CzyMamZasob(Zasoby::Fuel) || !banner || (place && !pointers->IsSeen(place))) return;   // the words come with the arrow
    const bool fuel = StatekPaliwo::WhereItWaits(Zasoby::Fuel).Alive();
    if (!place && (fuel || NobodyBrings() <= 0)) return;   // the crew has it
    told = toldAtTank = true;
    banner->WyswietlKomunikat(Language::Text(fuel ? "Remarks/FuelWaits" : "Remarks/Fuel"), 8, [this, fuel, hands] {   // the crew may fetch it meanwhile
        return (fuel ? fuelWaits.Alive() : HungryBoiler().Alive()) && StatekPaliwo::instance && !StatekPaliwo::instance->CzyZatankowany() && hands && !hands->CzyMamZasob(Zasoby::Fuel) && fuel == StatekPaliwo::WhereItWaits(Zasoby::Fuel).Alive();
    });
}

// Whoever has just filled the tank, or stands there for something else while the crew does, has a moment to walk on to what else
// is new aboard.
void StatekCzyMaPaliwo::LetHimWalkOn() const {
    constexpr float JustNow = 1.5f, Beside = 4;   // s, world units
    const bool isThere = Time::Now() - carriedAt < JustNow || FromCaptain(object) < Beside;
    const bool more = StoreManager::instance && StoreManager::instance->NewToHim() > 0;
    if (isThere && more && Hangar::instance) Hangar::instance->HasNews();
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
    LetHimWalkOn();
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
    if (Assets::Find<ShipRooms>("Ship/Rooms")->BylNaMisji()) CallLater("FeedBoilers", 0.6f);   // what lay there is loaded by then
}

void StatekPaliwo::FeedBoilers() {
    const bool hasPotatoes = !Assets::Find<AsortymentStatkuSO>("Ship/Assortment")->GreenHousePotetoList.empty();
    if (!hasPotatoes || !DataCr::instance || DataCr::instance->InstDataKlas->DictMyZaloganci->Empty()) return;
    for (const Ref<Pulki>& tray : TraysOfBoilers()) {
        if (tray->CzyMogePrzyjacZasob(Zasoby::Potato)) tray->AddPrzedmiotOdrazu(tray->MaxLiczbaPrzedmiotowKtoreMogePrzyjac() - tray->IleMamTowaru());
    }
}

void StatekPaliwo::OnDestroy() {
    if (PointerManager::instance && StatekCzyMaPaliwoSkr) PointerManager::instance->RemovePointer(StatekCzyMaPaliwoSkr->object);
}

std::string StatekPaliwo::AsksToFill() { return Format(Language::Text("Tut10/Missing"), {instance->IlePotrzebujeT()}); }

std::string StatekPaliwo::TellsWhatToDo() {
    if (ToCoNiose::CaptainCarries() && MyFunction::Shared()->Player->Get<ToCoNiose>()->CzyMamZasob(Zasoby::Fuel)) return AsksToFill();
    if (CrewBringsAll()) return Language::Text("Remarks/FuelComes");
    if (WhereItWaits(Zasoby::Fuel)) return Format(Language::Text("Remarks/FuelOnShelves"), {instance->IlePotrzebujeT()});
    return Language::Text(WorkingBoiler() ? "Remarks/FuelCooks" : "Remarks/Fuel");
}

bool StatekPaliwo::IsTaught() {
    constexpr int LastLevel = 4;
    return DataCr::instance->InstDataKlas->Level <= LastLevel;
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
    Ref<Object> best;
    std::pair<bool, float> least;   // lacks some, how far
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (!shelf || shelf->PulkaSkrypt->CoPrzyjmujeNaPulke != type || !shelf->PulkaSkrypt->CzyMamTowar()) continue;
        const std::pair merits(shelf->PulkaSkrypt->IleMamTowaru() < wanted, FromCaptain(shelf->object));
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
