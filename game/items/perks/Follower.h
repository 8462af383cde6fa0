#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Flies softly to a place near the captain; at once if he went through a teleport.
void DriftTo(Object& companion, Vector3 place, float pace);

// A companion that flies along with the captain: over his shoulder, a little late, or in circles round him.
class Follower : public Component {
public:
    Vector2 Place{1.5f, 1.6f};        // from him, on the side where it is
    float Turns = 0;                  // degrees/s round him; then it has no other place

    void Update();
};
