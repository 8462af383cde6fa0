#pragma once

#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"

class Room;
class ShipRooms;

// Marks, in the view of the whole ship, each room whose repair or upgrade the ship can pay for, and counts them.
class ShipRooms_Manager : public Component {
public:
    static inline Ref<ShipRooms_Manager> instance;

    Ref<Object> IkonkaZepsutyRoom;                    // template of a mark
    Ref<ShipRooms> SO_ShipRooms;
    Map<Ref<Object>, Ref<Object>> IkoStacMnieNaTo;    // the marks, by their room's object
    int NaIleRzeczyMnieStac = 0;                      // repairs and upgrades that can be paid
    std::vector<Ref<Room>> PokojeKtoreMogeNaprawic;
    bool Wlaczony = false;                            // marks are shown

    void OnEnter();                                   // the view of the ship opens
    void NaExit();
    void UpdateNaCoMnieStac();                        // counts anew; also while no marks are shown
    void NowaCzescStatkuPostawiona(Ref<Room> room);   // the same, once it is paid
    void DodajIkonke(const Ref<Room>& room);
    void UsunIkonke(const Ref<Room>& room);
    void WylaczIkoStacMnieNaTo(const Ref<Object>& RoomTrans);   // out of sight while the room is selected
    void WlaczIkoStacMnieNaTo(const Ref<Object>& RoomTrans);
    void UsunIkonkiDestr();                           // all

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();

private:
    void TeachRepairs() const;                        // once, when a room can be repaired for the first time
    void Mark(const Ref<Room>& room, bool on) { on ? DodajIkonke(room) : UsunIkonke(room); }
};
