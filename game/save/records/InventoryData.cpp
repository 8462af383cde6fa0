/*
 * Describes the captain's weapons and their shots to the engine.
 */
#include "game/save/records/InventoryData.h"

#include "engine/object/Describe.h"

DESCRIBE(WeaponComoser, Name, Ile)
DESCRIBE(InventoryData, Guns)
