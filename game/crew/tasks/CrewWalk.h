#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;

// Walks a crew member through the ship: along the floors, through its doors, and up and down its hatches.
class CrewWalk : public Component {
public:
    static constexpr float FeetBelow = 1.15f;   // the middle of the body

    float speed = 3;            // units/s
    float ease = 0.25f;         // aboard he takes it easy: this part of his top speed counts

    float Pace(float topSpeed) const { return 1.5f + topSpeed * ease; }   // even the saddest one gets somewhere
    void GoTo(Vector2 ground);  // where the feet shall stand
    Vector2 Goal() const;       // where he goes, or stands
    bool Arrived() const { return way.empty(); }
    Vector2 Ahead(float distance) const;   // where his feet will be then
    bool Climbing() const;      // up or down, through a hatch

    void OnEnable();
    void PhysicsStep();

private:
    Ref<Body> body;
    std::vector<Vector2> way;   // of the feet; the next stop comes last
};
