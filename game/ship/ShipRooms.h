#pragma once

#include <vector>

#include "engine/object/Asset.h"

class Room;

// The rooms of the player's ship as it stands now.
class ShipRooms : public Asset {
public:
    std::vector<Ref<Room>> AllRoomsStatku;   // in the order in which they were added; some may be gone
    bool BylNaMisji = false;                 // the captain comes home from a trip
    void ClearAll();
};
