#include "game/ship/walls/RoomInfo.h"

#include "engine/object/Describe.h"

DESCRIBE(RoomInfo, NameRoom)
