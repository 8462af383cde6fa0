#pragma once

#include <span>

#include "engine/object/Component.h"
#include "engine/physics/Physics.h"

struct BodyState;

enum class BodyKind : uint8_t {
    Dynamic,     // moved by forces, gravity and whatever it meets
    Kinematic,   // moved by its velocity and by requests alone; pushes others and is not pushed
    Static
};

// Makes an object a rigid body, with all colliders on it and below it (down to the next body). Where the object stands
// and where the body is are one: writing either moves both at once. A body moves apart from its parent, but moving the
// parent takes it along.
class Body : public Component {
public:
    static constexpr bool OnlyOne = true;

    // These count from the next step on.
    float gravityScale = 1;
    float linearDamping = 0, angularDamping = 0.05f;   // 1/s
    bool freezeX = false, freezeY = false, freezeRotation = false;
    bool continuous = false;   // meets other fast bodies on the way too, not only the still world
    bool interpolate = true;   // is drawn between its last two steps
    bool neverSleep = false;
    bool fullKinematicContacts = false;   // kinematic: touches static and other kinematic ones as well

    BodyKind Kind() const { return kind; }
    void SetKind(BodyKind value);
    bool Simulated() const { return simulated; }
    void SetSimulated(bool on);   // off: it stands still, and nothing touches or finds its colliders
    float Mass() const;
    void SetMass(float value);   // at least 0.0001; its shapes only say how it is spread
    void SetMassFromShapes();    // from now on density times area

    // The physics pose: where the body was after the last step, or where it was put since.
    Vector2 Position() const;
    void SetPosition(Vector2 position);   // at once; nothing on the way is touched
    float Angle() const;                  // degrees, not wrapped
    void SetAngle(float degrees);
    // Where it is drawn in this frame.
    Vector2 RenderedPosition() const;
    float RenderedAngle() const;

    // Requests for the next step: it travels there and is stopped by what is in the way. Its own velocity neither
    // hinders this nor is changed by it.
    void MoveTo(Vector2 position);
    void TurnTo(float degrees);

    Vector2 Velocity() const;   // of a kinematic body on a requested way too
    void SetVelocity(Vector2 velocity);
    float AngularVelocity() const;   // degrees/s
    void SetAngularVelocity(float degrees);
    Vector2 VelocityAt(Vector2 worldPoint) const;

    // Forces last one step; given between steps, they add up until the next one. Impulses change the velocity at once.
    void AddForce(Vector2 force);
    void AddForceAt(Vector2 force, Vector2 worldPoint);
    void AddImpulse(Vector2 impulse);
    void AddImpulseAt(Vector2 impulse, Vector2 worldPoint);
    void AddTorque(float torque);
    void AddTurnImpulse(float impulse);

    Vector2 CenterOfMass() const;   // in the world
    float Inertia() const;   // about the centre of mass
    bool Asleep() const;
    void Wake();
    void Sleep();

    std::vector<Ref<Collider>> Colliders() const;
    // Moves its solid colliders along a way: what they would meet by the layer table and the ignored pairs, without the
    // body itself. Nearest first.
    int Cast(Vector2 direction, float distance, std::span<RayHit> hits) const;
    RayHit Cast(Vector2 direction, float distance) const;

    void OnEnable();
    void OnDisable();

private:
    friend struct PhysicsWorld;

    BodyKind kind = BodyKind::Dynamic;
    bool simulated = true;
    float mass = 1;
    bool massFromShapes = false;
    Vector2 velocity;   // until it is on; then the solver has them
    float angularVelocity = 0;

    BodyState* state = nullptr;   // while it is on
    BodyState* Current() const;   // the same, up to date with its object
};
