#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;

// Walks a crew member along the decks, and up and down the ladder between them.
class CrewWalk : public Component {
public:
    static constexpr float FeetBelow = 1.15f;   // the middle of the body

    float speed = 2.6f;         // units/s
    Ref<Object> ladder;         // none: there is one deck

    void GoTo(Vector2 ground);  // where the feet shall stand
    bool Arrived() const { return !going; }

    void OnEnable();
    void PhysicsStep();

private:
    Ref<Body> body;
    Vector2 goal;               // of the body's middle
    bool going = false;
};
