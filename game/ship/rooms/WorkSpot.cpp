/*
 * Describes what is done here, but not who works here.
 */
#include "game/ship/rooms/WorkSpot.h"

#include "engine/object/Describe.h"

DESCRIBE(WorkSpot, hands, tool, facing, seat)
