/*
 * Decides when the captain remarks on the ship's condition and what is written with it. TryTrigger
 * is the way in: it asks ShouldTrigger, lets Trigger speak and starts the cooldown. If there are
 * words and NeedsHim agrees, it hands them to Hints, with arrows when Where names places. The
 * conditions given to Hints call ShouldTrigger and NeedsHim again, so both may run many times for
 * one remark and should change nothing.
 */
#include "game/ship/hub/StatusCheck.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/hints/Hints.h"
#include "game/interaction/Boards.h"
#include "game/interiors/Room.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hub/ShipRooms_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE(StatusCheck, priority, cooldown, words)
DESCRIBE_FROM(Check_BrakLozek, StatusCheck, SO_ShipRooms, minimalnyProcentZLozkiem)
DESCRIBE_FROM(Check_LowFood, StatusCheck, progGlodu, progAlarmu)
DESCRIBE_FROM(Check_IsShipHasHoles, StatusCheck)
DESCRIBE_FROM(Check_FuelInMiniStatek, StatusCheck)
DESCRIBE_FROM(Chec_IsMiniStatekReady, StatusCheck)

bool StatusCheck::TryTrigger() {
    constexpr float Reads = 12;   // s
    // A check that does not hold starts no cooldown and can speak in the very next round. One told
    // at 100 s with a cooldown of 30 is silent until 130 s.
    if (Time::Now() < nextAvailableTime || !ShouldTrigger()) return false;
    Trigger();
    nextAvailableTime = Time::Now() + cooldown;
    // Still true, because the remark was made and has to end the announcer's round.
    if (words.empty() || !NeedsHim()) return true;
    const std::vector<Ref<Object>> places = Where();
    // Holds a Ref and asks it first, since the check may be destroyed before the 12 s are over.
    const auto needed = [self = Ref<StatusCheck>(this), until = Time::Now() + Reads] { return self && Time::Now() < until && self->ShouldTrigger() && self->NeedsHim(); };
    const auto alone = [needed] { return needed() && Moment::Walks() && !Hints::LeadsHim(Hints::ShuttleReady); };   // else an arrow would point at something else
    if (places.empty()) Hints::Tell(words, alone);
    else Hints::Lead(words, places, needed);
    return true;
}

static PlayerVoiceManager& Voice() { return *PlayerVoiceManager::instance; }

static std::vector<Ref<ObslugaZachowania>> Crew() {
    std::vector<Ref<ObslugaZachowania>> crew;
    if (ZalogaManager::instance) crew = ZalogaManager::instance->Zespamowani;
    // Dead entries would falsify the shares reckoned below, and the hunger check reads each entry
    // without asking.
    std::erase_if(crew, [](const Ref<ObslugaZachowania>& one) { return !one; });
    return crew;
}

bool Check_BrakLozek::ShouldTrigger() {
    size_t crew = Crew().size();
    // An empty crew has to leave here, before the division.
    if (crew == 0 || DataCr::instance->InstDataKlas->Level <= 3) return false;
    // With the usual 0.8, three bedrooms for five people give 0.6 and he complains; four give
    // exactly 0.8, which is enough.
    return static_cast<float>(SO_ShipRooms->ListaSypialni.size()) / static_cast<float>(crew) < minimalnyProcentZLozkiem;
}
void Check_BrakLozek::Trigger() { Voice().PlayBrakSpaniaOnce(1.5f); }
bool Check_BrakLozek::NeedsHim() const {
    const SO_StoreShipPart& bedroom = *Assets::Find<SO_StoreShipPart>("Ship/Parts/Sypialnia");
    // At the limit he still complains aloud, but no words ask for a bedroom that cannot be added.
    return bedroom.Standing() < bedroom.MaxIleMozeBycNaStatku;
}

bool Check_LowFood::ShouldTrigger() {
    std::vector<Ref<ObslugaZachowania>> crew = Crew();
    auto hungry = std::ranges::count_if(crew, [this](const Ref<ObslugaZachowania>& one) { return one->ZalogantDataLoaded->Glod > progGlodu; });
    // Hunger has to exceed progGlodu, while the share only has to reach progAlarmu: with 70 and
    // 0.5, three of six people above 70 are enough.
    return !crew.empty() && static_cast<float>(hungry) / static_cast<float>(crew.size()) >= progAlarmu;
}
void Check_LowFood::Trigger() {
    if (!Voice().IsPlaying()) Voice().PlayLowFoodOnce(1.5f);
}

// What makes soup; none: the ship has no kitchen.
static Ref<Pulki> Pot() {
    for (const Ref<IShelf>& shelf : Assets::Find<AsortymentStatkuSO>("Ship/Assortment")->PolkiDoUzupelniania) {
        const Ref<Pulki> pot = shelf ? shelf->GetTransform()->Get<Pulki>() : nullptr;
        // The pot is known by what its shelf takes; the first that fits is used.
        if (pot && pot->CoPrzyjmujeNaPulke == Zasoby::Mieso) return pot;
    }
    return nullptr;
}

// The hungry serve themselves, and cook with what is aboard. It only has to be enough for a full pot.
bool Check_LowFood::FoodIsMissing() {
    const Ref<Pulki> pot = Pot();
    // Without a usable pot, or with soup already waiting, more ingredients would not help.
    if (!pot || pot->Zablokowany || StatekPaliwo::WhereItWaits(Zasoby::Zupa)) return false;
    int aboard = pot->IleMamTowaru() + pot->PrzedmiotyKtoreDoMnieLeca;
    const auto count = [&](const Ref<ToCoNiose>& hands) {
        for (Zasoby::ItemType type : pot->AkceptowaneTypy()) aboard += hands ? hands->IleMamZasobu(type) : 0;
    };
    for (const Ref<ObslugaZachowania>& one : Crew()) count(one->object->Get<ToCoNiose>());
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (shelf && pot->CzyAkceptujeZasob(shelf->PulkaSkrypt->CoPrzyjmujeNaPulke)) aboard += shelf->PulkaSkrypt->IleMamTowaru();
    }
    // A pot for 10 that holds 4, with 1 on its way, 2 in the crew's hands and 2 on shelves comes
    // to 9, so food is missing; one more and it is not.
    return aboard < pot->MaxLiczbaPrzedmiotowKtoreMogePrzyjac();
}

// Relies on the list from the last UpdateNaCoMnieStac. Holes that the ship cannot pay for are not
// in it, so he says nothing about them.
bool Check_IsShipHasHoles::ShouldTrigger() { return ShipRooms_Manager::instance && !ShipRooms_Manager::instance->PokojeKtoreMogeNaprawic.empty(); }
std::vector<Ref<Object>> Check_IsShipHasHoles::Where() const {
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    // An empty list makes TryTrigger write the words without arrows.
    if (missions && missions->Tut_NaprawStatek_->isMissionActive) return {};   // that lesson leads to the cockpit
    std::vector<Ref<Object>> holes;
    // Needs ShouldTrigger to have held just before, since that is where the instance is asked for.
    for (const Ref<Room>& room : ShipRooms_Manager::instance->PokojeKtoreMogeNaprawic) {
        const Ref<Room_DestrManager> walls = room ? room->object->Get<Room_DestrManager>() : nullptr;
        if (!walls) continue;
        for (const Ref<ForFix>& hole : walls->RepairPoints()) holes.push_back(hole->object);
    }
    return holes;
}
void Check_IsShipHasHoles::Trigger() {
    if (!Voice().IsPlaying()) Voice().Play(Voice().shipHasHolesList);
}

// Whoever carries some knows what to do.
bool Check_FuelInMiniStatek::ShouldTrigger() {
    const Ref<ToCoNiose> hands = OfCaptain<ToCoNiose>();
    // A captain without ToCoNiose counts as carrying none.
    return StatekPaliwo::instance && !StatekPaliwo::instance->CzyZatankowany() && !(hands && hands->CzyMamZasob(Zasoby::Fuel));
}
void Check_FuelInMiniStatek::Trigger() {
    if (!Voice().IsPlaying()) Voice().PlayZOpoznieniem(Voice().noFuelInMiniStatekList, 0.5f);
}

// Asks the opposite of the fuel check, so the two cannot hold at the same moment.
bool Chec_IsMiniStatekReady::ShouldTrigger() { return StatekPaliwo::instance && StatekPaliwo::instance->CzyZatankowany(); }
void Chec_IsMiniStatekReady::Trigger() {
    if (!Voice().IsPlaying()) Voice().PlayZOpoznieniem(Voice().miniStatekReadyList, 0);
}
