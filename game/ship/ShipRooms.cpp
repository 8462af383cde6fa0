#include "game/ship/ShipRooms.h"

#include "engine/object/Describe.h"
#include "game/interiors/Room.h"

DESCRIBE(ShipRooms, AllRoomsStatku)
