#include "engine/language/Language.h"
#include "game/flow/GameMenager.h"
#include "game/hud/BottomButtonManager.h"
#include "game/interiors/Room.h"
#include "game/progress/GameplayMilestones.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/walls/RoomInfo.h"

// Repairs and fires of the ship, paid from its stock: a piece of ore for each torn cable, some water for all fires.

static bool Holds(Zasoby::ItemType type, int amount) { return ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(type, amount); }

void MyShip_Manager::Paid(Zasoby::ItemType type, int amount) {
    ZasobyNaStatku::instance->PobierzZasoby(type, amount);
    ZasobyNaStatku::PlayPaid();
    Actions::SprawdzNaCoMnieStac.Raise();
    DataCr::instance->SaveZmienne(true);
}

Ref<RoomHazards> MyShip_Manager::DamageOfSelected() const { return ZaznaczonyRoom ? ZaznaczonyRoom->object->Get<RoomHazards>() : nullptr; }

int MyShip_Manager::KosztNaprawyPokju(const Ref<RoomHazards>& room) const { return room ? static_cast<int>(room->State.Cables.size()) : 0; }

int MyShip_Manager::KosztNaprawyCalegoStatku() const {
    int cost = 0;
    for (const Ref<RoomHazards>& room : RoomHazards::ActiveRooms()) cost += KosztNaprawyPokju(room);
    return cost;
}

bool MyShip_Manager::CzyMnieStacNaNaprawPokoju() const { return Holds(Zasoby::Ruda, KosztNaprawyPokju(DamageOfSelected())); }
bool MyShip_Manager::CzyMnieStacNaNapraweCalegoStatku(int koszt) const { return koszt >= 1 && Holds(Zasoby::Ruda, koszt); }

std::vector<Ref<RoomHazards>> MyShip_Manager::BurningShipRooms() const {
    std::vector<Ref<RoomHazards>> burning = RoomHazards::ActiveRooms();
    std::erase_if(burning, [](const Ref<RoomHazards>& room) { return !room || !room->HasFire(); });
    return burning;
}

// --- What is offered

void MyShip_Manager::OdswiezPrzyciskNaprawWszystko() {
    const Ref<BottomButtonManager>& bar = BottomButtonManager::instance;
    if (!bar) return;
    bool view = ObecnyStanInterfacuT == StanInterfacu::SterujStatkiem;
    if (view && ZaznaczonyRoom) return;   // it has a button of its own
    int cost = KosztNaprawyCalegoStatku();
    bool fix = CzyMnieStacNaNapraweCalegoStatku(cost), burns = !BurningShipRooms().empty();
    if (view && (fix || burns)) bar->ShowShipServiceButtons(cost, fix, burns, Holds(Zasoby::Water, ExtinguishAllWaterCost));
    else bar->Hide();
}

void MyShip_Manager::ShowRoomButton() {
    Ref<RoomHazards> damage = DamageOfSelected();
    if (KosztNaprawyPokju(damage) > 0) BottomButtonManager::instance->ShoFixButton(damage);
    else BottomButtonManager::instance->ShowButtom(ZaznaczonyRoom->object->Get<RoomInfo>());
}

// --- What is done

void MyShip_Manager::BtnFixClicked() {
    Ref<RoomHazards> damage = DamageOfSelected();
    int cost = KosztNaprawyPokju(damage);
    if (cost < 1) return ShowRoomButton();
    if (!CzyMnieStacNaNaprawPokoju()) return ZasobyNaStatku::PlayRefused();
    GameplayMilestones::Report(MilestoneKind::PlayerDefense, this);
    damage->RepairAll();
    Paid(Zasoby::Ruda, cost);
    ShowRoomButton();
}

void MyShip_Manager::BtnFixAllClicked() {
    int cost = KosztNaprawyCalegoStatku();
    if (!CzyMnieStacNaNapraweCalegoStatku(cost)) return OdswiezPrzyciskNaprawWszystko();
    std::string question = Format(Language::Text("FixAllConfirmation"), {cost});
    GameMenager::instance->Window2ButtonsInfo(Language::Text("FixAll"), question, Language::Text("Yes"), Language::Text("No"), [this, cost] { NaprawCalyStatek(cost); }, nullptr, nullptr);
}

void MyShip_Manager::NaprawCalyStatek(int potwierdzonyKoszt) {
    if (potwierdzonyKoszt != KosztNaprawyCalegoStatku() || !CzyMnieStacNaNapraweCalegoStatku(potwierdzonyKoszt)) {
        ZasobyNaStatku::PlayRefused();   // something else broke or was mended meanwhile
    } else {
        GameplayMilestones::Report(MilestoneKind::PlayerDefense, this);
        for (const Ref<RoomHazards>& room : std::vector(RoomHazards::ActiveRooms())) room->RepairAll();
        Paid(Zasoby::Ruda, potwierdzonyKoszt);
    }
    OdswiezPrzyciskNaprawWszystko();
}

void MyShip_Manager::BtnExtinguishAllClicked() {
    if (ObecnyStanInterfacuT != StanInterfacu::SterujStatkiem || ZaznaczonyRoom) return;
    std::vector<Ref<RoomHazards>> burning = BurningShipRooms();
    if (!burning.empty() && Holds(Zasoby::Water, ExtinguishAllWaterCost)) {
        for (const Ref<RoomHazards>& room : burning) room->ExtinguishAllFires();
        Paid(Zasoby::Water, ExtinguishAllWaterCost);
    }
    OdswiezPrzyciskNaprawWszystko();
}
