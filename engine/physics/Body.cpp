/*
 * Settings live in the component's own fields while the body is off; once it is on, reads and
 * writes go through `state` to the Box2D body. Calls that depend on pose, shapes or mass fetch the
 * state with Current(), so pending changes are worked in first. SetPosition and SetAngle move
 * solver and object at once, whereas MoveTo and TurnTo leave a target for the next step. Angles
 * are degrees here and radians in Box2D, so spins are converted at that border.
 */
#include "engine/physics/Body.h"

#include "engine/object/Describe.h"
#include "engine/physics/World.h"
#include "engine/time/Time.h"

DESCRIBE_ENUM(BodyKind, Dynamic, Kinematic, Static)
DESCRIBE(Body, kind, simulated, mass, massFromShapes, gravityScale, linearDamping, angularDamping, freezeX, freezeY,
         freezeRotation, continuous, interpolate, neverSleep, fullKinematicContacts, velocity, angularVelocity)

void Body::OnEnable() { PhysicsWorld::Get().Add(*this); }
void Body::OnDisable() { PhysicsWorld::Get().Remove(*this); }

// Null while the body is off, so callers need a fallback. Velocity() and Asleep() read `state`
// directly and do without the refresh.
BodyState* Body::Current() const {
    if (state) PhysicsWorld::Get().Refresh();
    return state;
}

// While the body is off only the field changes.
void Body::SetKind(BodyKind value) {
    if (kind == value) return;
    kind = value;
    BodyState* now = Current();
    if (!now) return;
    now->solved->SetType(value == BodyKind::Dynamic     ? b2_dynamicBody
                         : value == BodyKind::Kinematic ? b2_kinematicBody
                                                        : b2_staticBody);
    // SetType lets Box2D work out the mass anew from the fixtures, so the mass chosen here has to
    // be put back afterwards by UpdateMass.
    PhysicsWorld::Get().WeighAgain(*now);
    PhysicsWorld::Get().UpdateMass(*now);
}

// The field is written first, so Change and Refresh already see the new value. The solver body is
// switched last, after its colliders were brought up to date.
void Body::SetSimulated(bool on) {
    if (simulated == on) return;
    simulated = on;
    BodyState* now = Current();
    if (!now) return;
    for (ColliderState* collider : now->colliders) PhysicsWorld::Get().Change(*collider);
    PhysicsWorld::Get().Refresh();
    now->solved->SetEnabled(on);
}

// Box2D gives static and kinematic bodies a mass of 0, so the solver is asked just for a dynamic
// body weighed by its shapes. Otherwise, and while off, this is the number last set.
float Body::Mass() const {
    const BodyState* now = massFromShapes ? Current() : nullptr;
    return now && kind == BodyKind::Dynamic ? now->solved->GetMass() : mass;
}

void Body::SetMass(float value) {
    // 0 or -3 becomes 0.0001, which keeps the mass above zero for whatever divides by it.
    mass = std::max(value, 0.0001f);
    massFromShapes = false;
    if (BodyState* now = Current()) PhysicsWorld::Get().UpdateMass(*now);
}

void Body::SetMassFromShapes() {
    massFromShapes = true;
    if (BodyState* now = Current()) PhysicsWorld::Get().UpdateMass(*now);
}

// --- Poses

Vector2 Body::Position() const {
    const BodyState* now = Current();
    return now ? now->now : object->Position().XY();
}

float Body::Angle() const {
    const BodyState* now = Current();
    return now ? now->angle : object->Angle();
}

// The z of the object is kept, as physics knows x and y alone.
void Body::SetPosition(Vector2 position) {
    if (!IsSound(position, *this, "The place")) return;
    if (BodyState* now = Current()) {
        // Both ends of the interpolation get the new place; otherwise the body would be drawn
        // sliding there from its old one.
        now->before = now->now = position;
        PhysicsWorld::Get().Put(*now, position, now->angle);
        // The object gets the angle it is shown at, not the physics angle, so moving an
        // interpolated body doesn't make its drawn rotation jump. SetAngle does the same with the
        // shown place.
        PhysicsWorld::Get().Write(*now, position, now->shownAngle);
        object->PoseChanged();   // bodies below it come along
    } else {
        object->SetPosition({position.x, position.y, object->Position().z});
    }
}

void Body::SetAngle(float degrees) {
    if (!IsSound({degrees, 0}, *this, "The angle")) return;
    if (BodyState* now = Current()) {
        now->angleBefore = now->angle = degrees;
        PhysicsWorld::Get().Put(*now, now->now, degrees);
        PhysicsWorld::Get().Write(*now, now->shown, degrees);
        object->PoseChanged();
    } else {
        object->SetAngle(degrees);
    }
}

Vector2 Body::RenderedPosition() const {
    const BodyState* now = Current();
    if (!now) return object->Position().XY();
    return interpolate ? Lerp(now->before, now->now, (Time::Now() - Time::LastStep()) / Time::FixedStep()) : now->now;
}

float Body::RenderedAngle() const {
    const BodyState* now = Current();
    if (!now) return object->Angle();
    return interpolate ? Lerp(now->angleBefore, now->angle, (Time::Now() - Time::LastStep()) / Time::FixedStep())
                       : now->angle;
}

// Nothing moves yet. A second call before the step replaces the target, and a static or
// switched-off body ignores the request.
void Body::MoveTo(Vector2 position) {
    if (!IsSound(position, *this, "The goal")) return;
    BodyState* now = Current();
    if (!now || kind == BodyKind::Static) return;
    now->moves = true;
    now->target = position;
    // A sleeping body would be left out of the step, so it is woken.
    now->solved->SetAwake(true);
}

// The angle isn't wrapped: from 350 to 10 degrees the body turns back by 340, not on by 20. For 20
// on, ask for 370.
void Body::TurnTo(float degrees) {
    if (!IsSound({degrees, 0}, *this, "The angle")) return;
    BodyState* now = Current();
    if (!now || kind == BodyKind::Static) return;
    now->turns = true;
    now->targetAngle = degrees;
    now->solved->SetAwake(true);
}

// --- Velocities and forces

Vector2 Body::Velocity() const {
    if (!state) return velocity;
    if (kind == BodyKind::Kinematic) {
        // A requested way counts as velocity before the step has run: 0.5 units to go in a step of
        // 0.02 s gives 25 units/s.
        if (state->moves) return (state->target - state->now) / Time::FixedStep();
        if (state->onWay) return state->wayVelocity;
    }
    return FromB2(state->solved->GetLinearVelocity());
}

// While off, the value waits in the field; while on, the field is left alone and the solver holds
// the velocity.
void Body::SetVelocity(Vector2 value) {
    if (!IsSound(value, *this, "The velocity")) return;
    if (state)
        state->solved->SetLinearVelocity(ToB2(value));
    else
        velocity = value;
}

float Body::AngularVelocity() const {
    if (!state) return angularVelocity;
    if (kind == BodyKind::Kinematic) {
        if (state->turns) return (state->targetAngle - state->angle) / Time::FixedStep();
        if (state->onWay) return state->waySpin;
    }
    return state->solved->GetAngularVelocity() * RadToDeg;
}

void Body::SetAngularVelocity(float degrees) {
    if (!IsSound({degrees, 0}, *this, "The spin")) return;
    if (state)
        state->solved->SetAngularVelocity(degrees * DegToRad);
    else
        angularVelocity = degrees;
}

// Adds the part that comes from turning about the centre of mass. The spin has to be in radians
// for this, as only then is distance times spin a speed.
Vector2 Body::VelocityAt(Vector2 point) const {
    return Velocity() + (point - CenterOfMass()).Perpendicular() * (AngularVelocity() * DegToRad);
}

void Body::AddForce(Vector2 force) {
    if (!IsSound(force, *this, "A force")) return;
    if (BodyState* now = Current()) now->solved->ApplyForceToCenter(ToB2(force), true);
}
void Body::AddForceAt(Vector2 force, Vector2 point) {
    // One check covers both vectors, since an infinity or NaN in either one carries into the sum.
    // The final `true` wakes a sleeping body, which would otherwise ignore the force.
    if (!IsSound(force + point, *this, "A force")) return;
    if (BodyState* now = Current()) now->solved->ApplyForce(ToB2(force), ToB2(point), true);
}
void Body::AddImpulse(Vector2 impulse) {
    if (!IsSound(impulse, *this, "An impulse")) return;
    if (BodyState* now = Current()) now->solved->ApplyLinearImpulseToCenter(ToB2(impulse), true);
}
void Body::AddImpulseAt(Vector2 impulse, Vector2 point) {
    if (!IsSound(impulse + point, *this, "An impulse")) return;
    if (BodyState* now = Current()) now->solved->ApplyLinearImpulse(ToB2(impulse), ToB2(point), true);
}
void Body::AddTorque(float torque) {
    if (!IsSound({torque, 0}, *this, "A torque")) return;
    if (BodyState* now = Current()) now->solved->ApplyTorque(torque, true);
}
void Body::AddTurnImpulse(float impulse) {
    if (!IsSound({impulse, 0}, *this, "An impulse")) return;
    if (BodyState* now = Current()) now->solved->ApplyAngularImpulse(impulse, true);
}

Vector2 Body::CenterOfMass() const {
    const BodyState* now = Current();
    return now ? FromB2(now->solved->GetWorldCenter()) : object->Position().XY();
}
float Body::Inertia() const {
    BodyState* now = Current();
    // A mass change may still be waiting, and the stored inertia would be the old one until
    // UpdateMass has run.
    if (now && now->massChanged) PhysicsWorld::Get().UpdateMass(*now);
    return now ? now->inertia : 0;
}

// A body that is off counts as asleep.
bool Body::Asleep() const { return !state || !state->solved->IsAwake(); }
void Body::Wake() {
    if (state) state->solved->SetAwake(true);
}
// Box2D also clears the velocities and the gathered forces of a body put to sleep.
void Body::Sleep() {
    if (state) state->solved->SetAwake(false);
}

std::vector<Ref<Collider>> Body::Colliders() const {
    std::vector<Ref<Collider>> all;
    if (const BodyState* now = Current()) {
        for (const ColliderState* collider : now->colliders) all.emplace_back(collider->collider);
    }
    return all;
}
