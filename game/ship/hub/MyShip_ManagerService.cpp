/*
 * Finds broken walls and burning rooms, decides what the service buttons offer, and carries out
 * the repairs and the extinguishing. Damage is gathered afresh whenever it is needed, so costs
 * follow the present state of the ship and not a stored number. Each of the three paid actions
 * checks the stock before taking from it and finishes through Paid. Repair of the whole ship also
 * waits for a confirmation, and compares the agreed cost with a new count.
 */
#include <algorithm>

#include "engine/language/Language.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/flow/GameMenager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/Room_DestrManager.h"

// Repairs and fires of the ship, paid from its stock: a piece of ore for each broken wall, some water for all fires.

static bool Holds(Zasoby::ItemType type, int amount) { return ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(type, amount); }

// The base of every repair cost: one entry for each live point of the room. Without a room the
// list is empty and the cost 0.
static std::vector<Ref<ForFix>> PointsOf(const Ref<Room_DestrManager>& room) {
    std::vector<Ref<ForFix>> points;
    if (!room) return points;
    // Has to come before the loop, so that Forix is read after its update.
    room->AktualizajciaForFix();
    for (const auto& [wall, point] : room->Forix) {
        if (point) points.push_back(point->Get<ForFix>());
    }
    return points;
}

// One blocked point refuses the whole repair, so ore isn't taken for walls that can't be closed.
// An empty list passes.
static bool AllCanClose(const std::vector<Ref<ForFix>>& points) {
    return std::ranges::all_of(points, [](const Ref<ForFix>& point) { return point->CanFinishRepair(); });
}

// The common end of repairs and extinguishing, called after the stock has changed: listeners check
// again what is affordable, then the new state is saved.
void MyShip_Manager::Paid() {
    Actions::SprawdzNaCoMnieStac.Raise();
    DataCr::instance->SaveZmienne(true);
}

// Null if nothing is selected or the room has no such component. PointsOf accepts that.
Ref<Room_DestrManager> MyShip_Manager::DamageOfSelected() const { return ZaznaczonyRoom ? ZaznaczonyRoom->object->Get<Room_DestrManager>() : nullptr; }

std::vector<Ref<ForFix>> MyShip_Manager::PobierzNaprawyCalegoStatku() const {
    std::vector<Ref<ForFix>> all;
    if (!SO_ShipRooms) return all;
    for (const Ref<Room_DestrManager>& room : SO_ShipRooms->AllRoomDestroyed) {
        std::vector<Ref<ForFix>> points = PointsOf(room);
        all.insert(all.end(), points.begin(), points.end());
    }
    return all;
}

int MyShip_Manager::KosztNaprawyPokju(const Ref<Room_DestrManager>& room) const { return static_cast<int>(PointsOf(room).size()); }
int MyShip_Manager::KosztNaprawyCalegoStatku() const { return static_cast<int>(PobierzNaprawyCalegoStatku().size()); }
bool MyShip_Manager::CzyMnieStacNaNaprawPokoju() const { return Holds(Zasoby::Ruda, KosztNaprawyPokju(DamageOfSelected())); }
// Unlike the check for a single room, a cost of 0 is refused here, so an undamaged ship gets no
// offer to repair it.
bool MyShip_Manager::CzyMnieStacNaNapraweCalegoStatku(int koszt) const { return koszt >= 1 && Holds(Zasoby::Ruda, koszt); }

std::vector<Ref<RoomHazards>> MyShip_Manager::BurningShipRooms() const {
    std::vector<Ref<RoomHazards>> burning;
    if (!SO_ShipRooms) return burning;
    for (const Ref<Room>& room : SO_ShipRooms->AllRoomsStatku) {
        Ref<RoomHazards> hazards = room ? room->object->Get<RoomHazards>() : nullptr;
        if (hazards && hazards->HasFire()) burning.push_back(hazards);
    }
    return burning;
}

bool MyShip_Manager::HasWaterForAllFires() { return Holds(Zasoby::Water, ExtinguishAllWaterCost); }

void MyShip_Manager::OdswiezPrzyciskNaprawWszystko() {
    const Ref<BottomButtonManager>& bar = BottomButtonManager::instance;
    if (!bar || ObslugaDzialek::HoldsCaptain()) return;   // there it is what leaves the gun
    bool view = ObecnyStanInterfacuT == StanInterfacu::SterujStatkiem;
    if (view && ZaznaczonyRoom) return;   // it has a button of its own
    // Outside the view of the ship the cost is 0 and fires aren't looked for, so the bar hides.
    int cost = view ? KosztNaprawyCalegoStatku() : 0;
    // With 4 broken walls and 3 pieces of ore, fix is false: the bar hides if nothing burns. If
    // something does, it appears for the fire, with the repair not affordable.
    bool fix = CzyMnieStacNaNapraweCalegoStatku(cost), burns = view && !BurningShipRooms().empty();
    if (fix || burns) bar->ShowShipServiceButtons(cost, fix, burns, HasWaterForAllFires());
    else bar->Hide();
}

void MyShip_Manager::BtnFixClicked() {
    // Kept here because the selection is cleared below, before the room is clicked again.
    Ref<Room> room = ZaznaczonyRoom;
    std::vector<Ref<ForFix>> points = PointsOf(DamageOfSelected());
    int cost = static_cast<int>(points.size());
    // Both conditions are settled before anything is taken, so a refusal costs nothing and leaves
    // no wall half done.
    if (!Holds(Zasoby::Ruda, cost) || !AllCanClose(points)) return ZasobyNaStatku::PlayRefused();
    if (cost > 0) GameplayMilestones::Report(MilestoneKind::PlayerDefense, this);
    ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Ruda, cost);
    for (const Ref<ForFix>& point : points) point->Naprawiony();
    // Cleared first, so that RoomClicked doesn't find this room already selected.
    ZaznaczonyRoom = nullptr;
    RoomClicked(room);   // its button tells about it again
    Paid();
}

void MyShip_Manager::BtnFixAllClicked() {
    int cost = KosztNaprawyCalegoStatku();
    // The ore may have gone since the button was shown. Then the button is brought up to date and
    // no question appears.
    if (!CzyMnieStacNaNapraweCalegoStatku(cost)) return OdswiezPrzyciskNaprawWszystko();
    std::string question = Format(Language::Text("FixAllConfirmation"), {cost});
    GameMenager::instance->Window2ButtonsInfo(Language::Text("FixAll"), question, Language::Text("Yes"), Language::Text("No"), [this, cost] { NaprawCalyStatek(cost); }, nullptr, nullptr);
}

void MyShip_Manager::NaprawCalyStatek(int potwierdzonyKoszt) {
    std::vector<Ref<ForFix>> points = PobierzNaprawyCalegoStatku();
    // Agreed at 5 while a sixth wall broke: 6 is not 5, so nothing is paid. Only the number
    // counts: if one wall was mended and another broke, it is still 5, and the points just
    // gathered are the ones repaired.
    bool asConfirmed = static_cast<int>(points.size()) == potwierdzonyKoszt && CzyMnieStacNaNapraweCalegoStatku(potwierdzonyKoszt);
    if (!asConfirmed || !AllCanClose(points)) {   // something else broke or was mended meanwhile, or somebody stands in a gap
        ZasobyNaStatku::PlayRefused();
        return OdswiezPrzyciskNaprawWszystko();
    }
    GameplayMilestones::Report(MilestoneKind::PlayerDefense, this);
    ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Ruda, potwierdzonyKoszt);
    for (const Ref<ForFix>& point : points) point->Naprawiony();
    DataCr::instance->SaveBool(SavedKeys::RepairsTaught, true);   // whoever does it needs no lesson any more
    ZasobyNaStatku::PlayPaid();
    Paid();
    // Comes last, so the bar is judged by the walls and the stock as they are after the repair.
    OdswiezPrzyciskNaprawWszystko();
}

void MyShip_Manager::BtnExtinguishAllClicked() {
    // The same conditions under which the bar offers this button, asked again at the press.
    if (ObecnyStanInterfacuT != StanInterfacu::SterujStatkiem || ZaznaczonyRoom) return;
    std::vector<Ref<RoomHazards>> burning = BurningShipRooms();
    // If the fires are out or the water is gone by now, nothing is taken and only the buttons are
    // refreshed.
    if (!burning.empty() && HasWaterForAllFires()) {
        ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Water, ExtinguishAllWaterCost);
        for (const Ref<RoomHazards>& room : burning) room->ExtinguishAllFires();
        ZasobyNaStatku::PlayPaid();
        Paid();
    }
    OdswiezPrzyciskNaprawWszystko();
}
