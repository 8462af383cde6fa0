/*
 * Stands between the navigation provider and the motor, and replaces the provider's steering when
 * a creature makes no headway. Filter runs a small state machine: Observe measures progress,
 * BeginRecovery picks a retreat, a replan or a hop by jetpack, and the other states carry that out
 * before watching resumes. Attempts are counted for one goal and forgotten on arrival, after real
 * progress or when the goal moves far enough. Filter has to be called steadily with the time step,
 * since its timers advance only there.
 */
#include "game/creatures2d/mind/CreatureRouteRecovery2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Mode = CreatureTravelMode2D;
using Reasons = CreatureRecoveryReason2D;
using States = CreatureRecoveryState2D;
using Status = CreatureNavStatus2D;

DESCRIBE_ENUM(CreatureRecoveryState2D, Observing, BackingOff, WaitingForReplan, TestingBypass, Bypassing, Unreachable)
DESCRIBE_ENUM(CreatureRecoveryReason2D, None, NoProgress, PathUnavailable, LandingUnavailable, UnsafeRetreat, NoSafeBypass, AttemptLimit,
              BypassTimeout, SupportLost)
DESCRIBE(CreatureRouteRecovery2D, noProgressSeconds, minimumProgressPerSecond, maximumAttempts, retreatSeconds, replanWaitSeconds,
         attemptCooldown, allowLocalFlightBypass, bypassDistance, bypassHeight, bypassTimeout, onRecoveryStarted, onReplanRequested,
         onUnreachable, ResetRecovery)

void CreatureRouteRecovery2D::Bind(Ref<ProceduralCreature2D> owner, Ref<CreatureAgentMotor2D> ownerMotor,
                                   Ref<CreatureNavigationProvider2D> provider) {
    creature = owner;
    motor = ownerMotor;
    navigation = provider;
}

void CreatureRouteRecovery2D::Change(CreatureRecoveryState2D value) {
    State = value;
    stateAge = 0;
}

// Also clears haveGoal, so the next Filter starts a new episode. RecoveryCount and ReplanCount are
// left alone and run on across goals.
void CreatureRouteRecovery2D::ResetRecovery() {
    Change(States::Observing);
    Reason = Reasons::None;
    Attempts = 0;
    accumulatedProgress = cooldown = 0;
    haveGoal = false;
    carriedSample = {};
    bypassSite = {};
    PauseObservation();
}

void CreatureRouteRecovery2D::PauseObservation() {
    stalled = 0;
    haveSample = false;
    // A time this far back makes the next Filter see a gap, so measuring starts afresh.
    lastTick = -999;
}

CreatureJetpack2D* CreatureRouteRecovery2D::Jetpack() const { return motor ? motor->jetpack.get() : nullptr; }

// --- Answers of its own -----------------------------------------------------------------------------------------------

CreatureSteering2D CreatureRouteRecovery2D::Hold() const {
    CreatureSteering2D steering;
    // Passes on whether it flies, so that a pause in mid-air does not ask for walking.
    steering.intent.mode = creature->Flying ? Mode::Fly : Mode::Walk;
    steering.intent.keepAirborne = creature->Flying;
    return steering;
}

CreatureSteering2D CreatureRouteRecovery2D::BackOff() const {
    CreatureSteering2D steering;
    // Away from the goal: with the goal to the right, direction is 1 and the input is -0.45.
    steering.intent.input = {-0.45f * direction, 0};
    return steering;
}

CreatureSteering2D CreatureRouteRecovery2D::Fail(CreatureRecoveryReason2D reason) {
    Change(States::Unreachable);
    Reason = reason;
    // Raised after State and Reason are set, so a listener can read why. Filter then returns early
    // in this state, so it is not raised again for the same episode.
    onUnreachable.Raise();
    return CreatureSteering2D::Stop(Status::Unreachable);
}

CreatureSteering2D CreatureRouteRecovery2D::Filter(const CreatureSteering2D& answer, const CreatureNavigationRequest2D& request, float dt) {
    if (!creature || !creature->Ready || !motor || !creature->MotorEnabled) return answer;
    // Small moves of the destination keep the count of attempts; at size 1 it takes more than 1.5
    // units. This is also the way out of Unreachable, short of a call to ResetRecovery.
    if (!haveGoal || Distance(request.destination, episodeGoal) > 1.5f * creature->SizeScale()) {
        ResetRecovery();
        haveGoal = true;
        episodeGoal = request.destination;
    }
    goal = request.destination;
    if (State == States::Unreachable) return CreatureSteering2D::Stop(Status::Unreachable);
    // Returns before the timers below advance, so a stagger uses up neither a retreat nor a
    // cooldown.
    if (creature->Impacts && creature->Impacts->Stagger > 0.25f) {
        PauseObservation();
        return Hold();
    }
    // After a gap in the calls the last sample is stale, and the distance covered since would be
    // misread as one step. With dt at 0.02 the limit is 0.1 s, with 0.05 it is 0.15 s.
    if (Time::Now() - lastTick > std::max(3 * dt, 0.1f)) {
        haveSample = false;
        stalled = 0;
    }
    lastTick = Time::Now();
    stateAge += dt;
    cooldown = std::max(cooldown - dt, 0.0f);
    switch (State) {
    case States::BackingOff:
        if (stateAge < retreatSeconds && creature->SupportCount > 0) return BackOff();
        // Reports the place where it got stuck, not the one it has backed off to. Losing its
        // footing ends the retreat early.
        Replan(blockedAt);
        return Hold();
    case States::WaitingForReplan: return WaitForReplan(answer);
    case States::TestingBypass: return TestBypass(dt);
    case States::Bypassing: return Bypass();
    default: return Observe(answer, request, dt);
    }
}

// --- Watching ---------------------------------------------------------------------------------------------------------

CreatureSteering2D CreatureRouteRecovery2D::Observe(const CreatureSteering2D& answer, const CreatureNavigationRequest2D& request, float dt) {
    if (answer.status == Status::Arrived) {
        ResetRecovery();
        return answer;
    }
    const CreatureJetpack2D* jetpack = Jetpack();
    if (jetpack) {
        using enum CreatureJetpackState2D;
        const CreatureJetpackState2D jets = jetpack->State;
        // In these phases the creature is busy with its jets, so lack of headway says nothing
        // about the route.
        if (jets == Deploying || jets == Takeoff || jets == Settling || jets == Retracting) {
            PauseObservation();
            return answer;
        }
        if (jetpack->LandingUnavailable && cooldown <= 0) return BeginRecovery(Reasons::LandingUnavailable, request);
    }
    if (answer.status == Status::Unreachable && cooldown <= 0) return BeginRecovery(Reasons::PathUnavailable, request);
    // An input shorter than about 0.12 means it is hardly trying to move, which must not count as
    // being stuck.
    if (answer.status != Status::Moving || answer.intent.input.LengthSquared() <= 0.015f) {
        PauseObservation();
        return answer;
    }
    return SampleProgress(answer.waypoint - creature->Position(), dt) ? BeginRecovery(Reasons::NoProgress, request) : answer;
}

// Progress is measured on the ground that carries it: a ride is none.
bool CreatureRouteRecovery2D::SampleProgress(Vector2 toward, float dt) {
    const float s = creature->SizeScale();
    const Vector2 at = creature->Position();
    float progress = 0;
    if (haveSample) {
        // The held point has moved with its support, so the difference is the ride alone. On a
        // platform that moved 0.1 to the right, a creature standing still also moved 0.1, and its
        // progress is 0.
        const Vector2 ride = carriedSample.Valid() ? carriedSample.Point() - previousPosition : Vector2();
        const Vector2 way = toward.LengthSquared() <= 1e-4f ? Vector2() : toward.Normalized();
        progress = Dot(at - previousPosition - ride, way);
    }
    // Pins the present position to the support, for the next call to read back as the ride.
    if (creature->TryGetSupport(carriedSample)) carriedSample.HoldPoint(at);
    haveSample = true;
    previousPosition = at;

    // Only steps toward the waypoint are summed; a step back is not subtracted.
    accumulatedProgress += std::max(progress, 0.0f);
    if (accumulatedProgress > 1.5f * s && Attempts > 0) {   // it has really moved on
        Attempts = 0;
        accumulatedProgress = 0;
        Reason = Reasons::None;
        episodeGoal = goal;
    }
    // At size 1 with dt 0.02, a step under 0.0018 counts as stalled. A good step takes off twice
    // its time instead of clearing the sum, so jitter against a wall still adds up. The first
    // sample has no progress and counts as stalled too.
    stalled = progress < s * minimumProgressPerSecond * dt ? stalled + dt : std::max(stalled - 2 * dt, 0.0f);
    return cooldown <= 0 && stalled >= noProgressSeconds;
}

// --- Helping ----------------------------------------------------------------------------------------------------------

CreatureSteering2D CreatureRouteRecovery2D::BeginRecovery(CreatureRecoveryReason2D reason, const CreatureNavigationRequest2D& request) {
    Reason = reason;
    accumulatedProgress = stalled = 0;
    haveSample = false;
    const Vector2 at = blockedAt = creature->Position();
    const float aside = goal.x - at.x, s = creature->SizeScale();
    // With the goal almost straight above or below, its side means little, so the facing decides.
    direction = std::fabs(aside) > 0.1f ? Sign(aside) : creature->Facing;
    // Tested before counting: with a maximum of 2, the first two calls help and the third gives
    // up.
    if (Attempts >= maximumAttempts) return Fail(Reasons::AttemptLimit);
    ++Attempts;
    ++RecoveryCount;
    onRecoveryStarted.Raise();

    const CreatureJetpack2D* jetpack = Jetpack();
    // The hop waits for the second attempt, so a retreat or a new plan gets its chance first.
    if (Attempts > 1 && allowLocalFlightBypass && request.allowFlight && motor->CanFly() && jetpack && jetpack->landingPlanner) {
        probeDelay = 0;
        probeIndex = 0;
        Change(States::TestingBypass);
        return Hold();
    }
    const float back = std::max(0.5f * s, 0.7f * creature->tuning->bodyLength);
    // Steps back only with feet on the ground, footing behind it and a clear corridor over the
    // whole retreat; otherwise it asks for a new plan where it stands.
    if (!creature->Flying && creature->SupportCount > 0 && queries.HasSafeFootingAhead(*creature, -direction, motor->obstacles, back) &&
        queries.CorridorClear(*creature, at, at - Vector2(back * direction, 0), motor->obstacles, 0.02f)) {
        Change(States::BackingOff);
        return BackOff();
    }
    Replan(blockedAt);
    return Hold();
}

void CreatureRouteRecovery2D::Replan(Vector2 stuckAt) {
    if (navigation) navigation->RequestReplan(stuckAt, goal);
    ++ReplanCount;
    onReplanRequested.Raise();
    // Restarts stateAge, from which WaitForReplan measures its wait.
    Change(States::WaitingForReplan);
}

CreatureSteering2D CreatureRouteRecovery2D::WaitForReplan(const CreatureSteering2D& answer) {
    const bool waiting = answer.status == Status::Pending;
    // A pending answer is given at least 5 s, longer if replanWaitSeconds exceeds about 1.67. Any
    // other answer, even Unreachable, is passed on after the plain wait, and the cooldown keeps it
    // from starting another recovery at once.
    if (waiting && stateAge > std::max(3 * replanWaitSeconds, 5.0f)) return Fail(Reasons::PathUnavailable);
    if (waiting || stateAge < replanWaitSeconds) return Hold();
    Change(States::Observing);
    PauseObservation();
    cooldown = attemptCooldown;
    return answer;
}

CreatureSteering2D CreatureRouteRecovery2D::TestBypass(float dt) {
    // Pressed against a wall it has no room to take off: first it steps back.
    constexpr float MostRetreat = 1.2f;   // s
    if (stateAge < MostRetreat && creature->SupportCount > 0 && !Jetpack()->HasRoomToTakeOff(motor->obstacles) &&
        queries.HasSafeFootingAhead(*creature, -direction, motor->obstacles, 0.5f * creature->SizeScale())) {
        return BackOff();
    }
    probeDelay -= dt;
    if (probeDelay > 0) return Hold();
    probeDelay = 0.16f;
    // Three probes at most, 0.16 s apart. At size 1 and the default distance they look 3.2, 4 and
    // 4.8 units ahead, as probeIndex goes from 0 to 2.
    if (!TryPlanBypass()) return ++probeIndex < 3 ? Hold() : Fail(Reasons::NoSafeBypass);
    Jetpack()->RearmTakeoff();
    bypassStage = 0;
    Change(States::Bypassing);
    return Bypass();
}

// Up, over, and down on good ground ahead.
bool CreatureRouteRecovery2D::TryPlanBypass() {
    const CreatureJetpack2D* jetpack = Jetpack();
    if (!jetpack || !jetpack->landingPlanner) return false;
    const float s = creature->SizeScale(), margin = 0.06f * s;
    const Vector2 at = creature->Position();
    const Vector2 ahead = at + Vector2(s * (bypassDistance + 0.8f * static_cast<float>(probeIndex)) * direction, 0);
    CreatureLandingIssue2D why;
    if (!jetpack->landingPlanner->TryEvaluateAt(ahead, motor->obstacles, bypassSite, why)) return false;
    // The crossing height is taken from the higher of start and landing. With the start at 1, the
    // site at 2 and size 1, it crosses at 4.4.
    const Vector2 site = bypassSite.BodyPoint(), lift(at.x, std::max(at.y, site.y) + s * bypassHeight), over(site.x, lift.y);
    // The body must fit at the top, and the legs up, across and down must be clear. Bypass flies
    // these same legs.
    if (!queries.BodyClear(*creature, lift, motor->obstacles, margin, 0) || !queries.CorridorClear(*creature, at, lift, motor->obstacles, margin) ||
        !queries.CorridorClear(*creature, lift, over, motor->obstacles, margin) ||
        !queries.CorridorClear(*creature, over, site, motor->obstacles, margin)) {
        return false;
    }
    liftPoint = lift;
    return true;
}

CreatureSteering2D CreatureRouteRecovery2D::Bypass() {
    // The site is checked and its point read again on every call, so the hop does not go on toward
    // ground that has been lost.
    if (!bypassSite.Valid()) return Fail(Reasons::SupportLost);
    // stateAge is not reset between stages, so the limit covers the whole hop.
    if (stateAge > bypassTimeout) return Fail(Reasons::BypassTimeout);
    const float s = creature->SizeScale();
    const Vector2 site = bypassSite.BodyPoint();
    // The middle stage stays at least one body size above the site, even if the site has risen
    // since the probe: with liftPoint at 4.4 and the site now at 4, it is 5.
    const CreatureRoutePoint2D stages[] = {{liftPoint, Mode::Fly}, {{site.x, std::max(liftPoint.y, site.y + s)}, Mode::Fly}, {site, Mode::Land}};
    const CreatureSteering2D steering = CreatureSteeringMath2D::Toward(*creature, stages[bypassStage], 0.3f * s);
    if (steering.status != Status::Arrived) return steering;
    if (++bypassStage < 3) return Hold();
    Replan(creature->Position());
    // Has to follow Replan, which sets WaitingForReplan. Leaving Bypassing here also keeps
    // bypassStage, now 3, from indexing the stages.
    Change(States::Observing);
    cooldown = attemptCooldown;
    PauseObservation();
    return Hold();
}
