#pragma once

#include "engine/object/Component.h"
#include "engine/math/Vector.h"

// Lets the PathAgent on its object give way to others that have this component too.
class CrowdAvoidance : public Component {
public:
    float radius = 0.5f;
    float lookAhead = 1;                 // s until a collision that it already avoids
    float priority = 0.5f;               // 0 to 1; those with less give way more
    bool locked = false;                 // stands still, whatever comes
    float patience = 0;                  // s that others may hold it up, before it goes its way for a moment; 0: for ever
    int neighbours = 8;                  // at most, the nearest ones

    // The velocity nearest to the wanted one that hits nobody for a while.
    Vector2 Avoid(Vector2 position, Vector2 wanted, float maxSpeed);

    void OnEnable();
    void OnDisable();

private:
    friend struct Crowd;
    Vector2 position, velocity;
    bool idle = false;                   // it is where it wants to be
    float heldSince = 0;                 // game time
};
