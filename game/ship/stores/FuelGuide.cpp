#include "game/ship/stores/FuelGuide.h"

#include <algorithm>
#include <utility>

#include "engine/language/Language.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/carrying/ZbieraZMagazynu.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/tasks/Uzupelniaj.h"
#include "game/hud/PointerManager.h"
#include "game/interface/BeginnersHint.h"
#include "game/interface/ShortTexts.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/StoreManager.h"

using Hub = MyShip_Manager;

static StatekPaliwo& Tank() { return *StatekPaliwo::instance; }

static float FromCaptain(const Ref<Object>& place) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return captain ? Distance(captain->Position().XY(), place->Position().XY()) : 0;
}

bool FuelGuide::IsTaught() {
    constexpr int LastLevel = 4;
    return DataCr::instance && DataCr::instance->InstDataKlas->Level <= LastLevel;
}

void FuelGuide::Update(const Ref<Object>& lander, bool ready) {
    const Ref<Hub>& ship = Hub::instance;
    if (ship && ship->StanStatkuT() == Hub::StanStatku::AtakNaStatek) toldWhere = toldToFill = false;   // what he read before it is forgotten
    const bool free = ship && ship->StanStatkuT() == Hub::StanStatku::None && !StoreManager::ShouldDeferNewRoomUnlocks() && ship->ObecnyStanInterfacu() == Hub::StanInterfacu::SterujLudkiem;
    if (!free) freeSince = Time::Now();
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<ToCoNiose> hands = captain && captain->Active() ? captain->Get<ToCoNiose>() : nullptr;

    const bool hasTime = !ready && free && hands && PointerManager::instance && IsTaught();
    AnswerAtTheTank(lander, hasTime ? hands : nullptr);
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    const bool busy = hasTime && (PointerManager::instance->LeadsElsewhere(goal) || (!toldWhere && banner && banner->IsBeingRead()));   // the arrow comes with its words
    const bool leads = hasTime && !OthersComeFirst() && (Wonders() || !busy);

    const bool fetches = leads && Fetches(*hands);
    Uzupelniaj_PolkinaStatku::LeaveToTheCaptain(fetches ? Tank().InputPulki : nullptr);
    Send(leads ? NextGoal(*hands, fetches) : nullptr);
    if (!leads) return;
    TellThatItCooks();
    if (!banner) return;
    if (hands->CzyMamZasob(Zasoby::Fuel)) TellToFill(hands);
    else if (!busy) TellWhereItIs(hands);
}

// What an attack or a trip has left behind speaks before he is told where fuel is.
bool FuelGuide::OthersComeFirst() const {
    constexpr float TheyCome = 0.6f;   // s
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    if (toldWhere) return false;
    return ManagerEventowyNaStatku::IsNext() || Time::Now() - freeSince < TheyCome || ShipTutorial::IsNext() || (!Wonders() && banner && banner->HasNews());
}

bool FuelGuide::Wonders() const {
    constexpr float OnHisWay = 8;   // s
    return Time::Now() - wonderedAt < OnHisWay;
}

// --- What the tank lacks

// But for what flies there and what the crew brings.
static int NobodyBrings() {
    int lacks = Tank().IlePotrzebujeT() - Tank().InputPulki->PrzedmiotyKtoreDoMnieLeca;
    if (!ZalogaManager::instance) return lacks;
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) {
        const Ref<ToCoNiose> hands = one ? one->object->Get<ToCoNiose>() : nullptr;
        if (hands) lacks -= hands->IleMamZasobu(Zasoby::Fuel);
    }
    return lacks;
}

// Or is about to fetch.
static bool CrewBringsAll() { return NobodyBrings() <= Uzupelniaj_PolkinaStatku::Fetched(Tank().InputPulki); }

// --- Where he is sent

static int FuelAt(const Ref<Object>& place) {
    const Ref<Pulki> shelf = place->Get<Pulki>();
    return shelf && shelf->CoPrzyjmujeNaPulke == Zasoby::Fuel ? shelf->IleMamTowaru() : 0;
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

// There is still something to fetch.
static bool IsWorthTheWay(const Ref<Object>& place) {
    const Ref<OnEnablAddMagazineShelf> shelf = StorageAt(place);
    return shelf && shelf->PulkaSkrypt->CzyMamTowar() && (shelf->PulkaSkrypt->CoPrzyjmujeNaPulke == Zasoby::Fuel || HungryBoiler());
}

// Cans and potatoes fly into his hands one by one: nobody is sent off with the first of three.
static bool TakesMore(const ToCoNiose& hands, const Ref<Object>& place) {
    constexpr float Beside = 3;   // world units
    const Ref<Pulki> shelf = place && FromCaptain(place) < Beside ? place->Get<Pulki>() : nullptr;
    if (!shelf || !shelf->CzyMamTowar()) return false;
    const Zasoby::ItemType type = shelf->CoPrzyjmujeNaPulke;
    const bool wantsAll = type != Zasoby::Fuel || hands.IleMamZasobu(type) < Tank().IlePotrzebujeT();
    return hands.CzyMamZasob(type) && wantsAll && hands.CzyMogePrzyjacObiekt(type);
}

// He has just been sent there, or walks: then nobody is faster than he.
bool FuelGuide::Fetches(const ToCoNiose& hands) {
    constexpr float Reads = 3, Longest = 12;   // s
    if (!hands.object->Get<ZbieraZMagazynu>()->StandsStill()) walkedAt = Time::Now();
    return goal && FuelAt(goal) > 0 && Time::Now() - std::max(walkedAt, sentAt) < Reads && Time::Now() - sentAt < Longest;
}

// The next step towards a full tank. From the second zone on other arrows tell where that belongs which he carries. Nothing that
// the crew does meanwhile turns him round, unless all that he needs lies ready elsewhere, and nearer.
Ref<Object> FuelGuide::NextGoal(const ToCoNiose& hands, bool onHisWay) const {
    const bool firstZone = DataCr::instance->InstDataKlas->Level < 2;
    if (TakesMore(hands, goal)) return goal;
    if (hands.CzyMamZasob(Zasoby::Fuel)) return firstZone ? Tank().InputPulki->object : nullptr;
    if (hands.CzyMamZasob(Zasoby::Potato)) return firstZone ? HungryBoiler() : nullptr;
    const int lacks = NobodyBrings();
    if (lacks <= 0 || (!onHisWay && CrewBringsAll())) return nullptr;
    const Ref<Object> fuel = StatekPaliwo::WhereItWaits(Zasoby::Fuel, lacks);
    constexpr float MuchNearer = 4;   // world units
    const bool better = goal && fuel && FuelAt(fuel) >= lacks && (FuelAt(goal) < lacks || FromCaptain(fuel) + MuchNearer < FromCaptain(goal));
    if (goal && IsWorthTheWay(goal) && !better) return goal;
    if (fuel) return fuel;
    if (const Ref<Object> boiler = WorkingBoiler()) return boiler;
    return HungryBoiler() ? StatekPaliwo::WhereItWaits(Zasoby::Potato) : nullptr;
}

void FuelGuide::Send(const Ref<Object>& place) {
    constexpr float HandToHand = 0.5f;   // s: what flies from a shelf into somebody's hands is missing for a moment
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (goal && goal != place && pointers) pointers->RemovePointer(goal);
    if (std::exchange(goal, place) != place) goalSince = sentAt = Time::Now();
    if (goal && Time::Now() - goalSince > HandToHand && !pointers->IsThisTargetOnTheList(goal)) pointers->AddPointer(goal, pointers->RegularArrow, true, true, true, 0.06f, false, true);
    KeepForHim(goal);
}

// What he stands before is his. He may only look on, though: then the crew carries it after a while.
void FuelGuide::KeepForHim(const Ref<Object>& place) {
    constexpr float Beside = 6, Patience = 4;   // world units, s
    const bool beside = place && FuelAt(place) > 0 && FromCaptain(place) < Beside;
    if (!beside) besideGoalSince = Time::Now();
    const Ref<OnEnablAddMagazineShelf> his = beside && Time::Now() - besideGoalSince < Patience ? StorageAt(place) : nullptr;
    if (his == kept) return;
    if (kept) kept->OnlyForTheCaptain = false;
    if (his && his->OnlyForTheCaptain) return void(kept = nullptr);   // a lesson sees to it
    kept = his;
    if (kept) kept->OnlyForTheCaptain = true;
}

// --- What he reads

std::string FuelGuide::AsksToFill() { return Format(Language::Text("Tut10/Missing"), {Tank().IlePotrzebujeT()}); }

std::string FuelGuide::TellsWhatToDo() {
    if (ToCoNiose::CaptainCarries() && MyFunction::Shared()->Player->Get<ToCoNiose>()->CzyMamZasob(Zasoby::Fuel)) return AsksToFill();
    if (CrewBringsAll()) return Language::Text("Remarks/FuelComes");
    if (StatekPaliwo::WhereItWaits(Zasoby::Fuel)) return Format(Language::Text("Remarks/FuelOnShelves"), {Tank().IlePotrzebujeT()});
    return Language::Text(WorkingBoiler() ? "Remarks/FuelCooks" : "Remarks/Fuel");
}

static bool IsFilling() { return StatekPaliwo::instance && !Tank().CzyZatankowany(); }

// Whatever he was sent to and read before: who stands empty-handed at the tank or the lander wonders what it lacks.
void FuelGuide::AnswerAtTheTank(const Ref<Object>& lander, const Ref<ToCoNiose>& hands) {
    constexpr float AtLander = 3, AtTank = 2, Looks = 0.8f, Shown = 5;   // world units, s
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    const bool beside = hands && StatekPaliwo::instance && (FromCaptain(lander) < AtLander || FromCaptain(Tank().object) < AtTank);
    if (!beside) toldAtTank = false;
    const auto wonders = [hands] { return hands && hands->items.empty() && IsFilling(); };
    const bool stands = beside && wonders() && hands->object->Get<ZbieraZMagazynu>()->StandsStill();
    if (stands && toldAtTank) wonderedAt = Time::Now();   // else the arrow would come beside other words
    const bool hasJustCome = Hangar::instance && Hangar::instance->BoardingBlockedUntilExit && !Hangar::instance->HasSteered();
    const bool reads = hasJustCome && banner && banner->IsBeingRead();
    if (!stands || toldAtTank || !banner || reads) atTankSince = Time::Now();
    if (Time::Now() - atTankSince < Looks || ShipTutorial::IsBeingRead()) return;
    if (!banner->Answer(TellsWhatToDo(), Shown, wonders)) return;
    toldWhere = toldAtTank = true;
    sentAt = Time::Now();
}

void FuelGuide::TellThatItCooks() const {
    if (goal && goal == WorkingBoiler() && FuelAt(goal) == 0) TellABeginner("FuelCooksTold", "Remarks/FuelCooks", 3, 5, [this, place = goal] { return goal == place; });
}

void FuelGuide::TellToFill(const Ref<ToCoNiose>& hands) {
    if (toldToFill || TakesMore(*hands, goal) || NobodyBrings() <= 0) return;
    toldToFill = true;
    MagaerKomunikatow::instance->WyswietlKomunikat(AsksToFill(), 8, [hands, missing = Tank().IlePotrzebujeT()] {
        return hands && hands->CzyMamZasob(Zasoby::Fuel) && StatekPaliwo::instance && Tank().IlePotrzebujeT() == missing && NobodyBrings() > 0;
    });
}

void FuelGuide::TellWhereItIs(const Ref<ToCoNiose>& hands) {
    if (toldWhere || (goal && !PointerManager::instance->IsSeen(goal))) return;   // the words come with the arrow
    const auto waits = [] { return StatekPaliwo::WhereItWaits(Zasoby::Fuel).Alive(); };
    const bool fuel = waits();
    if (!goal && (fuel || NobodyBrings() <= 0)) return;   // the crew has it
    toldWhere = toldAtTank = true;
    MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(fuel ? "Remarks/FuelWaits" : "Remarks/Fuel"), 8, [this, fuel, hands, waits] {   // the crew may fetch it meanwhile
        return (fuel ? goal.Alive() : HungryBoiler().Alive()) && IsFilling() && hands && !hands->CzyMamZasob(Zasoby::Fuel) && fuel == waits();
    });
}
