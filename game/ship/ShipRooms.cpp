/*
 * Describes the shared room list and empties it together with its trip flag.
 */
#include "game/ship/ShipRooms.h"

#include "engine/object/Describe.h"
#include "game/interiors/Room.h"

DESCRIBE(ShipRooms, AllRoomsStatku, BylNaMisji)

void ShipRooms::ClearAll() {
    AllRoomsStatku.clear();
    BylNaMisji = false;
}
