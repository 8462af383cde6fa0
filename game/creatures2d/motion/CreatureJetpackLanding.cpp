// How a jetpack brings its creature down.
#include "engine/physics/Body.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Issues = CreatureLandingIssue2D;
using Mode = CreatureTravelMode2D;
using States = CreatureJetpackState2D;

namespace {

// Clears jump, so that a held one does not go off in the middle of a landing.
CreatureMoveIntent2D Towards(CreatureMoveIntent2D move, Vector2 input, Mode mode) {
    move.input = input;
    move.mode = mode;
    move.jump = false;
    return move;
}

}

// Whoever steers may climb out of a landing, or push away from one that leads nowhere; not with an exhausted pack.
void CreatureJetpack2D::CancelByInput(Request& request) {
    const bool approaching = State == States::Landing || State == States::Settling;
    if (!allowManualLandingCancel || (!approaching && State != States::Flying) || Exhausted) return;
    // Pushing up counts as asking for flight even if the mode says otherwise, but not while a
    // landing point is given. With the default threshold of 0.22 an input of 0.3 is enough; the
    // floor of 0.1 keeps a tiny setting from reacting to a slight touch.
    if (request.direct && !request.move.hasLandingPoint && request.move.input.y > std::max(manualCancelThreshold, 0.1f)) {
        request.move.mode = Mode::Fly;
    }
    if (!approaching) return;
    // At size scale 1 this means slower than 0.2 after 0.65 s in the state.
    const bool stalled = stateTime > 0.65f && creature->Velocity().LengthSquared() < 0.04f * creature->SizeScale();
    const bool failed = LandingUnavailable || (SafePlanner() && !landingPlanner->HasSite());
    if (CreatureLandingEscapeRules2D::ShouldCancel(request.direct, approaching, request.move, landingEntryInput, stateTime, failed || stalled,
                                                   manualCancelThreshold)) {
        ResumeFlightControl(request.move.input);
    }
}

bool CreatureJetpack2D::ResumeFlightControl(Vector2 input) {
    EnsureBound();
    const bool inAir = State == States::Flying || State == States::Landing || State == States::Settling;
    // A refusal leaves the landing as it was. Stowed and the other states outside the air do not
    // qualify.
    if (!CreatureMath2D::Finite(input) || !creature || !creature->Ready || !creature->MotorEnabled || !flightEnabled || !inAir) return false;
    CancelLanding();
    // A rearm left pending would make ReadWishes ask for a landing again, and with no retry delay
    // StepFlying would start it at once.
    rearmRequired = landingWarningSent = false;
    landingRetryDelay = 0;
    LastLandingIssue = Issues::None;
    // Keeps ProbeAutoLanding quiet for at least 0.2 s, or it could pick the same ground again
    // straight away.
    autoLandingInhibit = std::max(manualCancelGraceSeconds, 0.2f);
    creature->SetFlight(true, false);
    creature->LandingTransitionActive = false;
    if (flightMotion) flightMotion->SetLandingApproach(false);
    SetEngine(true);
    ChangeState(States::Flying);
    ++ManualLandingCancels;
    return true;
}

bool CreatureJetpack2D::BeginEmergencyDescent() {
    EnsureBound();
    if (!creature || !creature->Ready || !creature->MotorEnabled || (State == States::Stowed && !creature->Flying)) return false;
    CancelLanding();
    creature->SetFlight(false, false);
    creature->LandingTransitionActive = false;
    if (flightMotion) flightMotion->SetLandingApproach(false);
    SetEngine(false);
    Thrust = 0;
    // Comes after CancelLanding, which clears LandingUnavailable. The pending rearm stops a fly
    // command that is still held from counting as a wish to fly.
    rearmRequired = LandingUnavailable = true;
    blockedCooldown = std::max(blockedCooldown, 0.8f);
    SignalAbort(Issues::LandingTimeout);
    // Goes to Retracting and not to Landing, so the pods fold during the fall and no landing step
    // runs.
    ChangeState(States::Retracting);
    return true;
}

void CreatureJetpack2D::BeginLanding(const CreatureMoveIntent2D& request, bool automatic, LayerMask mask) {
    autoApproach = automatic;
    // Kept so that CancelByInput can have later input judged against what was held when the
    // landing began.
    landingEntryInput = request.input;
    landingWarningSent = LandingUnavailable = false;
    LastLandingIssue = Issues::Searching;
    if (SafePlanner()) {
        Vector2 hint = creature->Position();
        RayHit ground;
        if (request.hasLandingPoint) {
            hint = request.landingPoint;
        } else if (queries.GroundRay(hint, 60 * creature->SizeScale(), mask, creature.get(), ground)) {   // from high above, too
            // The hint is where the body would stand, not the ground itself: flat ground at y 2
            // with a standHeight of 1.5 gives y 3.5. A given landing point takes precedence, and
            // without any ground the creature's own position serves.
            hint = ground.point + ground.normal * creature->tuning->standHeight;
        }
        landingPlanner->Begin(hint);
    }
    ChangeState(States::Landing);
    if (PassiveLanding()) CutLandingThrust();
}

// Flying low and slow over good ground, it lands by itself.
bool CreatureJetpack2D::ProbeAutoLanding(const Request& request) {
    const Vector2 input = request.move.input;
    if (request.move.keepAirborne || autoLandingInhibit > 0) return false;
    // Steering sideways by hand means passing over, unless it also pushes down: x 0.3 with y 0
    // stops here, x 0.3 with y -0.1 goes on.
    if (request.direct && std::fabs(input.x) >= manualCancelThreshold && input.y >= -0.08f) return false;
    autoProbeCountdown -= request.dt;
    if (autoProbeCountdown > 0) return false;
    // Spaces out the costlier ground tests below, by at least 0.05 s.
    autoProbeCountdown = std::max(autoLandingProbeInterval, 0.05f);
    RayHit ground;
    if (!queries.TryLandingSurface(*creature, request.obstacles, ground) || ground.fraction <= 1e-5f) return false;

    const CreatureTuning& t = *creature->tuning;
    const Vector2 at = creature->Position(), normal = ground.normal;
    // Speed is taken relative to the ground, so hovering along with a moving platform counts as no
    // drift.
    const Vector2 drift = creature->Velocity() - (ground.body ? ground.body->VelocityAt(at) : Vector2());
    const bool longEnough = airTime > std::max(autoLandingGraceSeconds, takeoffSeconds);
    // Height and drift are split along and across the ground's normal, so a slope is judged by its
    // own surface and not by the world's up.
    if (!CreatureLandingMath2D::AutoLandingAllowed(false, longEnough, input.y, Dot(at - ground.point, normal), t.standHeight, t.landingMargin,
                                                   Dot(drift, normal), Cross(drift, normal), std::sqrt(creature->SizeScale()))) {
        return false;
    }
    CreatureLandingSite2D site;
    Issues why;
    if (!SafePlanner() || !landingPlanner->TryEvaluateAt(ground.point + normal * t.standHeight, request.obstacles, site, why)) return false;
    // Getting here means fly is still held, since StepFlying probes only when no landing is
    // wanted. The flag makes ReadWishes treat that old command as a wish to land.
    rearmRequired = true;
    BeginLanding(request.move, true, request.obstacles);
    // Must follow BeginLanding, which starts the planner on a mere hint; this puts the site just
    // checked in its place.
    landingPlanner->BeginAt(site);
    return true;
}

void CreatureJetpack2D::WarnUnavailable() {
    LandingUnavailable = true;
    // The event fires once for a landing attempt, though this may be called in each step of it.
    // BeginLanding and ResumeFlightControl clear the mark.
    if (std::exchange(landingWarningSent, true)) return;
    onLandingUnavailable.Raise();
}

// False: the site was lost.
bool CreatureJetpack2D::TickPlanner(const Request& request) {
    // Compares the count before and after, so a site that is lost and replaced within the same
    // tick is still noticed.
    const int invalidated = landingPlanner->InvalidatedSites;
    landingPlanner->Tick(request.dt, request.obstacles);
    return landingPlanner->InvalidatedSites == invalidated;
}

CreatureMoveIntent2D CreatureJetpack2D::StepLanding(const Request& request) {
    const CreatureMoveIntent2D& move = request.move;
    if (WantsAway(request)) {
        CancelLanding();
        creature->SetFlight(true, !PassiveLanding());
        SetEngine(true);
        ChangeState(States::Flying);
        return Towards(move, move.input, Mode::Fly);
    }
    if (PassiveLanding()) return StepPassiveLanding(request);

    SetEngine(true);
    creature->SetFlight(true, true);
    // With no planner it stays up under power with no input, and warns, instead of descending.
    if (!SafePlanner()) {
        LastLandingIssue = Issues::NoSafeSite;
        WarnUnavailable();
        return Towards(move, {}, Mode::Land);
    }
    CreatureLandingPlanner2D& planner = *landingPlanner;
    // An automatic approach keeps the site it chose; only a landing that was asked for follows a
    // moving goal.
    if (move.hasLandingPoint && !autoApproach) planner.UpdateGoal(move.landingPoint);
    // Losing a site is counted and reported, but the state stays Landing and the planner is still
    // asked for input.
    if (!TickPlanner(request)) SignalAbort(planner.Issue);
    bool mayTransferSupport;
    const Vector2 input = planner.LandingInput(request.dt, request.obstacles, mayTransferSupport, landingDescentInput);
    const bool inTime = planner.Age <= planner.settings->landingTimeout;
    if (planner.HasSite() && inTime) LandingUnavailable = false;
    LastLandingIssue = planner.Issue;
    // Checked before the timeout, so a descent that arrives in its last moment still counts.
    // Flight goes off here because HasStableLandingSupport rejects a flying body.
    if (mayTransferSupport) {
        creature->SetFlight(false, true);
        groundedTime = 0;
        ChangeState(States::Settling);
        return Towards(move, {}, Mode::Land);
    }
    if (!planner.SearchExhausted && inTime) return Towards(move, input, Mode::Land);
    WarnUnavailable();
    // An exhausted search alone does not end the approach: it warns and follows the planner's
    // input until time runs out.
    if (inTime) return Towards(move, input, Mode::Land);

    LastLandingIssue = Issues::LandingTimeout;
    planner.ResetPlanner();
    autoApproach = false;
    // Without this pause StepFlying would begin the next landing in the following step if one is
    // still wanted.
    landingRetryDelay = 0.65f;
    ChangeState(States::Flying);
    return Towards(move, move.mode == Mode::Fly && request.direct ? move.input : Vector2(), Mode::Fly);
}

// The planner runs only to follow the site and report trouble; its steering input is not asked
// for, because there is no thrust to use it. The feet alone decide when to settle, even if no site
// was found.
CreatureMoveIntent2D CreatureJetpack2D::StepPassiveLanding(const Request& request) {
    CutLandingThrust();
    if (SafePlanner()) {
        CreatureLandingPlanner2D& planner = *landingPlanner;
        if (request.move.hasLandingPoint && !autoApproach) planner.UpdateGoal(request.move.landingPoint);
        if (!TickPlanner(request)) SignalAbort(planner.Issue);
        LastLandingIssue = planner.Issue;
        LandingUnavailable = planner.SearchExhausted;
        if (planner.Age > planner.settings->landingTimeout) {
            LandingUnavailable = true;
            LastLandingIssue = Issues::LandingTimeout;
        }
    } else {
        LandingUnavailable = true;
        LastLandingIssue = Issues::NoSafeSite;
    }
    if (LandingUnavailable) WarnUnavailable();
    if (HasStableLandingSupport()) {
        groundedTime = 0;
        ChangeState(States::Settling);
    }
    return Towards(request.move, {}, Mode::Land);
}

CreatureMoveIntent2D CreatureJetpack2D::StepSettling(const Request& request) {
    Thrust = 0;
    const CreatureMoveIntent2D out = Towards(request.move, {}, Mode::Walk);
    if (WantsAway(request)) {
        CancelLanding();
        creature->SetFlight(true, true);
        SetEngine(true);
        // Goes through Takeoff and not straight to Flying, so it gets the full push off the
        // ground.
        ChangeState(States::Takeoff);
        return out;
    }
    if (HasStableLandingSupport()) {
        // Counts unbroken footing: a single bad step sets it back to 0 below. At 0.16 s and dt
        // 0.02 that is about 8 good steps in a row.
        groundedTime += request.dt;
        if (groundedTime >= std::max(groundedConfirmSeconds, 0.05f)) Touchdown(request);
        return out;
    }
    groundedTime = 0;
    if (SafePlanner()) {
        const bool kept = TickPlanner(request) && landingPlanner->HasSite();
        // A lost site matters here only if no foot holds. With some support left, it may go on
        // looking for better footing until the timeout.
        if (!kept && creature->SupportCount == 0) {
            RecoverLift(Issues::PlatformLost);
            return out;
        }
    }
    // Measured from entering Settling and not from the last good footing. The default 1.1 s
    // becomes 2.2 s at size scale 4.
    if (stateTime > std::max(supportAcquireTimeout, 0.3f) * std::sqrt(creature->SizeScale())) RecoverLift(Issues::InsufficientFootSupport);
    return out;
}

void CreatureJetpack2D::Touchdown(const Request& request) {
    creature->SetFlight(false, true);
    SetEngine(false);
    airTime = 0;
    Exhausted = autoApproach = LandingUnavailable = false;
    // If fly is still held, a new command is needed; otherwise it would take off again right after
    // landing.
    rearmRequired = request.move.mode == Mode::Fly;
    LastLandingIssue = Issues::None;
    ++CompletedLandings;
    // Raised while State is still Settling. The planner is reset after both events, so listeners
    // can still read its site.
    onLanded.Raise();
    ChangeState(States::Retracting);
    if (landingPlanner) landingPlanner->ResetPlanner();
}

// It stands on enough feet, on one piece of ground, with its middle between them, and hardly moves.
bool CreatureJetpack2D::HasStableLandingSupport() const {
    if (!creature || creature->Flying || creature->Legs.empty()) return false;
    const CreatureTuning& t = *creature->tuning;
    const float walkable = std::cos(t.maxSlope * DegToRad);
    // A creature with fewer legs than the setting asks for needs all of them: one leg with a
    // minimum of 2 requires 1.
    const int required = Clamp(minimumLandingFeet, 1, static_cast<int>(creature->Legs.size()));
    const SurfaceAnchor2D* support = nullptr;
    Vector2 tangent;
    float low = Infinity, high = -Infinity;
    int feet = 0;
    for (const ProceduralLeg2D& leg : creature->Legs) {
        if (!leg.Holds() || !CreatureLandingSite2D::Active(leg.anchor)) continue;
        const Vector2 point = leg.anchor.Point(), normal = leg.anchor.Normal();
        // Leaves out feet on ground that is too steep and legs stretched almost straight. With a
        // maxSlope of 60 the normal's y must be at least 0.5.
        if (normal.y < walkable || Distance(creature->Hip(leg), point) > 0.995f * t.legLength) continue;
        if (!support) {
            support = &leg.anchor;
            // The first foot that counts sets the direction along the ground: a normal of (0, 1)
            // gives (1, 0).
            tangent = {normal.y, -normal.x};
        } else if (!CreatureLandingEscapeRules2D::SameSupport(*support, leg.anchor)) {
            // A foot on a different support fails the whole test, since the two could move apart.
            return false;
        }
        ++feet;
        low = std::min(low, Dot(tangent, point));
        high = std::max(high, Dot(tangent, point));
    }
    if (feet < required) return false;
    const Vector2 at = creature->Position();
    const float middle = Dot(tangent, at), margin = 0.25f * t.bodyRadius;
    // Feet at 1 and 3 along the ground with a bodyRadius of 0.4 allow the middle to lie from 0.9
    // to 3.1.
    if (middle < low - margin || middle > high + margin) return false;
    const Vector2 ground = support->body ? support->body->VelocityAt(at) : Vector2();
    // Relative to the support, so standing on a moving platform passes. The limit is 1.3 at size
    // scale 1 and 2.6 at 4.
    return (creature->Velocity() - ground).Length() < 1.3f * std::sqrt(creature->SizeScale());
}

// Clears only the approach itself. State, engine and flight are left as they are, so the caller
// must set them next.
void CreatureJetpack2D::CancelLanding() {
    autoApproach = LandingUnavailable = false;
    groundedTime = 0;
    if (landingPlanner) landingPlanner->ResetPlanner();
}

void CreatureJetpack2D::CutLandingThrust() {
    creature->SetFlight(false, false);
    SetEngine(false);
    Thrust = 0;
}

void CreatureJetpack2D::SignalAbort(CreatureLandingIssue2D why) {
    // Issue and count are set before the event, so listeners can read them. The state is left to
    // the caller.
    LastLandingIssue = why;
    ++AbortedApproaches;
    onLandingAborted.Raise();
}

// Back into the air, or for a mech back to falling, to try again.
void CreatureJetpack2D::RecoverLift(CreatureLandingIssue2D why) {
    SignalAbort(why);
    groundedTime = 0;
    // Done outside TickPlanner, which takes its count afresh at each call, so this loss is not
    // reported a second time.
    if (landingPlanner && landingPlanner->HasSite()) landingPlanner->Invalidate(why);
    if (PassiveLanding()) {
        CutLandingThrust();
    } else {
        creature->SetFlight(true, false);
        if (flightMotion) flightMotion->ResetState();
        SetEngine(true);
    }
    // Restarts stateTime but keeps autoApproach, so after an automatic approach it still takes a
    // fresh command to fly away.
    ChangeState(States::Landing);
}
