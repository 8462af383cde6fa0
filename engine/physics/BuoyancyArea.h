#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

// Water: bodies inside the trigger collider on its object float, sink and are slowed down.
class BuoyancyArea : public Component {
public:
    float surfaceLevel = 0;                  // y in its object's space
    float density = 2;                       // a body of less mass for its area floats
    float linearDrag = 5, angularDrag = 5;   // 1/s when wholly under water
    LayerMask affects = LayerMask::All();

    void OnEnable();
    void OnDisable();
};
