#pragma once

#include "engine/object/Component.h"

// Keeps a button of the world large enough for a thumb: it grows while the camera shows more of the world.
class GrowsWithTheView : public Component {
public:
    float share = 0.085f;   // of the view's shorter side that a world unit below it takes at least

    void LateUpdate();
};
