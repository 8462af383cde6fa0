/*
 * Frees a foot that pushes against something without getting on. MonitorFootStall times the push
 * and starts the rescue, and UpdateFootRescue runs its phases: back off, lift, move to a free
 * point, and if that fails pass through the blocker, jump to a free point or wait for one. While a
 * foot passes through, ownsIgnore marks the collision pair that was switched off, and
 * RestoreOwnedPair must give it back before FinishRecovery will end the rescue. CanReplant then
 * keeps the foot for a while from pinning where it got stuck.
 */
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/devtools/walkers/GroundFoot2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/WalkerMaths.h"

using namespace WalkerMaths;

namespace {
constexpr float SearchPause = 0.1f, WaitPause = 0.12f;   // s between searches for a free point
}

// --- Noticing ---------------------------------------------------------------------------------------------------------

// Whether the foot has pushed against something for so long that its rescue began.
bool GroundWalker2D::MonitorFootStall(Leg& leg, Vector2 target, float dt) {
    const ::Body& foot = *leg.foot->Body();
    float& stalled = leg.rescue.stallTime;
    const Vector2 way = target - foot.Position();
    if (leg.planted || way.Length() <= stuckTargetError) {
        stalled = 0;
        return false;
    }
    const Vector2 direction = way.Normalized();
    Ref<Collider> blocker;
    Vector2 outward;
    const bool blocked = leg.foot->TryBlockingContact(direction, blocker, outward);
    // Progress is measured against the blocker's own motion, so a foot that is merely carried
    // along by a moving thing still counts as stuck.
    const bool advances = !blocked || Dot(foot.Velocity() - SupportVelocity(blocker, foot.Position()), direction) >= stuckProgressSpeed;
    // Getting on takes time off twice as fast as pushing adds it: 0.3 s of stall is gone after
    // 0.15 s, but a single free step does not wipe it out.
    stalled = advances ? std::max(0.0f, stalled - 2 * dt) : stalled + dt;
    if (advances || stalled < stuckDetectSeconds) return false;
    StartFootRescue(leg, blocker, outward);
    return true;
}

void GroundWalker2D::StartFootRescue(Leg& leg, Ref<Collider> blocker, Vector2 normal) {
    RescueState& rescue = leg.rescue;
    if (rescue.phase != FootRescuePhase::None) return;
    GroundFoot2D& foot = *leg.foot;
    const Vector2 at = foot.Body()->Position();
    if (!blocker) foot.TryBlockingContact((HipOf(leg) - at).Normalized(), blocker, normal);
    // The place where it got stuck is kept relative to the support, for CanReplant, and is read
    // before the contact is cleared.
    rescue.rejectedSupport = foot.Support;
    if (foot.Support) rescue.rejectedLocal = ToSupport(foot.Support, at);

    Unpin(leg);
    leg.stepping = leg.highStep = leg.recoveryInitialized = false;
    foot.ClearContact();

    rescue.blocker = blocker;
    rescue.age = rescue.stallTime = 0;
    EnterRecoveryPhase(rescue, FootRescuePhase::BackOff);
    rescue.start = at;
    rescue.away = normal.LengthSquared() > 0.1f ? normal.Normalized() : Vector2(0, 1);
    rescue.retreat = at + rescue.away * rescueBackOff;
    rescue.lifted = rescue.retreat + Vector2(0, rescueLift);
    if (blocker) {   // over a low one
        // A blocker counts as low if its top is less than U(0.45) above the usual lift. Taking
        // U(v) as v, from at.y = 0 with rescueLift 0.3 a top at 0.6 passes (0.6 < 0.75), and a
        // foot of radius 0.1 is lifted to at least 0.7 plus twice rescueSkin, before the clamp to
        // the leg's reach.
        const float top = blocker->GetBounds().Max().y;
        if (top < at.y + rescueLift + U(0.45f)) rescue.lifted.y = std::max(rescue.lifted.y, top + foot.Radius() + 2 * rescueSkin);
    }
    rescue.lifted = ClampRescueTarget(leg, rescue.lifted);
    rescue.warned = false;
    rescue.nextSearch = timeNow;
    rescue.blockPinUntil = timeNow + replantDelay;
    rescue.avoidUntil = timeNow + 0.7f;
    ++rescueStarts;
    if (logRecovery) Log::Message("[Walker Lab] " + leg.name + ": rescue started", this);
}

// --- Getting free -----------------------------------------------------------------------------------------------------

void GroundWalker2D::EnterRecoveryPhase(RescueState& rescue, FootRescuePhase phase) {
    rescue.phase = phase;
    rescue.phaseAge = 0;
}

void GroundWalker2D::UpdateFootRescue(Leg& leg, float dt) {
    RescueState& rescue = leg.rescue;
    rescue.age += dt;
    rescue.phaseAge += dt;
    Unpin(leg);
    leg.foot->ClearContact();
    // The ignored collider can no longer be used, so there is nothing to get clear of, and the
    // pair is given up without a separation test.
    if (rescue.ownsIgnore && !Usable(rescue.ignored)) {
        RestoreOwnedPair(leg, false);
        EnterRecoveryPhase(rescue, FootRescuePhase::Transfer);
    }
    if (ReachOf(leg) > maxLegReach * emergencyReachFactor && allowSafeFootReset && TrySafeReset(leg)) return;

    const auto at = [&] { return leg.foot->Body()->Position(); };
    const auto arrived = [&](Vector2 point) { return Distance(at(), point) <= U(0.1f); };
    // A yes uses up the slot, so its place in a condition matters: Transfer asks only once the
    // exit is lost, while IgnoreObstacle asks first to save overlap tests.
    const auto due = [&](float pause) {
        if (timeNow < rescue.nextSearch) return false;
        rescue.nextSearch = timeNow + pause;
        return true;
    };
    // The limit is wider than the 0.9 that TryFindSafePoint allows, so a point just found is not
    // lost again by a small move of the hip.
    const auto exitIsLost = [&] { return Distance(rescue.exit, HipOf(leg)) > 0.94f * maxLegReach || !PointIsFree(leg, rescue.exit); };

    switch (rescue.phase) {
    case FootRescuePhase::None: break;
    case FootRescuePhase::BackOff:
        DriveFoot(leg, rescue.retreat, {}, dt);
        if (rescue.phaseAge >= 0.12f || Distance(at(), rescue.retreat) <= U(0.06f)) EnterRecoveryPhase(rescue, FootRescuePhase::Lift);
        break;
    case FootRescuePhase::Lift:
        DriveFoot(leg, rescue.lifted, {}, dt);
        if (arrived(rescue.lifted) && TryFindSafePoint(leg, rescue.exit)) EnterRecoveryPhase(rescue, FootRescuePhase::Transfer);
        else if (rescue.phaseAge >= 0.28f) EscalateRecovery(leg);
        break;
    case FootRescuePhase::Transfer:
        // A failed search still leaves a point within reach in rescue.exit, and WaitingForSpace
        // steers towards it.
        if (exitIsLost() && due(SearchPause) && !TryFindSafePoint(leg, rescue.exit)) return EnterRecoveryPhase(rescue, FootRescuePhase::WaitingForSpace);
        DriveFoot(leg, rescue.exit, {}, dt);
        if (arrived(rescue.exit) && PointIsFree(leg, at())) FinishRecovery(leg);
        else if (rescue.phaseAge >= 0.25f) EscalateRecovery(leg);
        break;
    case FootRescuePhase::IgnoreObstacle:
        if (due(SearchPause) && exitIsLost()) TryFindSafePoint(leg, rescue.exit);
        DriveFoot(leg, rescue.exit, {}, dt);
        if (arrived(rescue.exit) && PointIsFree(leg, at()) && RestoreOwnedPair(leg, true)) FinishRecovery(leg);
        else if (rescue.phaseAge >= ghostTimeout && !(allowSafeFootReset && TrySafeReset(leg))) EnterRecoveryPhase(rescue, FootRescuePhase::WaitingForSpace);
        break;
    case FootRescuePhase::WaitingForSpace:
        DriveFoot(leg, ClampRescueTarget(leg, rescue.exit), body->Velocity(), dt);
        if (!due(WaitPause) || (allowSafeFootReset && TrySafeReset(leg))) return;
        if (TryFindSafePoint(leg, rescue.exit)) {
            // A rescue that timed out in IgnoreObstacle still owns its pair. It has to go back
            // there, because Transfer would arrive without restoring the pair and FinishRecovery
            // would then do nothing.
            EnterRecoveryPhase(rescue, rescue.ownsIgnore ? FootRescuePhase::IgnoreObstacle : FootRescuePhase::Transfer);
        } else if (rescue.age > 1.2f && !std::exchange(rescue.warned, true) && logRecovery) {
            Log::Warning("[Walker Lab] No free foot position for " + leg.name + "; not creating fake support.", this);
        }
        break;
    }
}

// After a lift or a transfer that failed: through the blocker, else at once to a free point, else wait for one.
void GroundWalker2D::EscalateRecovery(Leg& leg) {
    if (TryPassThrough(leg) || (allowSafeFootReset && TrySafeReset(leg))) return;
    EnterRecoveryPhase(leg.rescue, FootRescuePhase::WaitingForSpace);
    leg.rescue.nextSearch = timeNow + WaitPause;
}

bool GroundWalker2D::TryPassThrough(Leg& leg) {
    RescueState& rescue = leg.rescue;
    GroundFoot2D& foot = *leg.foot;
    Vector2 point;
    // A leg owns one ignored pair at a time, and without a free point there would be nowhere to
    // come out.
    if (!allowFootObstacleIgnore || rescue.ownsIgnore || !TryFindSafePoint(leg, point)) return false;
    Ref<Collider> blocker;
    Vector2 outward;
    // What stands in the way to this point may differ from what first stopped the foot.
    if (foot.TryBlockingContact((point - foot.Body()->Position()).Normalized(), blocker, outward)) {
        rescue.blocker = blocker;
        rescue.away = outward;
    }
    // A pair that is already ignored is left alone: owning it would make RestoreOwnedPair switch
    // its collisions on later.
    if (!Usable(rescue.blocker) || Physics::Ignored(*foot.FootCollider(), *rescue.blocker)) return false;
    rescue.ignored = foot.IgnoredObstacle = rescue.blocker;
    rescue.exit = point;
    rescue.ownsIgnore = true;
    Physics::Ignore(*foot.FootCollider(), *rescue.blocker);
    foot.ClearContact();
    EnterRecoveryPhase(rescue, FootRescuePhase::IgnoreObstacle);
    ++rescueIgnores;
    return true;
}

// --- Free points ------------------------------------------------------------------------------------------------------

// Where its collider would be.
Vector2 GroundWalker2D::FootCenterAt(const Leg& leg, Vector2 point) const {
    const Vector3 scale = leg.foot->object->WorldScale();
    // The circle's centre may lie off the body's position; that offset scales and turns with the
    // foot.
    const Vector2 offset = leg.foot->FootCollider()->Offset() * Vector2(std::fabs(scale.x), std::fabs(scale.y));
    return point + Rotate(offset, leg.foot->Body()->Angle());
}

bool GroundWalker2D::PointIsFree(const Leg& leg, Vector2 point) {
    const int count = Physics::OverlapCircle(FootCenterAt(leg, point), leg.foot->Radius() + rescueSkin, groundFilter, rescueOverlaps);
    if (count == static_cast<int>(rescueOverlaps.size())) return false;
    for (int i = 0; i < count; ++i) {
        if (IsGround(rescueOverlaps[static_cast<size_t>(i)])) return false;
    }
    return true;
}

Vector2 GroundWalker2D::ClampRescueTarget(const Leg& leg, Vector2 target) const {
    const Vector2 hip = HipOf(leg);
    return hip + ClampLength(target - hip, 0.9f * maxLegReach);
}

bool GroundWalker2D::TryFindSafePoint(const Leg& leg, Vector2& point) {
    const Vector2 hip = HipOf(leg);
    const float side = leg.restX < 0 ? -1.0f : 1.0f;
    // The first free place wins, so the order is a preference: U(0.38) below the hip and U(0.4)
    // outwards comes first, which is x = -U(0.4) for a leg with negative restX. Places above the
    // hip come last.
    for (float y : {-0.38f, -0.7f, -0.08f, 0.25f}) {
        for (float x : {0.4f, 0.0f, 0.72f, -0.36f, 1.0f}) {
            const Vector2 aside(U(x * side), U(y));
            if (aside.Length() > 0.9f * maxLegReach || !PointIsFree(leg, hip + aside)) continue;
            point = hip + aside;
            return true;
        }
    }
    point = ClampRescueTarget(leg, hip + Vector2(0, U(-0.35f)));
    return false;
}

// --- Ends -------------------------------------------------------------------------------------------------------------

bool GroundWalker2D::TrySafeReset(Leg& leg) {
    Vector2 point;
    if (!TryFindSafePoint(leg, point)) return false;
    ::Body& foot = *leg.foot->Body();
    // The foot moves first, because the separation test below has to measure from its new place.
    // If that test fails, the foot stays there and the rescue goes on.
    foot.SetPosition(point);
    foot.SetVelocity(body->Velocity());
    foot.SetAngularVelocity(0);
    leg.foot->ClearContact();
    if (!RestoreOwnedPair(leg, true)) return false;
    ++rescueResets;
    FinishRecovery(leg);
    return true;
}

// The foot and what it passed through touch each other again; with `requireSeparation` only once it is out of it.
bool GroundWalker2D::RestoreOwnedPair(Leg& leg, bool requireSeparation) {
    RescueState& rescue = leg.rescue;
    if (!rescue.ownsIgnore) return true;
    const Ref<CircleCollider>& foot = leg.foot->FootCollider();
    if (Usable(rescue.ignored) && foot->Enabled()) {
        const ColliderDistance gap = requireSeparation ? foot->DistanceTo(*rescue.ignored) : ColliderDistance();
        // Collisions switched on while the two overlap would push them apart with a jolt, so a gap
        // of at least rescueSkin is needed; one that cannot be measured counts as too small.
        if (requireSeparation && (!gap.valid || gap.overlapping || gap.distance < rescueSkin)) return false;
    }
    if (rescue.ignored) Physics::Ignore(*foot, *rescue.ignored, false);
    rescue.ownsIgnore = false;
    rescue.ignored = leg.foot->IgnoredObstacle = nullptr;
    leg.foot->ClearContact();
    ++rescueRestores;
    return true;
}

void GroundWalker2D::FinishRecovery(Leg& leg) {
    RescueState& rescue = leg.rescue;
    if (rescue.ownsIgnore) return;
    EnterRecoveryPhase(rescue, FootRescuePhase::None);
    rescue.stallTime = 0;
    rescue.blocker = nullptr;
    // At least two physics steps pass before a new pin or step: a replantDelay of 0.01 with a
    // fixed step of 0.02 gives 0.04 s.
    rescue.blockPinUntil = leg.retryAfter = timeNow + std::max(replantDelay, 2 * Time::FixedStep());
    rescue.avoidUntil = timeNow + 0.45f;
    leg.recoveryInitialized = false;
    leg.foot->ClearContact();
}

void GroundWalker2D::ReleaseRecoveryOnShutdown(Leg& leg) {
    if (leg.rescue.ownsIgnore && ready) {
        ::Body& foot = *leg.foot->Body();
        // The pair is restored below whether or not the foot is out, so the foot is first moved to
        // a free point if there is one.
        if (Vector2 point; !PointIsFree(leg, foot.Position()) && TryFindSafePoint(leg, point)) foot.SetPosition(point);
    }
    RestoreOwnedPair(leg, false);
    EnterRecoveryPhase(leg.rescue, FootRescuePhase::None);
    leg.foot->ClearContact();
}

bool GroundWalker2D::CanReplant(const Leg& leg) const {
    const RescueState& rescue = leg.rescue;
    if (rescue.phase != FootRescuePhase::None || rescue.ownsIgnore || timeNow < rescue.blockPinUntil) return false;
    const bool sameGround = timeNow < rescue.avoidUntil && rescue.rejectedSupport && leg.foot->Support == rescue.rejectedSupport;
    // Until avoidUntil the same support is refused within U(0.2) of the place where the foot
    // stuck. Another support, or the same one further off, is accepted.
    return !sameGround || Distance(leg.foot->Body()->Position(), FromSupport(rescue.rejectedSupport, rescue.rejectedLocal)) >= U(0.2f);
}
