#pragma once

#include <array>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Body;
class Collider;
class Object;

// Two colliders touch: what OnTriggerBegin, OnCollisionStay and their kin are told. It goes to the objects of both
// colliders and, where these differ, to the objects of their bodies; each side sees the other one as the other.
struct Contact {
    Ref<Collider> collider;   // the other one
    Ref<Body> body;           // of the other one; may be none
    Ref<Object> object;       // the other collider's
    Ref<Collider> own;

    // Of collisions only.
    std::array<Vector2, 2> points;
    int pointCount = 0;
    Vector2 normal;             // at the first point, away from the other collider
    Vector2 relativeVelocity;   // of the other one against this one, from before the impact

    int Layer() const;   // of the other collider's object
    const std::string& Tag() const;
};
