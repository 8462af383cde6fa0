#pragma once

#include "engine/object/Component.h"
#include "engine/math/Vector.h"

class GroundWalker2D;

// Turns a walker's picture to the side it walks to, once it has really gone that way for a while. The body itself is
// never mirrored.
class FacingFlip2D : public Component {
public:
    Ref<GroundWalker2D> motor;
    Ref<Object> visualRoot;                // holds pictures only; not the motor's own object
    int initialFacing = 1;                 // below 0: to the left
    float reverseHoldSeconds = 0.4f;
    float minimumReverseDistance = 0.18f;
    float minimumTravelSpeed = 0.08f;
    bool onlyWhenGrounded = true;

    int Facing() const { return facing; }  // 1 or -1
    int FlipCount() const { return flipCount; }
    float ReverseTime() const { return reverseTime; }
    void Apply();
    void ResetFacing();

    void OnCreate();
    void PhysicsStep();

private:
    int facing = 1, flipCount = 0;
    float reverseTime = 0, reverseDistance = 0;   // that it has gone the other way
    float lastX = 0;
    Vector3 baseScale;
    bool initialized = false;
};
