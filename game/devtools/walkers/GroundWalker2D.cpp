/*
 * Sets up a walker from its body and feet, runs the fixed order of its physics step, and puts it
 * back or lets go of its feet on request. Update only gathers input; PhysicsStep uses it, going
 * from fresh contacts to the hold of planted feet, then a jump, the free feet, the body and last
 * the gait. The legs' planted, stepping and rescue states link these stages, and rescue comes
 * before stepping. Nothing moves until OnCreate has accepted the set-up and set the ready flag.
 */
#include "game/devtools/walkers/GroundWalker2D.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/time/Time.h"
#include "game/devtools/walkers/FacingFlip2D.h"
#include "game/devtools/walkers/GroundFoot2D.h"
#include "game/devtools/walkers/WalkerMaths.h"

DESCRIBE(GroundWalker2D::Leg, name, foot, hipLocal, restX, gaitGroup)
DESCRIBE(GroundWalker2D, rigGeometryScale, rigForceScale, legs, groundMask, keyboardControl, walkSpeed, bodyHeight, maxLegReach, stepHeight,
         stepThreshold, maxStepUp, minGroundNormalY, enableObstacleClimbing, obstacleLookAhead, footClearance, bodyClimbLead,
         climbSpeedMultiplier, climbStepSeconds, climbMinRise, minimumClimbSupports, obstacleScanInterval, extendUnsupportedFeet,
         unsupportedExtension, unsupportedLoweringSpeed, supportTiltInfluence, maxBodyTilt, bodyTiltSmoothTime, minimumSupportSpan, bodyMass,
         gravityScale, bodyPositionGainX, bodyVelocityGainX, bodyPositionGainY, bodyVelocityGainY, footMass, footPositionGain, footVelocityGain,
         maxFootForce, pinFrequency, pinMaxForce, contactGrace, jumpVelocity, jumpLockSeconds, enableFootRecovery, stuckDetectSeconds,
         stuckTargetError, stuckProgressSpeed, rescueBackOff, rescueLift, allowFootObstacleIgnore, ghostTimeout, allowSafeFootReset,
         emergencyReachFactor, rescueSkin, replantDelay, logRecovery)

// --- Set-up -----------------------------------------------------------------------------------------------------------

void GroundWalker2D::OnCreate() {
    // With a wrong set-up the ready flag stays false, so the step, the reset and the release of
    // feet return at once even if they are called.
    if (const std::string wrong = WhatIsWrong(); !wrong.empty()) {
        Log::Error("[Walker Lab] " + wrong, this);
        SetEnabled(false);
        return;
    }
    KeepInBounds();
    // The body comes before the feet, since SetUpFoot needs its collider to switch off collisions
    // with it.
    SetUpBody();
    for (Leg& leg : legs) SetUpFoot(leg);
    smoothedTilt = body->Angle();
    spawnPosition = body->Position();
    targetX = spawnPosition.x;
    ready = true;
}

std::string GroundWalker2D::WhatIsWrong() const {
    if (legs.size() != 2 && legs.size() != 4) return "Assign exactly 2 (mech) or 4 (crab) distinct feet.";
    for (size_t i = 0; i < legs.size(); ++i) {
        if (!legs[i].foot) return "Missing foot reference at index " + std::to_string(i);
        for (size_t earlier = 0; earlier < i; ++earlier) {
            if (legs[earlier].foot == legs[i].foot) return "Duplicate foot reference.";
        }
    }
    // Only group 0 is counted: of four legs, two in it give 2 * 2 = 4 and pass, three give 6 and
    // fail.
    if (CountLegs([](const Leg& leg) { return leg.gaitGroup == 0; }) * 2 != LegCount())
        return "Each gait group must contain half of the assigned legs.";
    return "";
}

// Lengths pass through U and so grow with the rig: at a geometry scale of 2 the least body height
// is 0.4. Angles, times and factors keep their plain limits, and so does the support span.
void GroundWalker2D::KeepInBounds() {
    SetWalkSpeed(walkSpeed);
    bodyHeight = std::max(bodyHeight, U(0.2f));
    maxLegReach = std::max(maxLegReach, U(0.2f));
    maxStepUp = std::max(maxStepUp, U(0.05f));
    footClearance = Clamp(footClearance, U(0.1f), U(0.6f));
    minimumClimbSupports = Clamp(minimumClimbSupports, 1, 3);
    supportTiltInfluence = Clamp01(supportTiltInfluence);
    maxBodyTilt = Clamp(maxBodyTilt, 0, 60);
    bodyTiltSmoothTime = std::max(bodyTiltSmoothTime, 0.02f);
    minimumSupportSpan = std::max(minimumSupportSpan, 0.05f);
    stuckDetectSeconds = std::max(stuckDetectSeconds, 0.04f);
    ghostTimeout = std::max(ghostTimeout, 0.08f);
    // The factor stays above 1, so a leg at just its full reach starts no rescue. With the
    // defaults one starts beyond 1.88 * 1.04, about 1.96.
    emergencyReachFactor = Clamp(emergencyReachFactor, 1.01f, 1.15f);
    rescueSkin = Clamp(rescueSkin, U(0.005f), U(0.06f));
}

namespace {

void MakeDynamic(Body& body, float mass, float gravity) {
    body.SetKind(BodyKind::Dynamic);
    body.SetMass(mass);
    body.gravityScale = gravity;
    body.linearDamping = body.angularDamping = 0;
    body.freezeX = body.freezeY = body.freezeRotation = false;
    body.continuous = body.interpolate = body.neverSleep = true;
}

}

void GroundWalker2D::SetUpBody() {
    body = object->Get<::Body>();
    bodyCollider = object->Get<Collider>();
    MakeDynamic(*body, bodyMass, gravityScale);
    groundFilter = ContactFilter(groundMask, false);
}

void GroundWalker2D::SetUpFoot(Leg& leg) {
    // Clears only the LegState part of the leg. The name, foot, hip, rest place and gait group
    // belong to Leg itself and are kept.
    static_cast<LegState&>(leg) = {};
    GroundFoot2D& foot = *leg.foot;
    // Feet get no gravity of their own, so a free one doesn't drop by its weight.
    MakeDynamic(*foot.Body(), footMass, 0);
    foot.Body()->freezeRotation = true;

    leg.pin = foot.object->GetOrAdd<TargetJoint>();
    leg.pin->SetEnabled(false);
    leg.pin->automaticTarget = false;
    leg.pin->anchor = {};
    leg.pin->frequency = pinFrequency;
    leg.pin->damping = 1;
    leg.pin->maxForce = pinMaxForce;

    Physics::Ignore(*foot.FootCollider(), *bodyCollider);
    for (const Leg& earlier : legs) {
        // Stopping at the leg itself handles each pair of feet once: four legs make 0 + 1 + 2 + 3
        // = 6 pairs.
        if (&earlier == &leg) break;
        Physics::Ignore(*foot.FootCollider(), *earlier.foot->FootCollider());
    }
}

// --- The physics step -------------------------------------------------------------------------------------------------

void GroundWalker2D::Update() {
    if (!ready) return;
    moveInput = keyboardControl ? WalkerInput::Horizontal() : externalMoveInput;
    if (!keyboardControl) return;
    // The press is kept until a physics step takes it, as a frame may pass without one.
    if (WalkerInput::JumpPressed()) jumpQueued = true;
    if (WalkerInput::ResetPressed()) ResetToSpawn();
}

void GroundWalker2D::PhysicsStep() {
    if (!ready) return;
    const float dt = Time::Delta();
    for (float* timer : {&scanTimer, &airLock, &groupCooldown}) *timer = std::max(0.0f, *timer - dt);
    timeNow += dt;

    // All feet refresh before any binding is updated, so that every later stage works on contacts
    // of the same step.
    for (Leg& leg : legs) leg.foot->Refresh(*this);
    for (Leg& leg : legs) UpdateBinding(leg, dt);
    // Counted before the feet move on, so each free foot is told the same number, whatever the
    // legs before it did in the loop.
    int supportBeforeFeet = PinnedCount();
    // The queued jump is used up even when it can't happen; a press in the air isn't saved for the
    // landing.
    if (std::exchange(jumpQueued, false) && supportBeforeFeet > 0 && airLock <= 0) {
        LeaveGround();
        supportBeforeFeet = 0;
    }
    for (Leg& leg : legs) {
        const bool free = leg.rescue.phase == FootRescuePhase::None;
        if (enableFootRecovery && free && ReachOf(leg) > maxLegReach * emergencyReachFactor) StartFootRescue(leg, nullptr, {});
        // The phase is read again here, so a rescue begun on the line above already gets its first
        // update in this step.
        if (leg.rescue.phase != FootRescuePhase::None) UpdateFootRescue(leg, dt);
        else if (leg.stepping) UpdateStep(leg, dt);
        else if (!leg.planted) RecoverFoot(leg, supportBeforeFeet, dt);
    }
    // Must be settled after the feet and before DriveBody, which chooses between ground and air by
    // it.
    grounded = PinnedCount() > 0 && airLock <= 0;
    DriveBody(dt);
    UpdateGait();
}

void GroundWalker2D::LeaveGround() {
    for (Leg& leg : legs) {
        Unpin(leg);
        leg.stepping = false;
        leg.foot->ClearContact();
    }
    const float rising = body->Velocity().y;
    // A rise is kept and a fall is cancelled first. With a jump velocity of 5.6, a body rising at
    // 2 leaves at 7.6, and one falling at 3 gets a change of 8.6 and also leaves at 5.6.
    body->AddImpulse({0, bodyMass * (std::max(rising, 0.0f) + jumpVelocity - rising)});
    airLock = jumpLockSeconds;
}

// --- Starting anew ----------------------------------------------------------------------------------------------------

void GroundWalker2D::ResetToSpawn() {
    if (!ready) return;
    for (Leg& leg : legs) {
        // Has to come before the rescue state is wiped, because that state holds the record of the
        // collider the foot is ignoring.
        ReleaseRecoveryOnShutdown(leg);
        leg.rescue = {};
        Unpin(leg);
        leg.stepping = leg.highStep = leg.recoveryInitialized = false;
        leg.retryAfter = 0;
        leg.foot->ClearContact();
    }
    body->SetPosition(spawnPosition);
    body->SetAngle(0);
    body->SetVelocity({});
    body->SetAngularVelocity(0);
    smoothedTilt = tiltVelocity = 0;
    for (Leg& leg : legs) {
        constexpr float Above = 0.005f;
        const float x = spawnPosition.x + leg.restX, radius = leg.foot->Radius();
        // Without ground in reach the foot hangs with its underside a body height below the spawn
        // point, plus a small gap.
        Vector2 place(x, spawnPosition.y + radius - bodyHeight + U(Above));
        if (RayHit hit; GroundRay(x, hit)) {
            const Vector2 onGround = hit.point + hit.normal * (radius + U(Above));
            // The hip offset needs no rotation here, as the body has just been set upright.
            if (Distance(onGround, spawnPosition + leg.hipLocal) <= maxLegReach) place = onGround;
        }
        leg.foot->Body()->SetPosition(place);
        leg.foot->Body()->SetVelocity({});
        leg.foot->Body()->SetAngularVelocity(0);
    }
    // The clock starts again at 0, so times measured on it, such as retryAfter and those in the
    // rescue state, had to be cleared above; old ones would lie far in the future.
    scanTimer = timeNow = groupCooldown = 0;
    targetX = spawnPosition.x;
    airLock = 0.04f;
    // Far enough back that ClimbedLately is false at once: 0 - (-100) is not below 2.
    lastClimbTime = -100;
    jumpQueued = grounded = false;
    if (Ref<FacingFlip2D> facing = object->Get<FacingFlip2D>()) facing->ResetFacing();
}

void GroundWalker2D::OnDisable() {
    for (Leg& leg : legs) {
        // OnCreate also disables a walker that lacks a foot, so a leg may have none here.
        if (!leg.foot) continue;
        ReleaseRecoveryOnShutdown(leg);
        Unpin(leg);
        leg.stepping = leg.highStep = false;
    }
}

// Refuses while the foot is in a rescue, whose phases would otherwise lose their state midway. The
// foot can't plant again for at least 0.04 seconds, even if a shorter or negative delay is asked
// for.
bool GroundWalker2D::ReleaseFoot(int index, float reacquireDelay) {
    if (!ready || index < 0 || index >= LegCount()) return false;
    Leg& leg = legs[static_cast<size_t>(index)];
    if (leg.rescue.phase != FootRescuePhase::None) return false;
    Unpin(leg);
    leg.stepping = leg.highStep = leg.recoveryInitialized = false;
    leg.rescue.blockPinUntil = timeNow + std::max(reacquireDelay, 0.04f);
    leg.foot->ClearContact();
    return true;
}

// --- How it goes ------------------------------------------------------------------------------------------------------

int GroundWalker2D::CountLegs(bool (*which)(const Leg&)) const { return static_cast<int>(std::ranges::count_if(legs, which)); }
int GroundWalker2D::PinnedCount() const { return CountLegs([](const Leg& leg) { return leg.planted; }); }
int GroundWalker2D::SwingCount() const { return CountLegs([](const Leg& leg) { return leg.stepping; }); }
bool GroundWalker2D::IsClimbing() const { return CountLegs([](const Leg& leg) { return leg.stepping && leg.highStep; }) > 0; }
int GroundWalker2D::IgnoredPairCount() const { return CountLegs([](const Leg& leg) { return leg.rescue.ownsIgnore; }); }
int GroundWalker2D::ActiveRecoveryCount() const {
    return CountLegs([](const Leg& leg) { return leg.rescue.phase != FootRescuePhase::None; });
}

// The point is written even when the answer is false, so callers must look at the result first.
bool GroundWalker2D::ClimbedLately(Vector2& where) const {
    where = lastClimbPoint;
    return timeNow - lastClimbTime < 2;
}

Vector2 GroundWalker2D::PhysicsPoint(Vector2 local) const { return body->Position() + Rotate(local, body->Angle()); }
float GroundWalker2D::ReachOf(const Leg& leg) const { return Distance(HipOf(leg), leg.foot->Body()->Position()); }

// Leaves out triggers, layers outside the mask and all that belongs to the walker itself.
// Colliders are also compared by the body that carries them, so a second collider on the walker's
// body or a foot doesn't pass as ground. One without a body can still be ground.
bool GroundWalker2D::IsGround(const Ref<Collider>& collider) const {
    if (!collider || collider->Trigger() || collider == bodyCollider || !groundMask.Has(collider->object->layer)) return false;
    const Ref<::Body> carrier = collider->GetBody();
    if (carrier && carrier == body) return false;
    return std::ranges::none_of(legs, [&](const Leg& leg) {
        return collider == leg.foot->FootCollider() || (carrier && carrier == leg.foot->Body());
    });
}
