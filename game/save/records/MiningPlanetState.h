#pragma once

#include "engine/data/Text.h"

// Which preset and seed the current area's mining planet has.
struct MiningPlanetState {
    int Area = 0;
    int Seed = 0;
    Text PresetName;
};
