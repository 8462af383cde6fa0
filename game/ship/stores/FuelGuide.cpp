#include "game/ship/stores/FuelGuide.h"

#include <algorithm>
#include <utility>

#include "engine/language/Language.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/carrying/ZbieraZMagazynu.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/tasks/Uzupelniaj.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"

static StatekPaliwo& Tank() { return *StatekPaliwo::instance; }

static float FromCaptain(const Ref<Object>& place) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return captain ? Distance(captain->Position().XY(), place->Position().XY()) : 0;
}

bool FuelGuide::IsTaught() {
    constexpr int LastLevel = 4;
    return DataCr::instance && DataCr::instance->InstDataKlas->Level <= LastLevel;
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

// How he is told to go there.
static const char* HintFor(const Ref<Object>& place, const ToCoNiose& hands) {
    if (hands.CzyMamZasob(Zasoby::Fuel)) return "FillTheTank";
    if (FuelAt(place) > 0) return "FuelWaits";
    return place == WorkingBoiler() ? "FuelCooks" : "FuelNeedsPotatoes";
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

void FuelGuide::Send(const Ref<Object>& place, const char* hint) {
    if (goal == place && told == hint) return;
    goal = place;
    told = hint;
    sentAt = Time::Now();
    if (goal) Hints::Lead(hint, {goal}, [this, place, hint] { return goal == place && told == hint; }, {Tank().IlePotrzebujeT()});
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

void FuelGuide::Update(bool ready) {
    const Ref<ToCoNiose> hands = OfCaptain<ToCoNiose>();
    const bool leads = !ready && hands && IsTaught();
    const bool fetches = leads && Fetches(*hands);
    Uzupelniaj_PolkinaStatku::LeaveToTheCaptain(fetches ? Tank().InputPulki : nullptr);
    const Ref<Object> place = leads ? NextGoal(*hands, fetches) : nullptr;
    Send(place, place ? HintFor(place, *hands) : nullptr);
    KeepForHim(goal);
}

// Who asks for fuel by a tap on the lander.
static const char* WhereFuelIs(const ToCoNiose& hands) {
    if (hands.CzyMamZasob(Zasoby::Fuel)) return "FillTheTank";
    if (CrewBringsAll()) return "Remarks/FuelComes";
    if (StatekPaliwo::WhereItWaits(Zasoby::Fuel)) return "Remarks/FuelOnShelves";
    if (StatekPaliwo::Boilers().empty()) return "Tut5";   // an intruder may have blown it up
    return WorkingBoiler() ? "FuelCooks" : "Remarks/Fuel";
}

void FuelGuide::Answer() {
    const Ref<ToCoNiose> hands = OfCaptain<ToCoNiose>();
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    if (hands && banner) banner->Warn(Format(Language::Text(WhereFuelIs(*hands)), {Tank().IlePotrzebujeT()}));
}
