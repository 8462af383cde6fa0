#pragma once

#include <string>

#include "engine/data/Shared.h"

// One of the captain's weapons.
struct WeaponComoser {
    std::string Name;
    int Ile = 0;   // shots
};

// The captain's weapons, as the saved game holds them.
struct InventoryData {
    List<WeaponComoser> Guns;   // absent before the captain's first one
};
