/*
 * Describes the room window's one reference, the card with the upgrades.
 */
#include "game/ship/UI_OknoRoom.h"

#include "engine/object/Describe.h"

DESCRIBE(UI_OknoRoom, OknoUpgradeSkr)
