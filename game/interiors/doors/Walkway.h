#pragma once

#include "engine/object/Component.h"

// On a floor with room above and below: the captain passes it from below, and from above when he is steered down for a moment.
// Everybody else stays where he is.
class Walkway : public Component {
public:
    void Update();

private:
    float pressed = 0;   // s that he is steered down on it
    bool passes = false;
};
