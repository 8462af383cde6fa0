#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Body;

// The mind of the simplest enemies: they hover, and fly at the captain once he is near.
class PracticeFlight : public Component {
public:
    Ref<Object> look;      // drawn to look right
    float sight = 11;      // world units
    float speed = 2.2f;    // world units a second
    float hover = 0.5f;    // up and down, the same

    void OnEnable();
    void PhysicsStep();

private:
    Ref<Body> body;
    float phase = 0;
};
