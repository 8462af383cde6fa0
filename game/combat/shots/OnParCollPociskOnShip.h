#pragma once

#include "game/combat/shots/OnPartcileCollisionPocisk.h"

// Particle bullets of those who attack the player's ship. They spare the captain, and everybody once as many of the crew
// have fallen as the ship can bear.
class OnParCollPociskOnShip : public OnPartcileCollisionPocisk {
protected:
    bool Spares(const Object& victim) const override;
};
