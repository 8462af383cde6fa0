#pragma once

#include "engine/audio/Mixing.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// A room that answers every sound within it; the listener must stand inside.
class ReverbZone : public Component {
public:
    float minDistance = 10, maxDistance = 15;   // full up to the first, none from the second on
    ReverbSettings settings;

    void OnEnable();
    void OnDisable();

    // The answer where the listener stands: how much of it, 0 to 1. None: the place is dry.
    static const ReverbSettings* At(Vector3 listener, float& amount);
};
