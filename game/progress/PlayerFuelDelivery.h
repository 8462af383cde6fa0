#pragma once

#include "game/items/loot/ZasobyEmiter.h"

// Tells the achievements how far the captain himself has filled the lander's tank.
class PlayerFuelDelivery {
public:
    // For a flight from a carrier to a shelf; none unless it is he and the tank.
    static ZasobyEmiter::Observer Observe(const Ref<Object>& carrier, const Ref<Object>& destination);
};
