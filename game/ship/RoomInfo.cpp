/*
 * Makes the room's name known to the object description.
 */
#include "game/ship/RoomInfo.h"

#include "engine/object/Describe.h"

DESCRIBE(RoomInfo, NameRoom)
