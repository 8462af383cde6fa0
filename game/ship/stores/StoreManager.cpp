/*
 * Works out which ship rooms the player has unlocked and can afford, and charges for the ones he
 * builds. Changes of resources plan a refresh, which unlocks what is due, sorts the rooms into the
 * store's two pages and raises the counts for the interface. New unlocks wait in DoODblkowania
 * until Announce can hand them to the event queue. A purchase is noted by name first and paid for
 * only when a room from that template stands.
 */
#include "game/ship/stores/StoreManager.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/flow/MyEventManager.h"
#include "game/interiors/Room.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/save/DataCr.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SavedKeys.h"
#include "game/ship/events/NowaCzescStatkuOdbl.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(StoreManager, AllPartsSO, Odblokowane, NieOdblokowane, UpdateNaCoMnieStac)

std::string StoreManager::UnlockKey(const SO_StoreShipPart& part) { return "Odbl_" + part.ItemName(); }

// An empty name means that there is no room, or that it carries no record of its template.
static std::string TemplateOf(const Ref<Room>& room) {
    Ref<ObiektZapisywalny> saved = room ? room->object->Get<ObiektZapisywalny>() : nullptr;
    return saved ? saved->NazwaPrefabu : "";
}

void StoreManager::OnEnable() {
    // A direct request refreshes at once; changes of resources go through the short delay.
    Actions::SprawdzNaCoMnieStac.Add(this, &StoreManager::UpdateNaCoMnieStacNatychmiast);
    Actions::ZmianaResousowNaStatku.Add(this, &StoreManager::ZaplanujUpdateNaCoMnieStac);
    Actions::NowaCzescStatkuPostawiona.Add(this, &StoreManager::PowstalaNowaCzesc);
    ZaplanujUpdateNaCoMnieStac();
}

void StoreManager::OnDisable() {
    Actions::SprawdzNaCoMnieStac.Remove(this, &StoreManager::UpdateNaCoMnieStacNatychmiast);
    Actions::ZmianaResousowNaStatku.Remove(this, &StoreManager::ZaplanujUpdateNaCoMnieStac);
    Actions::NowaCzescStatkuPostawiona.Remove(this, &StoreManager::PowstalaNowaCzesc);
    // Otherwise a planned refresh would stay pending after the store is switched off.
    CancelCalls();
}

std::vector<KompZestawStoreI> StoreManager::Parts() const {
    std::vector<KompZestawStoreI> parts = AllPartsSO ? AllPartsSO->Zestaw : std::vector<KompZestawStoreI>();
    // The cast gives null for a missing item as well as for another kind, so both are dropped.
    // PartOf relies on this.
    std::erase_if(parts, [](const KompZestawStoreI& entry) { return !dynamic_cast<SO_StoreShipPart*>(entry.StoreItem.get()); });
    return parts;
}

// Valid only for entries that came through Parts(), as the static cast checks nothing.
static SO_StoreShipPart& PartOf(const KompZestawStoreI& entry) { return static_cast<SO_StoreShipPart&>(*entry.StoreItem); }

Ref<SO_StoreShipPart> StoreManager::PartNamed(const std::string& name) const {
    for (const KompZestawStoreI& entry : Parts()) {
        if (PartOf(entry).ItemName() == name) return &PartOf(entry);
    }
    return nullptr;
}

// Assets outlive the saved game that was played before.
void StoreManager::Start() {
    if (!DataCr::instance) return;   // the ship on its own, to be looked at
    // Rooms open from the start may get false here too; CzyOdblkowany sets them right at the next
    // refresh.
    for (const KompZestawStoreI& entry : Parts()) PartOf(entry).Odblkowany = DataCr::instance->LoadBool(UnlockKey(PartOf(entry)));
}

// --- What can be had ----------------------------------------------------------------------------------------------------

void StoreManager::ZaplanujUpdateNaCoMnieStac() {
    // A call already pending isn't moved, so a steady stream of changes can't put the refresh off
    // for ever.
    if (!CallPending("UpdateNaCoMnieStac")) CallLater("UpdateNaCoMnieStac", ResourceRefreshIntervalSeconds);
}

void StoreManager::UpdateNaCoMnieStacNatychmiast() {
    // The planned refresh is dropped, since this one does its work.
    CancelCalls("UpdateNaCoMnieStac");
    UpdateNaCoMnieStac();
}

bool StoreManager::ShouldDeferNewRoomUnlocks() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship) return false;
    Ref<MagazynStatku> hold = GameMenager::instance ? GameMenager::instance->MagazynStatkuOB : nullptr;
    // The state alone isn't enough: goods left in the hold defer the unlocks as well.
    return ship->StanStatkuT() == MyShip_Manager::StanStatku::RozladowywanieZdobytychZasobow || (hold && !hold->CoNaStatku.empty());
}

// Only ever sets the flag, so a room unlocked in this session stays so. Needs DataCr, which its
// caller here has checked.
bool StoreManager::CzyOdblkowany(SO_StoreShipPart& part) {
    if (part.OdblkowanyNaStart || DataCr::instance->LoadBool(UnlockKey(part))) part.Odblkowany = true;
    return part.Odblkowany;
}

void StoreManager::Odblokuj(const Ref<SO_StoreShipPart>& part) {
    DataCr::instance->SaveBool(UnlockKey(*part), true);
    part->Do_Odblokowania = part->Odblkowany = true;
    // The kitchen brings its first meat along; whether any is due is left to ZasobyNaStatku.
    if (part->JakaCzesciaJestem == ShipRooms::RodzajCzesciStatku::Kuchnia) ZasobyNaStatku::instance->TryGrantKitchenStarterMeat();
}

// Rebuilds both lists from nothing on each run, so the order matters: unlock first, then the
// limit, then the price, and the pages and the count at the end.
void StoreManager::UpdateNaCoMnieStac() {
    if (!DataCr::instance) return;
    UpdateCzyStacMnieNaTeamUpgrade();
    RzeczyKtoreMogeKupic.clear();
    RzeczyOdblokowane.clear();
    std::vector<Ref<SO_StoreItem>> unlocked, locked;
    for (const KompZestawStoreI& entry : Parts()) {
        SO_StoreShipPart& part = PartOf(entry);
        bool due = DataCr::instance->InstDataKlas->OdblokowanyLevel >= entry.OdKtoregoLewelu;
        // CzyOdblkowany stands first because it also updates the flag read below. A room that
        // falls due during unloading stays locked until a later refresh.
        if (!CzyOdblkowany(part) && due && !ShouldDeferNewRoomUnlocks()) {
            Odblokuj(&part);
            if (!part.NiePkazujEfektuOdblokowania && std::ranges::count(DoODblkowania, Ref<SO_StoreShipPart>(&part)) == 0) DoODblkowania.emplace_back(&part);
        }
        if (part.Odblkowany) RzeczyOdblokowane.emplace_back(&part);
        else locked.push_back(entry.StoreItem);
        part.NieMogeJuzIchBudowac = part.Standing() >= part.MaxIleMozeBycNaStatku;
        // A room that has reached its limit is neither announced nor offered, though it still
        // counts in RzeczyOdblokowane or among the locked.
        if (part.NieMogeJuzIchBudowac) {
            std::erase(DoODblkowania, Ref<SO_StoreShipPart>(&part));
            continue;
        }
        // The price has to be current before the ship's means are measured against it.
        part.UpdateCene();
        part.czyMnieStac = part.CzyMogeToKupicB();
        if (!part.Odblkowany) continue;
        unlocked.push_back(entry.StoreItem);
        if (part.czyMnieStac) RzeczyKtoreMogeKupic.emplace_back(&part);
    }
    // Stable, so that within the affordable and the rest the order of the set is kept.
    std::ranges::stable_partition(unlocked, [](const Ref<SO_StoreItem>& item) { return item->czyMnieStac; });
    if (Odblokowane) Odblokowane->StoreItems = unlocked;
    if (NieOdblokowane) NieOdblokowane->StoreItems = locked;
    NaIleRzeczyMnieStac = static_cast<int>(RzeczyKtoreMogeKupic.size());
    Actions::StacMnieNaZbudowanie.Raise(NaIleRzeczyMnieStac);
    Announce();
}

void StoreManager::Announce() {
    const Ref<MyEventManager>& events = MyEventManager::instance;
    // Leaving here keeps the waiting rooms in DoODblkowania, and the next refresh tries again. One
    // announcement in the queue at a time; later unlocks gather for the next.
    if (DoODblkowania.empty() || ShouldDeferNewRoomUnlocks() || !events || events->CzyTegoRodzajuEventJestWQue(typeid(NowaCzescStatkuOdbl))) return;
    if (DataCr::instance->LoadBool(GameMenager::AreaWon)) return;       // the leap comes first,
    if (!DataCr::instance->LoadBool(SavedKeys::OpeningDone)) return;   // and so does the opening, which leads him through the menu
    // Hands the list over and empties it in one step, so no room is announced twice from it.
    events->AddEvent(std::make_shared<NowaCzescStatkuOdbl>(std::exchange(DoODblkowania, {})));
}

void StoreManager::UpdateCzyStacMnieNaTeamUpgrade() {
    const PlayerData& saved = *DataCr::instance->InstDataKlas;
    int coins = ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins);
    // Each member is measured against the full sum, not what others would leave: with 100 coins
    // and three upgrades at 80, the count is 3.
    int affordable = saved.PlayerZalogData && coins >= MyFunction::PrzelicznikCenyUpgraduPlayera(saved.PlayerZalogData->LevelUp);
    for (const auto& [name, member] : saved.DictMyZaloganci) affordable += coins >= MyFunction::PrzelicznikCenyUpgraduPostaci(member->LevelUp);
    Actions::StacMnieNaTeamUpgrades.Raise(affordable);
}

// --- Building and removing ----------------------------------------------------------------------------------------------

void StoreManager::PowstalaNowaCzesc(Ref<Room> room) {
    // The noted name is cleared whatever was built, so one purchase can't be billed twice.
    std::string built = TemplateOf(room), wanted = std::exchange(NameCoProbujeBudowac, "");
    if (built.empty()) return Log::Warning("A room was built that says not from which template", this);
    if (built != wanted) return;   // nobody bought it
    Ref<SO_StoreShipPart> part = PartNamed(built);
    if (!part) return Log::Warning("The store has no room \"" + built + "\"", this);
    // Runs over a copy, so a price list that changes during payment can't upset the loop.
    for (const ZasobyInfo& one : std::vector(part->priceData.ItemsList)) {
        // Citizens are part of a price but aren't taken from the stores.
        if (one.Type != Zasoby::Citizens) ZasobyNaStatku::instance->PobierzZasoby(one.Type, one.ilosc);
    }
    CallLater("UpdateNaCoMnieStac", 1.5f);
}

bool StoreManager::CzyZasobPodlegaOdzyskowi(Zasoby::ItemType type) {
    return type != Zasoby::Empty && type != Zasoby::Citizens && type != Zasoby::None && type != Zasoby::BuildingTokens;
}

std::vector<ZasobyInfo> StoreManager::PobierzOdzyskZaPokoj(const Ref<Room>& room) const {
    std::vector<ZasobyInfo> salvage;
    Ref<SO_StoreShipPart> part = PartNamed(TemplateOf(room));
    if (!part) return salvage;
    for (const ZasobyInfo& one : part->PriceSet_Podstawowa.ItemsList) {
        // Whole numbers round down for each entry: 5 gives 2, and 1 gives 0 and is left out. Two
        // entries of one type with 5 and 3 add up to 2 + 1 = 3.
        int back = one.ilosc * ProcentOdzyskuZaRozbiorke / 100;
        if (back < 1 || !CzyZasobPodlegaOdzyskowi(one.Type)) continue;
        auto known = std::ranges::find(salvage, one.Type, &ZasobyInfo::Type);
        if (known == salvage.end()) salvage.emplace_back(one.Type, back);
        else known->ilosc += back;
    }
    return salvage;
}
