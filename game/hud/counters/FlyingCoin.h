#pragma once

#include "engine/object/Component.h"

// A coin on its way over the interface, from where it was found to the counter of coins.
class FlyingCoin : public Component {
public:
    float seconds = 0.55f;   // of real time
    void Fly();              // from where it is, then back to its pool
};
