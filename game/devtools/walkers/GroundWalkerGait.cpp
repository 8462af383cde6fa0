/*
 * Finds ground, holds planted feet on it, picks which feet step next and drives a stepping or free
 * foot along its way. UpdateGait chooses a group, TryStartStep finds a landing, BeginStep records
 * it, and UpdateStep follows the curve from GuideStep until Pin or AbortStep ends the step;
 * RecoverFoot brings a free foot back to ground. Plants and landings are stored relative to their
 * support, so they move along with it. DriveFoot may start a rescue in the midst of a step, so
 * UpdateStep looks at the rescue phase afterwards.
 */
#include <algorithm>
#include <utility>

#include "engine/data/Log.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "game/devtools/walkers/GroundFoot2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/WalkerMaths.h"

using namespace WalkerMaths;

// --- Where feet may land ----------------------------------------------------------------------------------------------

bool GroundWalker2D::GroundRay(float x, RayHit& hit) {
    const float above = std::max(U(0.55f), U(0.35f) + maxStepUp + footClearance);
    const Vector2 from(x, body->Position().y + above);
    const int count = Physics::Ray(from, {0, -1}, above + maxLegReach + U(0.75f), groundFilter, rayHits);
    // With a full buffer the nearest ground may be missing, so no ground is reported; the warning
    // comes only once.
    if (count == static_cast<int>(rayHits.size())) {
        if (!std::exchange(warnedRayBuffer, true))
            Log::Warning("[Walker Lab] Ground ray buffer full; narrow Ground Mask in this scene.", this);
        return false;
    }
    for (int i = 0; i < count; ++i) {
        const RayHit& one = rayHits[static_cast<size_t>(i)];
        // A distance of 0 means that the ray began inside a collider, where the hit says nothing
        // about its top.
        if (one.distance <= 0 || one.normal.y < minGroundNormalY || !IsGround(one.collider)) continue;
        hit = one;
        return true;
    }
    return false;
}

// The height of the ground that it stands on.
float GroundWalker2D::SupportGroundY() {
    float sum = 0;
    int count = 0;
    for (const Leg& leg : legs) {
        if (!leg.planted || !leg.support) continue;
        sum += PlantPoint(leg).y - leg.foot->Radius();
        ++count;
    }
    const float level = count > 0 ? sum / static_cast<float>(count) : body->Position().y - bodyHeight;
    RayHit below;
    // The ground right below counts only if it is near the mean level of the feet. Taking U(v) as
    // v, feet on 0 and 0.4 give 0.2: ground at 0.5 below the body is used, but a pit at -1 is not,
    // and 0.2 stays.
    return GroundRay(body->Position().x, below) && std::fabs(below.point.y - level) <= U(0.65f) ? below.point.y : level;
}

Vector2 GroundWalker2D::LandingOn(const Leg& leg, const RayHit& hit) const {
    // The foot's centre is set U(0.005) closer than its radius, so that the foot presses lightly
    // on the ground and makes contact.
    return hit.point + hit.normal * std::max(U(0.01f), leg.foot->Radius() - U(0.005f));
}

bool GroundWalker2D::TryLanding(const Leg& leg, float x, RayHit& hit, Vector2& landing) {
    if (!GroundRay(x, hit)) return false;
    landing = LandingOn(leg, hit);
    return Distance(landing, HipOf(leg)) <= 0.98f * maxLegReach && hit.point.y <= SupportGroundY() + maxStepUp;
}

// --- Planted feet -----------------------------------------------------------------------------------------------------

bool GroundWalker2D::Pin(Leg& leg) {
    GroundFoot2D& foot = *leg.foot;
    if (!CanReplant(leg) || !foot.Grounded || !foot.Support) return false;
    const Vector2 at = foot.Body()->Position();
    const float gap = Dot(at - foot.Point, foot.Normal) - foot.Radius();
    // With radius 0.1 and the centre 0.13 off the contact plane the gap is 0.03, and the pin pulls
    // the foot in by that much. A foot already pressed in is left as it is.
    const Vector2 place = at - foot.Normal * std::max(0.0f, gap);   // one that bounces off just now stays on the ground
    leg.support = foot.Support;
    leg.localPlant = ToSupport(leg.support, place);
    leg.pin->target = place;
    leg.pin->SetEnabled(true);
    leg.planted = true;
    leg.stepping = leg.recoveryInitialized = false;
    leg.lostTime = leg.rescue.stallTime = 0;
    return true;
}

void GroundWalker2D::Unpin(Leg& leg) {
    if (leg.pin) leg.pin->SetEnabled(false);
    leg.support = nullptr;
    leg.planted = false;
    leg.lostTime = 0;
}

Vector2 GroundWalker2D::PlantPoint(const Leg& leg) const { return FromSupport(leg.support, leg.localPlant); }

void GroundWalker2D::UpdateBinding(Leg& leg, float dt) {
    if (!leg.planted) return;
    GroundFoot2D& foot = *leg.foot;
    if (Usable(leg.support) && ReachOf(leg) <= maxLegReach) {
        maximumPinError = std::max(maximumPinError, Distance(foot.Body()->Position(), PlantPoint(leg)));
        leg.lostTime = foot.Grounded ? 0 : leg.lostTime + dt;
        // The foot has moved onto another collider. Pin binds it there, and if Pin refuses, the
        // old binding stays.
        if (foot.Grounded && foot.Support != leg.support) Pin(leg);
        // A lost contact is forgiven for contactGrace seconds, during which the pin still holds
        // and follows the support.
        if (leg.lostTime <= contactGrace) {
            leg.pin->target = PlantPoint(leg);
            leg.pin->frequency = pinFrequency;
            leg.pin->maxForce = pinMaxForce;
            foot.Body()->AddForce({0, -3 * rigForceScale});
            return;
        }
    }
    Unpin(leg);
    ++supportLosses;
}

void GroundWalker2D::DriveFoot(Leg& leg, Vector2 target, Vector2 targetVelocity, float dt) {
    const Vector2 hip = HipOf(leg);
    target = hip + ClampLength(target - hip, 0.98f * maxLegReach);
    if (enableFootRecovery && leg.rescue.phase == FootRescuePhase::None && MonitorFootStall(leg, target, dt)) return;
    // Stiffness takes pace squared and damping takes pace once, which keeps the damping ratio the
    // same as speed changes. A walkSpeed of U(2.2) gives pace 1; U(4.4) would give 2 and is held
    // at 1.6.
    const float pace = Clamp(walkSpeed / U(2.2f), 0.65f, 1.6f);
    ::Body& foot = *leg.foot->Body();
    const Vector2 push = StablePD(target - foot.Position(), targetVelocity - foot.Velocity(), footPositionGain * pace * pace, footVelocityGain * pace, dt);
    foot.AddForce(ClampLength(push * footMass, maxFootForce));
}

// --- Whose turn it is -------------------------------------------------------------------------------------------------

// How far the worst of its planted feet stands from its place.
float GroundWalker2D::GroupError(int group) const {
    float error = -1;
    for (const Leg& leg : legs) {
        if (leg.planted && leg.gaitGroup == group)
            error = std::max(error, std::fabs(body->Position().x + leg.restX - leg.foot->Body()->Position().x));
    }
    return error;
}

void GroundWalker2D::UpdateGait() {
    if (!grounded || airLock > 0 || SwingCount() > 0 || groupCooldown > 0) return;
    if (enableObstacleClimbing && ActiveRecoveryCount() == 0 && Moving() && scanTimer <= 0) {
        // The timer restarts before the scan, so that a failed scan also waits for the next
        // interval.
        scanTimer = obstacleScanInterval;
        if (TryStartClimb()) return;
    }
    float threshold = Moving() ? stepThreshold : U(0.45f);
    int next = -1;
    // A group is chosen only with an error above the threshold, which then rises to that error.
    // With threshold 0.3 and errors 0.4 and 0.5 the second group goes; with 0.4 and 0.4 the
    // preferred one does.
    for (int group : {preferredGroup, 1 - preferredGroup}) {
        const float error = GroupError(group);
        const auto stays = std::ranges::count_if(legs, [&](const Leg& leg) { return leg.planted && leg.gaitGroup != group; });
        if (error <= threshold || stays < RequiredSupports()) continue;
        next = group;
        threshold = error;
    }
    if (next >= 0) {
        bool started = false;
        for (Leg& leg : legs) {
            if (leg.gaitGroup == next && leg.planted) started |= TryStartStep(leg);
        }
        // If no leg could start, the turn is kept and no cooldown is set, so the group may try
        // again at the next call.
        if (!started) return;
        preferredGroup = 1 - next;
        groupCooldown = 0.025f;
        return;
    }
    // Reached when no group may go, for instance because too few feet would stay. A single foot
    // far out of place then steps alone, as long as another one holds.
    if (PinnedCount() < 2 || !Moving()) return;
    for (Leg& leg : legs) {
        const float error = std::fabs(body->Position().x + leg.restX - leg.foot->Body()->Position().x);
        if (!leg.planted || error <= 1.5f * stepThreshold || !TryStartStep(leg)) continue;
        groupCooldown = 0.04f;
        return;
    }
}

// --- Steps ------------------------------------------------------------------------------------------------------------

bool GroundWalker2D::TryStartStep(Leg& leg) {
    if (leg.rescue.phase != FootRescuePhase::None || timeNow < leg.retryAfter) return false;
    const float rest = body->Position().x + leg.restX, lead = std::min(U(0.78f), U(0.2f) + 0.14f * walkSpeed);
    RayHit hit;
    Vector2 landing;
    // When the full stride finds no landing, as at an edge, a short one of U(0.12) is tried.
    if (!TryLanding(leg, rest + moveInput * lead, hit, landing) && !TryLanding(leg, rest + moveInput * U(0.12f), hit, landing)) return false;
    const Vector2 from = leg.foot->Body()->Position();
    if (Distance(landing, from) < U(0.08f)) return false;
    // So high a landing is left to TryStartClimb, which also checks that the body can follow.
    if (enableObstacleClimbing && landing.y - from.y > climbMinRise) return false;
    if (enableFootRecovery && !OrdinaryArcClear(leg, landing)) return TryClearanceStep(leg, hit, landing);
    BeginStep(leg, hit, landing, false);
    return true;
}

void GroundWalker2D::BeginStep(Leg& leg, const RayHit& hit, Vector2 target, bool high) {
    Unpin(leg);
    leg.stepping = true;
    leg.highStep = high;
    leg.stepAge = leg.rescue.stallTime = 0;
    leg.stepStart = leg.previousGuide = leg.foot->Body()->Position();
    leg.stepTarget = target;
    leg.landingSupport = hit.collider;
    leg.localLanding = ToSupport(hit.collider, target);
    leg.apexY = footClearance + std::max(target.y, leg.stepStart.y);
    leg.bodyStartY = body->Position().y;
    if (high) {
        // At a walkSpeed of U(2.2) a climb takes climbStepSeconds, and four times that speed
        // halves it, within 0.4 to 1.25 s.
        leg.stepDuration = Clamp(climbStepSeconds * std::sqrt(U(2.2f) / walkSpeed), 0.4f, 1.25f);
        lastClimbPoint = hit.point;
        lastClimbTime = timeNow;
    } else {
        leg.stepDuration = Clamp(U(0.46f) / std::max(walkSpeed, U(0.4f)), 0.13f, 0.5f);
    }
}

// Where a stepping foot should be, and how fast it goes there.
Vector2 GroundWalker2D::GuideStep(Leg& leg, float progress, Vector2 target, float dt, Vector2& velocity) const {
    const Vector2 from = leg.stepStart, way = target - from;
    velocity = SupportVelocity(leg.landingSupport, target);
    if (!leg.highStep) {
        if (progress < 1) {
            // This is the slope of the curve returned below, so that the drive knows how fast the
            // guide moves. 6p(1 - p) belongs to 3p² - 2p³; at p = 0.5 it gives 1.5 times the mean
            // speed.
            velocity = way * (6 * progress * (1 - progress) / leg.stepDuration);
            velocity.y += std::cos(Pi * progress) * Pi * stepHeight / leg.stepDuration;
        }
        return from + way * Smooth01(progress) + Vector2(0, std::sin(Pi * progress) * stepHeight);
    }
    constexpr float Up = 0.35f, Across = 0.76f;
    // The landing may rise with its support during the step, so the apex is lifted to keep
    // footClearance above it.
    const float apex = std::max(leg.apexY, target.y + footClearance);
    Vector2 guide;
    if (progress < Up) guide = {from.x, LerpUnclamped(from.y, apex, Smooth01(progress / Up))};
    else if (progress < Across) guide = {LerpUnclamped(from.x, target.x, Smooth01((progress - Up) / (Across - Up))), apex};
    else guide = {target.x, LerpUnclamped(apex, target.y, Smooth01((progress - Across) / (1 - Across)))};
    // The speed comes from the distance to the last guide, so a high step must be guided once per
    // time step, with that step's dt.
    if (progress < 1) velocity = (guide - leg.previousGuide) / dt;
    leg.previousGuide = guide;
    return guide;
}

void GroundWalker2D::UpdateStep(Leg& leg, float dt) {
    if (!Usable(leg.landingSupport)) return AbortStep(leg);
    leg.stepAge += dt;
    const float progress = Clamp01(leg.stepAge / leg.stepDuration);
    const Vector2 target = leg.stepTarget = FromSupport(leg.landingSupport, leg.localLanding);
    Vector2 velocity;
    const Vector2 guide = GuideStep(leg, progress, target, dt, velocity);
    DriveFoot(leg, guide, velocity, dt);
    if (leg.rescue.phase != FootRescuePhase::None) return;

    GroundFoot2D& foot = *leg.foot;
    const bool high = leg.highStep;
    // A low step that is overdue by 0.2 s may land wherever it touches ground. It has until 0.38 s
    // past its duration before it is aborted.
    const bool near = Distance(foot.Body()->Position(), target) <= U(high ? 0.19f : 0.23f) || (!high && leg.stepAge > leg.stepDuration + 0.2f);
    // Distance alone would let a climbing foot pin on ground just below the step, so its contact
    // must lie no more than U(0.12) under the intended one.
    const bool highEnough = !high || foot.Point.y >= target.y - foot.Radius() - U(0.12f);
    if (progress >= 0.82f && foot.Grounded && near && highEnough && Pin(leg)) {
        ++leg.landings;
        ++stepCount;
        if (high) ++climbSteps;
        return;
    }
    if (leg.stepAge > leg.stepDuration + (high ? 0.45f : 0.38f)) AbortStep(leg);
}

void GroundWalker2D::AbortStep(Leg& leg) {
    if (leg.highStep) ++failedClimbSteps;
    leg.stepping = leg.highStep = false;
    leg.retryAfter = timeNow + 0.18f;
    Unpin(leg);
}

// A free foot looks for ground below its place and reaches for it.
void GroundWalker2D::RecoverFoot(Leg& leg, int supportBeforeFeet, float dt) {
    const Vector2 bodyVelocity = body->Velocity();
    // One that the body has left behind catches up first, or it would be dragged along at full stretch for good.
    const float behind = (body->Position().x + leg.restX - leg.foot->Body()->Position().x) * Sign(moveInput);
    const bool leftBehind = Moving() && behind > U(0.45f);
    // A foot left behind is not pinned even when it touches ground, and neither is one whose body
    // rises at U(1.2) or faster, since the pin would hold the body back.
    if (!leftBehind && leg.foot->Grounded && airLock <= 0 && bodyVelocity.y < U(1.2f) && ReachOf(leg) < maxLegReach && Pin(leg)) return;

    const bool airborne = airLock > 0 || (supportBeforeFeet == 0 && bodyVelocity.y > U(0.2f));
    Vector2 target = PhysicsPoint({0.8f * leg.restX, U(-0.72f)}), targetVelocity = bodyVelocity;
    const Vector2 from = leg.foot->Body()->Position();
    RayHit hit;
    Vector2 landing;
    if (!airborne && TryLanding(leg, body->Position().x + leg.restX, hit, landing)) {
        const bool mayClimb = enableObstacleClimbing && supportBeforeFeet >= RequiredClimbSupports() && SwingCount() == 0;
        if (mayClimb && landing.y - from.y > climbMinRise && timeNow >= leg.retryAfter && ValidateClimbPath(leg, hit, landing))
            return BeginStep(leg, hit, landing, true);
        target = landing + Vector2(0, leftBehind ? stepHeight : 0);
        targetVelocity = SupportVelocity(hit.collider, landing);
    } else if (!airborne && extendUnsupportedFeet) {
        target = HipOf(leg) + Vector2(leg.restX >= 0 ? 0.18f : -0.18f, -1).Normalized() * (maxLegReach * unsupportedExtension);
    }
    // The first call starts the moving target at the foot itself, and from there it travels at
    // limited speed, so a new landing does not jerk the foot. With body speed 1, lowering speed 2
    // and dt 0.02 it moves at most 0.06.
    if (!std::exchange(leg.recoveryInitialized, true)) leg.recoveryTarget = from;
    leg.recoveryTarget = MoveTowards(leg.recoveryTarget, target, (bodyVelocity.Length() + unsupportedLoweringSpeed) * dt);
    DriveFoot(leg, leg.recoveryTarget, targetVelocity, dt);
}
