/*
 * Mirrors a walker's graphics when it reverses, but only once the reversal has lasted: physics
 * steps add up time and distance against the current facing, and both must reach their minimum. A
 * step that doesn't count starts both sums again from 0.
 */
#include "game/devtools/walkers/FacingFlip2D.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/devtools/walkers/GroundWalker2D.h"

DESCRIBE(FacingFlip2D, motor, visualRoot, initialFacing, reverseHoldSeconds, minimumReverseDistance, minimumTravelSpeed, onlyWhenGrounded)

void FacingFlip2D::OnCreate() {
    facing = initialFacing < 0 ? -1 : 1;
    if (!motor || !visualRoot || visualRoot.get() == motor->object) {
        Log::Error("[Walker Lab] Flip needs motor and a separate graphics-only child.", this);
        SetEnabled(false);
        return;
    }
    baseScale = visualRoot->LocalScale();
    // Without its sign, so that facing alone decides the mirroring.
    baseScale.x = std::fabs(baseScale.x);
    Apply();
}

void FacingFlip2D::Apply() {
    if (visualRoot) visualRoot->SetLocalScale({baseScale.x * static_cast<float>(facing), baseScale.y, baseScale.z});
}

void FacingFlip2D::ResetFacing() {
    reverseTime = reverseDistance = 0;
    // The next step then counts no movement, wherever the walker has been put.
    initialized = false;
    facing = initialFacing < 0 ? -1 : 1;
    Apply();
}

void FacingFlip2D::PhysicsStep() {
    if (!motor || !motor->Body()) return;
    constexpr float LongestStep = 0.8f, LeastIntent = 0.05f;
    const float x = motor->Body()->Position().x;
    const float moved = std::exchange(initialized, true) ? x - lastX : 0;
    lastX = x;

    const float intent = motor->MoveIntent();
    const int wanted = intent < 0 ? -1 : 1;
    const bool counts = std::fabs(intent) > LeastIntent && (!onlyWhenGrounded || motor->IsGrounded());
    // A move over 0.8 in one step, as when it is placed elsewhere, isn't counted as walking.
    if (!counts || wanted == facing || std::fabs(moved) > LongestStep) {
        reverseTime = reverseDistance = 0;
        return;
    }
    const auto way = static_cast<float>(wanted);
    reverseTime += Time::Delta();
    // Movement the other way adds 0 rather than taking away.
    if (motor->Body()->Velocity().x * way > minimumTravelSpeed) reverseDistance += std::max(0.0f, moved * way);
    if (reverseTime < reverseHoldSeconds || reverseDistance < minimumReverseDistance) return;
    reverseTime = reverseDistance = 0;
    facing = wanted;
    ++flipCount;
    Apply();
}
