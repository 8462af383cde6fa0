/*
 * Describes the mining planet's area, seed and preset to the engine.
 */
#include "game/save/records/MiningPlanetState.h"

#include "engine/object/Describe.h"

DESCRIBE(MiningPlanetState, Area, Seed, PresetName)
