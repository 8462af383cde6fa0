/*
 * Works out which repairs and upgrades the ship can pay for, and keeps marks on those rooms while
 * its view is open. UpdateNaCoMnieStac does the reckoning: repairs first, then upgrades, then it
 * raises the total and may start the repair lesson. It runs on entering the view, when
 * SprawdzNaCoMnieStac is raised, and shortly after a new part is placed. The marks are kept by
 * their room's object, one for each, and are added or removed singly only while Wlaczony is set.
 */
#include "game/ship/hub/ShipRooms_Manager.h"

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/interiors/Room.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hub/RoomsUpgradeManager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE(ShipRooms_Manager, IkonkaZepsutyRoom, SO_ShipRooms, UpdateNaCoMnieStac)

void ShipRooms_Manager::OnEnable() {
    Actions::SprawdzNaCoMnieStac.Add(this, &ShipRooms_Manager::UpdateNaCoMnieStac);
    Actions::NowaCzescStatkuPostawiona.Add(this, &ShipRooms_Manager::NowaCzescStatkuPostawiona);
}

void ShipRooms_Manager::OnDisable() {
    Actions::SprawdzNaCoMnieStac.Remove(this, &ShipRooms_Manager::UpdateNaCoMnieStac);
    Actions::NowaCzescStatkuPostawiona.Remove(this, &ShipRooms_Manager::NowaCzescStatkuPostawiona);
}

void ShipRooms_Manager::OnEnter() {
    // Has to come first, since DodajIkonke does nothing while it is false.
    Wlaczony = true;
    UpdateNaCoMnieStac();
}

void ShipRooms_Manager::NaExit() {
    Wlaczony = false;
    // Works although Wlaczony is already false; UsunIkonke would do nothing by now.
    UsunIkonkiDestr();
}

void ShipRooms_Manager::NowaCzescStatkuPostawiona(Ref<Room>) { CallLater("UpdateNaCoMnieStac", 0.1f); }

void ShipRooms_Manager::UpdateNaCoMnieStac() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || !ZasobyNaStatku::instance) return;
    NaIleRzeczyMnieStac = 0;
    PokojeKtoreMogeNaprawic.clear();
    for (const Ref<Room_DestrManager>& damage : SO_ShipRooms->AllRoomDestroyed) {
        if (!damage) continue;
        int cost = ship->KosztNaprawyPokju(damage);
        // A cost of 0 means nothing to repair: the room loses its mark and is not listed.
        bool affordable = cost > 0 && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Ruda, cost);
        Mark(damage->room, affordable);
        if (!affordable) continue;
        PokojeKtoreMogeNaprawic.push_back(damage->room);
        ++NaIleRzeczyMnieStac;
    }
    for (const Ref<RoomsUpgradeManager>& upgrades : SO_ShipRooms->AllRoomUpgradeManager) {
        // A room with nothing to upgrade is passed over, so that its mark from the repairs above
        // stays.
        if (!upgrades || upgrades->UpgradableObjects.empty()) continue;
        bool affordable = ship->CzyMnieStacnNaUpgrade(upgrades);
        Mark(upgrades->room, affordable);
        // Counts on from the repairs: two of them and one upgrade make 3, even if two of these
        // concern the same room.
        NaIleRzeczyMnieStac += affordable;
    }
    Actions::StacMnieNaUpgradeStatku.Raise(NaIleRzeczyMnieStac);
    TeachRepairs();
}

void ShipRooms_Manager::TeachRepairs() const {
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    const DataCr& store = *DataCr::instance;
    // The lesson waits until no other mission is open and the list, filled just before, has a room
    // to practise on.
    if (!missions || !missions->MissionsToComplete.empty() || PokojeKtoreMogeNaprawic.empty()) return;
    if (!store.LoadBool(Tut_NaprawStatek::Done) && store.LoadBool(Tu_UpgradeStatku::Done)) missions->AddMisionToComplete(missions->Tut_NaprawStatek_.get());
}

// --- Marks

void ShipRooms_Manager::DodajIkonke(const Ref<Room>& room) {
    // A hidden mark is still in the map and is found here, so a selected room gets no second one.
    if (!Wlaczony || !room || IkoStacMnieNaTo.Find(room->object)) return;
    Vector3 middle = room->GetBounds().center;
    IkoStacMnieNaTo[room->object] = Copy(IkonkaZepsutyRoom, middle, {}, room->object);
}

void ShipRooms_Manager::UsunIkonke(const Ref<Room>& room) {
    if (!Wlaczony || !room) return;
    Ref<Object>* mark = IkoStacMnieNaTo.Find(room->object);
    if (!mark) return;
    // Before Remove, because mark points into the map's entry.
    Destroy(*mark);
    IkoStacMnieNaTo.Remove(room->object);
}

void ShipRooms_Manager::UsunIkonkiDestr() {
    for (const auto& [room, mark] : IkoStacMnieNaTo) Destroy(mark);
    IkoStacMnieNaTo.Clear();
}

void ShipRooms_Manager::WylaczIkoStacMnieNaTo(const Ref<Object>& RoomTrans) {
    if (Ref<Object>* mark = IkoStacMnieNaTo.Find(RoomTrans); mark && *mark) (*mark)->SetActive(false);
}

void ShipRooms_Manager::WlaczIkoStacMnieNaTo(const Ref<Object>& RoomTrans) {
    Log::Message("WlaczIkoStacMnieNaTo", this);
    // If the mark was removed while the room was selected, nothing comes back.
    if (Ref<Object>* mark = IkoStacMnieNaTo.Find(RoomTrans); mark && *mark) (*mark)->SetActive(true);
}
