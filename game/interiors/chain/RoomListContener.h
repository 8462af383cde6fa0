#pragma once

#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Object.h"
#include "game/interiors/rooms/CoBedzieWRoomie.h"

// Rooms of which one is drawn.
struct RoomList {
    std::vector<Ref<Object>> Rooms;   // templates; each carries a Room
    CoBedzieWRoomie::Rodzaj RodzajPokoju = CoBedzieWRoomie::Rodzaj::None;   // what it is for
};

// The plan of a chain of rooms: one room out of each set, in this order.
class RoomListContener : public Asset {
public:
    std::vector<RoomList> ZbioryPokoi;
};
