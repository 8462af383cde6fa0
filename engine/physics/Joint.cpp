/*
 * Keeps a Box2D joint for each enabled Joint whose bodies are there. TieJoints, before a step,
 * compares the values of a joint with the signature it was tied with and builds it anew through
 * Tie when they differ; Follow then hands over what may change without that. BreakJoints, after
 * the step, reads the force and destroys joints pulled too hard. The solver's joint is owned here
 * and goes through Untie.
 */
#include "engine/physics/Joint.h"

#include "engine/object/Describe.h"
#include "engine/physics/World.h"

DESCRIBE(Joint, connected, anchor, connectedAnchor, automaticAnchor, joinedCollide, breakForce)
DESCRIBE_FROM(DistanceJoint, Joint, distance, automaticDistance, rope)
DESCRIBE_FROM(SpringJoint, Joint, distance, automaticDistance, frequency, damping)
DESCRIBE_FROM(FixedJoint, Joint, automaticAngle, angle, frequency, damping)
DESCRIBE_FROM(HingeJoint, Joint, limited, lowest, highest, motor, motorSpeed, motorTorque)
DESCRIBE_FROM(TargetJoint, Joint, target, automaticTarget, frequency, damping, maxForce)

void Joint::OnEnable() { PhysicsWorld::Get().joints.push_back(this); }

// `joints` holds plain pointers, so a joint has to leave it before it is gone; Untie frees the
// solver's side.
void Joint::OnDisable() {
    PhysicsWorld::Get().Untie(*this);
    std::erase(PhysicsWorld::Get().joints, this);
}

// May be called on a joint that isn't tied; then only `pull` is cleared. Body B is the joint's own
// one, as each Tie sets it, and is read before DestroyJoint frees the joint.
void PhysicsWorld::Untie(Joint& joint) {
    joint.pull = 0;
    if (!joint.tied) return;
    b2Body* body = joint.tied->GetBodyB();
    bool apart = !joint.tied->GetCollideConnected();
    solver.DestroyJoint(joint.tied);
    joint.tied = nullptr;
    // What it kept from touching each other may lie in each other already.
    for (b2Fixture* fixture = apart ? body->GetFixtureList() : nullptr; fixture; fixture = fixture->GetNext()) fixture->Refilter();
}

void PhysicsWorld::TieJoints() {
    for (Joint* joint : joints) {
        BodyState* own = BodyFor(*joint->object);
        BodyState* other = joint->connected ? joint->connected->state : nullptr;
        // Without `connected` the other end is the ground, which is fine. A connected body that is
        // missing or not simulated isn't, nor is a joint from a body to itself.
        if (!own || !own->body->simulated || own == other ||
            (joint->connected && (!other || !other->body->simulated))) {
            Untie(*joint);   // until both are there
            continue;
        }
        // Seven shared values, then up to five from Sign at index 7, which makes twelve; unused
        // ones stay 0. `breakForce` is left out because BreakJoints reads it directly.
        Joint::Signature signature{joint->anchor.x,
                                   joint->anchor.y,
                                   joint->connectedAnchor.x,
                                   joint->connectedAnchor.y,
                                   joint->automaticAnchor ? 1.0f : 0.0f,
                                   joint->joinedCollide ? 1.0f : 0.0f,
                                   static_cast<float>(joint->connected.Id())};
        joint->Sign(signature.data() + 7);
        if (!joint->tied || signature != joint->signature) {
            Untie(*joint);
            joint->signature = signature;
            Joint::Ends ends;
            ends.own = own->solved;
            ends.other = other ? other->solved : ground;
            // From the object's space to the world and into the body's frame, then back to the
            // world through the solver's body, so that both forms of the anchor mean the same
            // point.
            ends.ownAnchor = FromB2(own->Frame(joint->object->PointToWorld(joint->anchor)));
            ends.ownWorld = FromB2(ends.own->GetWorldPoint(ToB2(ends.ownAnchor)));
            if (joint->automaticAnchor)
                ends.otherAnchor = FromB2(ends.other->GetLocalPoint(ToB2(ends.ownWorld)));
            else if (other)
                ends.otherAnchor = FromB2(other->Frame(other->object->PointToWorld(joint->connectedAnchor)));
            else
                ends.otherAnchor = joint->connectedAnchor;
            ends.otherWorld = FromB2(ends.other->GetWorldPoint(ToB2(ends.otherAnchor)));
            joint->tied = joint->Tie(solver, ends);
        }
        // Also right after tying, since a TargetJoint is tied with its anchor as target and gets
        // the real one here.
        joint->Follow(*joint->tied);
    }
}

// `seconds` is the length of the step just made and must not be 0. The solver keeps impulses, so
// they are divided by it: an impulse of 2 in a step of 0.02 s is a force of 100.
void PhysicsWorld::BreakJoints(float seconds) {
    std::vector<Joint*> broken;
    for (Joint* joint : joints) {
        if (!joint->tied) continue;
        joint->pull = joint->tied->GetReactionForce(1 / seconds).Length();
        // A pull equal to `breakForce` still holds, and the default of Infinity can't be exceeded.
        if (joint->pull > joint->breakForce) broken.push_back(joint);
    }
    // In a loop of its own, because OnDisable erases the joint from `joints`.
    for (Joint* joint : broken) {
        joint->SetEnabled(false);
        Destroy(Ref<Component>(joint));
    }
}

namespace {

// Own body as B, other one as A: Box2D measures a joint's angle as B minus A, so angles count from
// the other body to the own one. Untie relies on this order too.
template <class Def>
void Join(Def& def, const b2Vec2& ownAnchor, const b2Vec2& otherAnchor, b2Body* own, b2Body* other, bool collide) {
    def.bodyA = other;
    def.bodyB = own;
    def.localAnchorA = otherAnchor;
    def.localAnchorB = ownAnchor;
    def.collideConnected = collide;
}

}

b2Joint* DistanceJoint::Tie(b2World& world, const Ends& ends) {
    b2DistanceJointDef def;
    Join(def, ToB2(ends.ownAnchor), ToB2(ends.otherAnchor), ends.own, ends.other, joinedCollide);
    // Writes the measured value into the public field, so the game can read it.
    if (automaticDistance) distance = Distance(ends.ownWorld, ends.otherWorld);
    // A rod has the same least and greatest length, a rope only a greatest: with distance 3 the
    // rod keeps 3 to 3, the rope 0 to 3. The floor keeps the length above 0.
    def.length = def.maxLength = std::max(distance, 0.005f);
    def.minLength = rope ? 0 : def.length;
    return world.CreateJoint(&def);
}

void DistanceJoint::Sign(float* values) const {
    // Tie itself changes an automatic `distance`. Signed as it is, a 1 that became 3 would look
    // like a change and tie the joint again at the next step; -1 stays the same.
    values[0] = automaticDistance ? -1 : distance;
    values[1] = rope;
}

b2Joint* SpringJoint::Tie(b2World& world, const Ends& ends) {
    b2DistanceJointDef def;
    Join(def, ToB2(ends.ownAnchor), ToB2(ends.otherAnchor), ends.own, ends.other, joinedCollide);
    if (automaticDistance) distance = Distance(ends.ownWorld, ends.otherWorld);
    def.length = std::max(distance, 0.005f);
    // Limits this wide leave the length to the spring alone.
    def.minLength = 0;
    def.maxLength = 1e6f;
    // Turns swings per second into a stiffness that suits the masses of both bodies. A frequency
    // of 0 would give no pull at all, hence the floor.
    b2LinearStiffness(def.stiffness, def.damping, std::max(frequency, 0.01f), damping, def.bodyA, def.bodyB);
    return world.CreateJoint(&def);
}

void SpringJoint::Sign(float* values) const {
    values[0] = automaticDistance ? -1 : distance;
    values[1] = frequency;
    values[2] = damping;
}

b2Joint* FixedJoint::Tie(b2World& world, const Ends& ends) {
    b2WeldJointDef def;
    Join(def, ToB2(ends.ownAnchor), ToB2(ends.otherAnchor), ends.own, ends.other, joinedCollide);
    // The turn between the bodies now, which an automatic angle keeps. With own 370, other 0 and
    // `angle` 20 the shortest way is 10, which gives 380: the same as 20, without unwinding a full
    // turn.
    def.referenceAngle = ends.own->GetAngle() - ends.other->GetAngle();
    // The nearest turn with that angle: a body may have turned round several times.
    if (!automaticAngle) def.referenceAngle += DeltaAngle(def.referenceAngle * RadToDeg, angle) * DegToRad;
    // Otherwise the stiffness stays 0, which a weld joint takes as rigid.
    if (frequency > 0) b2AngularStiffness(def.stiffness, def.damping, frequency, damping, def.bodyA, def.bodyB);
    return world.CreateJoint(&def);
}

void FixedJoint::Sign(float* values) const {
    values[0] = frequency;
    values[1] = damping;
    // A constant while the angle is automatic, so that a change of the unused `angle` doesn't tie
    // it anew.
    values[2] = automaticAngle ? 1000 : angle;
}

b2Joint* HingeJoint::Tie(b2World& world, const Ends& ends) {
    b2RevoluteJointDef def;
    Join(def, ToB2(ends.ownAnchor), ToB2(ends.otherAnchor), ends.own, ends.other, joinedCollide);
    // Makes the present turn the zero from which the limits count.
    def.referenceAngle = ends.own->GetAngle() - ends.other->GetAngle();
    def.enableLimit = limited;
    // Limits given the wrong way round are put in order: 30 and -30 become -30 to 30.
    def.lowerAngle = std::min(lowest, highest) * DegToRad;
    def.upperAngle = std::max(lowest, highest) * DegToRad;
    def.enableMotor = motor;
    def.motorSpeed = motorSpeed * DegToRad;
    def.maxMotorTorque = motorTorque;
    return world.CreateJoint(&def);
}

void HingeJoint::Sign(float* values) const {
    // Values that are switched off are signed as constants, so changing them then costs no new
    // joint. Off gives 0 and -1, which differs from limits of 0 and 0.
    values[0] = limited ? lowest : 0;
    values[1] = limited ? highest : -1;
    values[2] = motor ? motorSpeed : 0;
    values[3] = motor ? motorTorque : -1;
}

// A mouse joint takes its anchor from the target it is created with, so it starts at the anchor's
// own place and is pulled only once Follow sets the real target. Join doesn't fit, as this
// definition has no local anchors.
b2Joint* TargetJoint::Tie(b2World& world, const Ends& ends) {
    if (automaticTarget) target = ends.ownWorld;
    b2MouseJointDef def;
    def.bodyA = ends.other;
    def.bodyB = ends.own;
    def.collideConnected = true;
    def.target = ToB2(ends.ownWorld);   // the point of the body that is pulled
    def.maxForce = maxForce;
    b2LinearStiffness(def.stiffness, def.damping, std::max(frequency, 0.01f), damping, def.bodyA, def.bodyB);
    return world.CreateJoint(&def);
}

// `target` is missing on purpose: Follow passes it on before each step, so moving it needs no new
// joint.
void TargetJoint::Sign(float* values) const {
    values[0] = frequency;
    values[1] = damping;
    values[2] = maxForce;
}

// The cast holds because Tie above creates nothing but mouse joints.
void TargetJoint::Follow(b2Joint& tied) { static_cast<b2MouseJoint&>(tied).SetTarget(ToB2(target)); }
