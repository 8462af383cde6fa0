#pragma once

#include <array>

#include "engine/object/Component.h"
#include "engine/physics/Body.h"

class b2Body;
class b2Joint;
class b2World;

// Ties the body of its object to another one. Everything may change at any time; it counts from the next step on.
// Anchors lie in the space of the object whose body they belong to.
class Joint : public Component {
public:
    using Signature = std::array<float, 12>;   // of all values that need a new joint in the solver

    Ref<Body> connected;               // none: a fixed place in the world
    Vector2 anchor, connectedAnchor;   // the second one in the world without a connected body
    bool automaticAnchor = true;       // the connected anchor is taken where the first one lies when it is tied
    bool joinedCollide = false;        // both bodies still touch each other
    float breakForce = Infinity;       // a stronger pull destroys the joint

    float Pull() const { return pull; }   // the force it took in the last step
    void OnEnable();
    void OnDisable();

protected:
    friend struct PhysicsWorld;

    struct Ends {
        b2Body *own, *other;
        Vector2 ownAnchor, otherAnchor;   // in the frames of the bodies
        Vector2 ownWorld, otherWorld;
    };
    virtual b2Joint* Tie(b2World& world, const Ends& ends) = 0;
    virtual void Sign(float* values) const {}   // up to five values of its own
    virtual void Follow(b2Joint& tied) {}       // before each step

private:
    b2Joint* tied = nullptr;
    float pull = 0;
    Signature signature{};
};

// Keeps two anchors apart by a rigid rod, or by a rope.
class DistanceJoint : public Joint {
public:
    DistanceJoint() { automaticAnchor = false; }
    float distance = 1;
    bool automaticDistance = true;   // as far as they are apart when it is tied
    bool rope = false;               // may be shorter

protected:
    b2Joint* Tie(b2World& world, const Ends& ends) override;
    void Sign(float* values) const override;
};

// Pulls two anchors to a distance.
class SpringJoint : public Joint {
public:
    SpringJoint() { automaticAnchor = false; }
    float distance = 1;
    bool automaticDistance = true;
    float frequency = 1;   // swings/s
    float damping = 0;     // 1: no swinging

protected:
    b2Joint* Tie(b2World& world, const Ends& ends) override;
    void Sign(float* values) const override;
};

// Holds place and angle towards the other body.
class FixedJoint : public Joint {
public:
    bool automaticAngle = true;   // they stay turned as they are when they are tied
    float angle = 0;              // degrees from the other body's angle to its own, at rest
    float frequency = 0;   // of the swing in angle; 0: stiff
    float damping = 0;

protected:
    b2Joint* Tie(b2World& world, const Ends& ends) override;
    void Sign(float* values) const override;
};

class HingeJoint : public Joint {
public:
    bool limited = false;
    float lowest = 0, highest = 0;   // degrees from the angle at which it is tied
    bool motor = false;
    float motorSpeed = 0;    // degrees/s
    float motorTorque = 0;   // at most

protected:
    b2Joint* Tie(b2World& world, const Ends& ends) override;
    void Sign(float* values) const override;
};

// Pulls its body's anchor to a point of the world.
class TargetJoint : public Joint {
public:
    Vector2 target;
    bool automaticTarget = false;   // stays where the anchor is when it is switched on
    float frequency = 5;
    float damping = 0.7f;
    float maxForce = 10000;

protected:
    b2Joint* Tie(b2World& world, const Ends& ends) override;
    void Sign(float* values) const override;
    void Follow(b2Joint& tied) override;
};
