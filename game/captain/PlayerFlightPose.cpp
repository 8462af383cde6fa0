/*
 * Bends a skeleton on top of its animation, according to how its owner moves. Tick smooths the
 * measured velocity into a weight, two angles, an acceleration and a turn. The skeleton's
 * callbacks turn these into bone offsets: BeforeApply takes off the last ones, AfterLocalPose
 * moves head, torso and legs, and AfterWorldPose tilts the hips. Enable hooks the callbacks in and
 * Disable must unhook them before this object goes, which the destructor sees to.
 */
#include "game/captain/PlayerFlightPose.h"

#include "engine/animation/Skeleton.h"
#include "engine/object/Object.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/PlayerStateMenager.h"

// --- Bones

void PlayerFlightPose::BoneOffset::Rotate(float value) {
    if (!bone) return;
    bone->local.rotation += value;
    rotation += value;
}

void PlayerFlightPose::BoneOffset::Stretch(float factor) {
    if (!bone) return;
    // Factors multiply up, so that Remove can divide them out in one go.
    bone->local.scaleY *= factor;
    stretch *= factor;
}

// Must run before the animation writes the bones anew, or the old share would be taken from a
// fresh pose. A second call changes nothing.
void PlayerFlightPose::BoneOffset::Remove() {
    if (bone) {
        bone->local.rotation -= rotation;
        bone->local.scaleY /= stretch;
    }
    rotation = 0;
    stretch = 1;
}

PlayerFlightPose::PlayerFlightPose(CharacterAnimationController& controller, Ref<PlayerStateMenager> state, Ref<Skeleton> skeleton)
    : owner(controller), playerState(state), renderer(skeleton) {}

void PlayerFlightPose::CacheBones() {
    // Assigning a new offset also forgets what was added: after a rebuild those amounts belong to
    // bones that are no longer used.
    auto bind = [this](BoneOffset& offset, const char* name) { offset = {renderer ? renderer->FindBone(name) : nullptr}; };
    bind(hips, "hips");
    bind(head, "head");
    bind(torso, "body");
    bind(leftFoot, "leg_far");
    bind(rightFoot, "leg_near");
    Reset();
}

void PlayerFlightPose::Enable() {
    // A second Enable would otherwise add each callback twice.
    if (subscribed || !renderer) return;
    CacheBones();
    renderer->beforeAnimation.Add(this, &PlayerFlightPose::BeforeApply);
    renderer->afterLocalPose.Add(this, &PlayerFlightPose::AfterLocalPose);
    renderer->afterWorldPose.Add(this, &PlayerFlightPose::AfterWorldPose);
    renderer->rebuilt.Add(this, &PlayerFlightPose::CacheBones);
    subscribed = true;
}

void PlayerFlightPose::Disable() {
    if (!std::exchange(subscribed, false) || !renderer) return;
    // The flag is already cleared, so IsActive is false here and this both frees the bones and
    // resets the motion.
    BeforeApply();
    renderer->beforeAnimation.Remove(this, &PlayerFlightPose::BeforeApply);
    renderer->afterLocalPose.Remove(this, &PlayerFlightPose::AfterLocalPose);
    renderer->afterWorldPose.Remove(this, &PlayerFlightPose::AfterWorldPose);
    renderer->rebuilt.Remove(this, &PlayerFlightPose::CacheBones);
}

// Leaves the bones alone; what was added to them comes off in BeforeApply.
void PlayerFlightPose::Reset() {
    sampled = false;
    velocity = velocityReference = {};
    bodyAngle = headAngle = 90;
    bodyAngleReference = headAngleReference = 0;
    weight = weightReference = acceleration = accelerationReference = turn = turnReference = 0;
}

bool PlayerFlightPose::IsActive() const {
    return subscribed && hips.bone && head.bone && owner.AllowsSoftFlight() && playerState && playerState->isPlayer &&
           playerState->ActiveAndEnabled() && playerState->CurrentState() == playerState->IdleState.get();
}

// --- Where he leans

void PlayerFlightPose::Tick(Vector2 measuredVelocity, float minSpeed, float fullSpeed, float deltaTime) {
    if (!IsActive()) return Reset();
    if (deltaTime <= 0) return;
    constexpr float Jump = 5;   // world units in a frame: he was put elsewhere
    Vector2 position = owner.object->Position().XY();
    bool elsewhere = sampled && (deltaTime > 0.2f || (position - previousPosition).LengthSquared() > Jump * Jump);
    // Stored before the return, so the next frame measures from the new place and not across the
    // jump again.
    previousPosition = position;
    if (elsewhere) return Reset();

    float step = std::min(deltaTime, 0.05f), speedBefore = velocity.Length();
    velocity = SmoothDamp(velocity, ClampLength(measuredVelocity, 100), velocityReference, 0.065f, step);
    // Keeps the divisor below at 0.1 or more, even if both speeds are equal.
    float speed = velocity.Length(), full = std::max(fullSpeed, minSpeed + 0.1f);
    // With speeds of 2 and 10, flying at 6 aims at half the weight.
    weight = SmoothDamp(weight, SmoothStep(0, 1, (speed - minSpeed) / (full - minSpeed)), weightReference, 0.1f, step);
    // Gaining 0.45 units/s in 0.02 s is 22.5 units/s², which gives 0.5. The first step has no
    // earlier speed to compare and gives 0.
    float faster = sampled ? Clamp((speed - speedBefore) / step / 45, -1, 1) : 0;
    acceleration = SmoothDamp(acceleration, faster, accelerationReference, 0.1f, step);

    float ahead = 0;
    if (speed > std::max(minSpeed, 0.5f)) {
        // Head first, but who sinks straight down stays upright.
        float way = AngleOf(velocity + Vector2(0, 2 * std::max(-velocity.y - std::fabs(velocity.x), 0.0f)));
        // Sinking at (0, -5) is turned into (0, 5), which is upright. DeltaAngle takes the short
        // way round, from 170 to -170 by +20, and the shorter smoothing time lets the head arrive
        // before the body.
        headAngle = SmoothDamp(headAngle, headAngle + DeltaAngle(headAngle, way), headAngleReference, 0.07f, step, 1080);
        bodyAngle = SmoothDamp(bodyAngle, bodyAngle + DeltaAngle(bodyAngle, way), bodyAngleReference, 0.14f, step, 720);
        ahead = Clamp(DeltaAngle(bodyAngle, way) / 90, -1, 1);
    } else if (weight < 0.01f) {
        // Upright again only once the pose has faded out, so the jump isn't seen.
        bodyAngle = headAngle = 90;
        bodyAngleReference = headAngleReference = 0;
    }
    turn = SmoothDamp(turn, ahead, turnReference, 0.12f, step);
    sampled = true;
}

// --- The bones, in each pass of the animation

void PlayerFlightPose::BeforeApply() {
    // Comes before the check, since the bones must be freed even when the pose has just become
    // inactive.
    for (BoneOffset* one : {&hips, &head, &torso, &leftFoot, &rightFoot}) one->Remove();
    if (!IsActive()) Reset();
}

void PlayerFlightPose::AfterLocalPose() {
    float bend = weight * owner.softPlayerFlightStrength;
    if (weight < 0.001f || !IsActive()) return;
    float side = renderer->object->Right().x < 0 ? -1.0f : 1.0f;   // -1: he is turned to the left
    // The head turns by its lead over the body, at most 18 degrees, mirrored when he faces left.
    head.Rotate(bend * side * Clamp(DeltaAngle(bodyAngle, headAngle), -18, 18));
    torso.Stretch(1 + bend * std::max(acceleration, 0.0f) * 0.04f);
    // Braking brings the legs forward, a turn spreads them.
    float forward = -26 * acceleration, spread = 16 * std::fabs(turn);
    // At full bend, braking hard in a half turn gives 26 + 8 = 34 degrees here and 26 - 8 = 18 for
    // the other leg.
    leftFoot.Rotate(bend * (forward + spread));
    rightFoot.Rotate(bend * (forward - spread));
}

void PlayerFlightPose::AfterWorldPose() {
    if (weight < 0.001f || !IsActive()) return;
    // The line from hips to head shows how the animation already leans, so only the difference to
    // the wanted angle is added.
    Vector2 axis = head.bone->position - hips.bone->position;
    if (axis.Length() < 0.01f) return;
    Vector2 wanted = renderer->object->DirectionToLocal(Vector2(std::cos(bodyAngle * DegToRad), std::sin(bodyAngle * DegToRad))).XY();
    float lean = SignedAngle(axis, wanted);
    // A lean of 40 degrees at half weight and strength 1 turns the hips by 20; a flipped skeleton
    // needs the opposite sign.
    hips.Rotate((renderer->flipX ? -lean : lean) * weight * owner.softPlayerFlightStrength);
}
