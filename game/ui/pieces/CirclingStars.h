#pragma once

#include "engine/object/Component.h"

// Its children circle over a head, seen from the side, also while the game stands still.
class CirclingStars : public Component {
public:
    float radius = 30, seconds = 1.8f;   // canvas units; for one turn
    void Update();
};
