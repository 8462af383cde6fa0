/*
 * Works out the force and torque that carry the body in each physics step. The wished speed is cut
 * down for climbs, rescues and obstacles, then either pulls the body to a moving target above its
 * planted feet or steers it gently in the air. Both ways feed one smoothed tilt, which the torque
 * then follows. The grounded flag must be up to date beforehand; it is dropped here when no
 * planted foot has a support left, and that step then ends without force or torque.
 */
#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/devtools/walkers/GroundFoot2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/WalkerMaths.h"

using namespace WalkerMaths;

void GroundWalker2D::DriveBody(float dt) {
    bodyBlocked = false;
    float wantedSpeed = moveInput * walkSpeed;
    // The cuts multiply: climbing during a rescue leaves 2.2 * 0.3 * 0.65, about 0.43.
    if (IsClimbing()) wantedSpeed *= climbSpeedMultiplier;
    if (ActiveRecoveryCount() > 0) wantedSpeed *= 0.65f;
    if (grounded && enableObstacleClimbing && Moving()) {
        const float near = U(0.07f), far = U(0.34f);
        // Fades from full speed at a gap of 0.34 to none at 0.07: at scale 1, a gap of 0.205 gives
        // 0.5.
        const float room = Clamp01((BodyObstacleDistance(Sign(moveInput), U(0.4f)) - near) / (far - near));
        wantedSpeed *= room;
        bodyBlocked = room < 0.15f;
        // Keeps the target from running ahead into the obstacle and pressing the body against it.
        if (bodyBlocked) targetX = body->Position().x;
    }
    if (grounded) {
        if (!DriveGrounded(wantedSpeed, dt)) return;
    } else {
        // The target travels along in the air, so the body isn't pulled back to its take-off place
        // on landing.
        targetX = body->Position().x;
        body->AddForce({bodyMass * Clamp(3 * (wantedSpeed - body->Velocity().x), U(-10), U(10)), 0});
        bilateral = false;
        SmoothTilt(-moveInput, dt);
    }
    TurnBody(dt);
}

// Pulls the body to its place above the planted feet. False when none of them has ground any more.
bool GroundWalker2D::DriveGrounded(float wantedSpeed, float dt) {
    int count = 0;
    float ground = 0;
    Vector2 normals, groundVelocity;
    for (const Leg& leg : legs) {
        if (!leg.planted || !leg.support) continue;
        const Vector2 plant = PlantPoint(leg);
        ++count;
        ground += plant.y - leg.foot->Radius();
        // A planted foot may briefly lack contact; it then counts as standing on level ground.
        normals += leg.foot->Grounded ? leg.foot->Normal : Vector2(0, 1);
        groundVelocity += SupportVelocity(leg.support, plant);
    }
    if (count == 0) {
        grounded = false;
        return false;
    }
    groundVelocity /= static_cast<float>(count);
    const Vector2 at = body->Position(), velocity = body->Velocity();

    const float wantedX = wantedSpeed + groundVelocity.x;
    // Ground that moves carries the target along, and the limit stops the pull from building up
    // when the body lags behind.
    targetX = Clamp(targetX + wantedX * dt, at.x - U(0.35f), at.x + U(0.35f));

    float targetY = BodyLevel(ground / static_cast<float>(count));
    targetY = std::min(targetY, SupportHeightCap(nullptr, at.x, std::min(RequiredSupports(), PinnedCount())));
    // If something is overhead, the body stays at its height instead of pushing up against it.
    if (at.y < targetY && !BodySegmentClear(at, {at.x, targetY})) targetY = at.y;

    const float gravity = Physics::Gravity().y * gravityScale;
    const float x = StablePD(targetX - at.x, wantedX - velocity.x, bodyPositionGainX, bodyVelocityGainX, dt);
    // Gravity points down and is negative, so taking it away adds the lift that bears the weight.
    // The results are accelerations until the mass is multiplied in.
    const float y = StablePD(targetY - at.y, groundVelocity.y - velocity.y, bodyPositionGainY, bodyVelocityGainY, dt) - gravity;
    body->AddForce(Vector2(Clamp(x, U(-30), U(30)), Clamp(y, U(-25), U(70))) * bodyMass);
    SmoothTilt(CalculateSupportTilt(normals), dt);
    return true;
}

// How high the body wants to be: above the ground it stands on or comes to, and early above what a foot climbs.
float GroundWalker2D::BodyLevel(float ground) {
    const float x = body->Position().x;
    RayHit hit;
    // Ground below the centre can only raise the level, and only if it is within 0.8 of the
    // feet's, so a pit or a high ledge is left out.
    if (GroundRay(x, hit) && std::fabs(hit.point.y - ground) <= U(0.8f)) ground = std::max(ground, hit.point.y);
    if (Moving() && GroundRay(x + Sign(moveInput) * U(0.9f), hit) && hit.point.y > ground && hit.point.y <= ground + maxStepUp) ground = hit.point.y;
    float level = ground + bodyHeight;
    for (const Leg& leg : legs) {
        if (!leg.stepping || !leg.highStep) continue;
        // A larger lead finishes the rise sooner: the divisor is 0.9 at lead 0 and 0.435 at 0.75,
        // so the value reaches 1 after 43.5% of the step.
        const float risen = Smooth01(Clamp01(leg.stepAge / leg.stepDuration) / (0.9f - 0.62f * Clamp01(bodyClimbLead)));
        const float top = leg.stepTarget.y - leg.foot->Radius() + bodyHeight;
        level = std::max(level, LerpUnclamped(leg.bodyStartY, top, risen));
    }
    return level;
}

// The highest place of the body from which `keep` of its planted feet still reach the ground.
float GroundWalker2D::SupportHeightCap(const Leg* excluded, float futureX, int keep) {
    constexpr float Nowhere = -1000;
    const float reach = 0.96f * maxLegReach;
    int count = 0;
    for (const Leg& leg : legs) {
        if (!leg.planted || !leg.support || &leg == excluded) continue;
        const Vector2 foot = leg.foot->Body()->Position(), hip = HipOf(leg) - body->Position();
        const float aside = foot.x - futureX - hip.x;
        // The leg is the long side of a right triangle: with a reach of 1.80 and the foot 1.08
        // aside, the hip may be about 1.44 above it.
        const float cap = std::fabs(aside) < reach ? foot.y - hip.y + std::sqrt(reach * reach - aside * aside) : Nowhere;
        supportCaps[static_cast<size_t>(count++)] = cap;
    }
    if (count == 0 || count < keep) return Nowhere;
    std::sort(supportCaps.begin(), supportCaps.begin() + count, std::greater<>());
    // Sorted from high to low, the entry at keep - 1 is the limit: caps of 2.0, 1.8 and 1.5 with
    // two feet to keep give 1.8.
    return supportCaps[static_cast<size_t>(Clamp(keep - 1, 0, count - 1))];
}

// --- Tilt -------------------------------------------------------------------------------------------------------------

// The slope below the feet, mostly taken from the line between those on the left and those on the right.
float GroundWalker2D::CalculateSupportTilt(Vector2 normals) {
    // The sum of normals needs no scaling, as only its direction matters. Ground rising to the
    // right leans it left and gives a positive angle.
    float angle = std::atan2(-normals.x, normals.y) * RadToDeg;
    Vector2 sums[2];
    int counts[2] = {};
    for (const Leg& leg : legs) {
        const bool bears = leg.planted && leg.foot->Grounded && leg.support && leg.rescue.phase == FootRescuePhase::None && !leg.rescue.ownsIgnore;
        if (!bears) continue;
        const int side = leg.hipLocal.x < 0 ? 0 : 1;
        sums[side] += leg.foot->Point;
        ++counts[side];
    }
    bilateral = false;
    if (counts[0] > 0 && counts[1] > 0) {
        const Vector2 line = sums[1] / static_cast<float>(counts[1]) - sums[0] / static_cast<float>(counts[0]);
        bilateral = std::fabs(line.x) >= minimumSupportSpan;
        // Turning the signs when the feet have crossed keeps the slope within 90 degrees either
        // way.
        const float slope = std::atan2(line.x < 0 ? -line.y : line.y, std::fabs(line.x)) * RadToDeg;
        // From 10 degrees by the normals and 20 by the line, an influence of 0.7 makes 17.
        if (bilateral) angle += DeltaAngle(angle, slope) * supportTiltInfluence;
    }
    return Clamp(angle - moveInput, -maxBodyTilt, maxBodyTilt);
}

void GroundWalker2D::SmoothTilt(float target, float dt) {
    constexpr float FastestTurn = 240;
    smoothedTilt = SmoothDampAngle(smoothedTilt, target, tiltVelocity, bodyTiltSmoothTime, dt, FastestTurn);
}

void GroundWalker2D::TurnBody(float dt) {
    const float error = DeltaAngle(body->Angle(), smoothedTilt) * DegToRad, spin = body->AngularVelocity() * DegToRad;
    // Multiplying by the inertia makes gains and limits angular accelerations, so they don't
    // depend on the body's mass or shape.
    body->AddTorque(Clamp(StablePD(error, -spin, 75, 18, dt), -35, 35) * body->Inertia());
}
