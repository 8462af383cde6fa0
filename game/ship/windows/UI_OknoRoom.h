#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class IUpgradeable;
class OknoUpgrade;
class Room;

// Opens and closes the card of a room, over the view of the ship. As long as its backdrop is there no room can be selected.
class UI_OknoRoom : public Component {
public:
    static inline Ref<UI_OknoRoom> instance;

    Ref<OknoUpgrade> OknoUpgradeSkr;   // the card; shown while its object is active
    Ref<Object> BlackTlo;              // the backdrop

    bool CzyWlaczoneOkno() const;
    void WlaczOknoTylkoZOpisem(Ref<Room> room);   // what the room is for
    void WlaczOknoZUpgradami(Ref<Room> room, const std::vector<Ref<IUpgradeable>>& Listupgradeable, const std::string& RoomName, bool CzyMnieStac);
    void WylaczOknoZUpgradami();                  // closes it; the room is selected no more
    void ZamknijWlaczoneOkno();                   // the same, if it is open

    void OnCreate() { instance = this; }
};
