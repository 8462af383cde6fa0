/*
 * Runs the flight pack's state machine from stowed to flying, and the folding away after a
 * landing. Simulate is the entry for a step: it ages the timers, lets CancelByInput and then
 * ReadWishes turn the request into wishes, moves the pods, and hands over to the step method of
 * the current state, which picks the output and may change the state. Thrust and the landing flags
 * are then derived from the state that results. The landing steps are called through the same
 * switch and share the timers and flags kept here.
 */
#include "game/creatures2d/motion/CreatureJetpack2D.h"

#include "engine/object/Describe.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

using enum CreatureJetpackState2D;
using Mode = CreatureTravelMode2D;

DESCRIBE_ENUM(CreatureJetpackState2D, Stowed, Deploying, Takeoff, Flying, Landing, Settling, Retracting)
DESCRIBE(CreatureJetpack2D, flightEnabled, installFlightMotionIfMissing, defaultFlightFeel, deploySeconds, takeoffSeconds,
         retractSeconds, groundedConfirmSeconds, landingDescentInput, takeoffClearance, maximumFlightSeconds, autoLandNearGround,
         installLandingPlannerIfMissing, landingPlanner, autoLandingProbeInterval, autoLandingGraceSeconds, minimumLandingFeet,
         supportAcquireTimeout, allowManualLandingCancel, manualCancelThreshold, manualCancelGraceSeconds, onDeploy, onIgnition,
         onShutdown, onLanded, onStowed, onTakeoffBlocked, onLandingAborted, onLandingUnavailable, RearmTakeoff)

bool CreatureJetpack2D::PassiveLanding() const { return creature && creature->tuning && creature->tuning->IsMech(); }

// A null owner leaves `bound` false, so EnsureBound looks again on its next call.
void CreatureJetpack2D::Bind(Ref<ProceduralCreature2D> owner) {
    creature = owner;
    bound = static_cast<bool>(owner);
    if (!bound) return;
    flightMotion = owner->object->Get<CreatureFlightMotion2D>();
    // Only a motion added here gets the default feel; one that is already on the object keeps its
    // own settings.
    if (!flightMotion && installFlightMotionIfMissing) {
        flightMotion = owner->object->Add<CreatureFlightMotion2D>();
        flightMotion->SetFeel(defaultFlightFeel);
    }
    // An assigned planner wins, then one found on the same object, then a new one if that is
    // allowed.
    if (!landingPlanner) landingPlanner = owner->object->Get<CreatureLandingPlanner2D>();
    if (!landingPlanner && installLandingPlannerIfMissing) landingPlanner = owner->object->Add<CreatureLandingPlanner2D>();
    if (landingPlanner) landingPlanner->Bind(owner);
    owner->RefreshFlightMotionBinding();
}

void CreatureJetpack2D::EnsureBound() {
    if (!bound) Bind(object->Get<ProceduralCreature2D>());
}

void CreatureJetpack2D::ChangeState(CreatureJetpackState2D next) {
    // Staying in the same state lets stateTime run on and raises nothing.
    if (State == next) return;
    State = next;
    // State and time are set before the listeners run, so one that calls back in finds the new
    // state.
    stateTime = 0;
    StateChanged.Raise(next);
}

void CreatureJetpack2D::SetEngine(bool on) {
    // The step methods call this again and again; the events fire only when the engine really
    // changes.
    if (EngineRunning == on) return;
    EngineRunning = on;
    if (on) onIgnition.Raise();
    else onShutdown.Raise();
}

// Puts the pack back to Stowed. State is written directly, so StateChanged does not fire, and
// without `shutdownEvent` the engine goes off silently too. The counts of landings, aborts and
// cancels are kept.
void CreatureJetpack2D::ResetForSpawn(bool shutdownEvent) {
    if (shutdownEvent) SetEngine(false);
    EngineRunning = false;
    State = Stowed;
    Thrust = Deployment = 0;
    stateTime = groundedTime = airTime = blockedCooldown = autoProbeCountdown = autoLandingInhibit = landingRetryDelay = 0;
    Exhausted = rearmRequired = previousFly = previousUp = autoApproach = landingWarningSent = LandingUnavailable = false;
    landingEntryInput = {};
    LastLandingIssue = CreatureLandingIssue2D::None;
    if (creature) {
        creature->LandingTransitionActive = false;
        creature->SetFlight(false, true);
    }
    if (flightMotion) flightMotion->ResetState();
    if (landingPlanner) landingPlanner->ResetPlanner();
}

CreatureMoveIntent2D CreatureJetpack2D::Simulate(const CreatureMoveIntent2D& requested, float dt, LayerMask obstacles, bool directControl) {
    EnsureBound();
    // With no time to pass, neither the timers nor the state move.
    if (!creature || !creature->Ready || dt <= 0) return CreatureMoveIntent2D::Idle();
    if (!flightMotion) flightMotion = creature->FlightMotion;
    if (!creature->MotorEnabled) {
        ResetForSpawn(false);
        return CreatureMoveIntent2D::Idle();
    }
    stateTime += dt;
    for (float* timer : {&blockedCooldown, &autoLandingInhibit, &landingRetryDelay}) *timer = std::max(*timer - dt, 0.0f);

    Request request{requested, dt, obstacles, directControl};
    // Must run before ReadWishes: it may turn the mode into Fly or clear rearmRequired, and the
    // wishes are worked out from both.
    CancelByInput(request);
    ReadWishes(request);
    const bool folded = State == Stowed || State == Retracting;
    // Moves at a rate that covers the full range in the set time: at 0.35 s and dt 0.02 it gains
    // about 0.057 a step and is open after 18. The floor of 0.05 s keeps a zero setting from
    // dividing by zero.
    Deployment = MoveTowards(Deployment, folded ? 0 : 1, dt / std::max(folded ? retractSeconds : deploySeconds, 0.05f));

    CreatureMoveIntent2D out = StepState(request);
    // Done after the step, because one that has just entered Landing still returns its flying
    // output. Here that is replaced, so a mech falls from the first step on.
    if (PassiveLanding() && (State == Landing || State == Settling)) {
        CutLandingThrust();
        out.input = {};
        out.mode = Mode::Land;
        out.keepAirborne = false;
    }
    if (EngineRunning && creature->Flying) {
        // Hovering gives 0.5, and full climb with full sideways input gives 1.03, cut to 1.
        // Descending takes nothing off. Takeoff is left out because StepTakeoff sets its own
        // thrust.
        if (State != Takeoff) Thrust = Clamp01(0.5f + 0.45f * std::max(out.input.y, 0.0f) + 0.08f * std::fabs(out.input.x));
    } else if (State != Takeoff) {
        Thrust = 0;
    }
    creature->LandingTransitionActive = State == Landing || State == Settling;
    if (flightMotion) flightMotion->SetLandingApproach(creature->LandingTransitionActive);
    return out;
}

void CreatureJetpack2D::ReadWishes(Request& request) {
    const bool fly = request.move.mode == Mode::Fly, up = request.move.input.y > 0.2f;
    // UpdateRearm needs fly and up as they were in the last step, so they are overwritten only
    // after this call.
    request.fresh = CreatureLandingMath2D::UpdateRearm(rearmRequired, fly, up, previousFly, previousUp);
    previousFly = fly;
    previousUp = up;
    request.wantsFlight = fly && CanRequestFlight() && !rearmRequired;
    // Letting go of fly, disabled flight, exhaustion or a pending rearm each ask for a landing.
    request.wantsLanding = !(fly && flightEnabled && !Exhausted) || rearmRequired;
    if (!creature->Flying) return;
    airTime += request.dt;
    if (maximumFlightSeconds <= 0 || airTime < maximumFlightSeconds) return;
    // The limit is found after the wishes were set, so they are overridden here and the landing is
    // asked for in this same step.
    Exhausted = true;
    request.wantsFlight = false;
    request.wantsLanding = true;
}

CreatureMoveIntent2D CreatureJetpack2D::StepState(Request& request) {
    switch (State) {
    case Stowed: return StepStowed(request);
    case Deploying: return StepDeploying(request);
    case Takeoff: return StepTakeoff(request);
    case Flying: return StepFlying(request);
    case Landing: return StepLanding(request);
    case Settling: return StepSettling(request);
    case Retracting: return StepRetracting(request);
    }
    return request.move;
}

void CreatureJetpack2D::BlockTakeoff() {
    // Holds StepStowed back for 0.7 s. Otherwise a held fly command would repeat the room test and
    // the event in each step.
    blockedCooldown = 0.7f;
    onTakeoffBlocked.Raise();
}

namespace {

// Works on a copy, so the other fields of the request pass through. Jump is dropped unless the
// caller hands it in.
CreatureMoveIntent2D With(CreatureMoveIntent2D move, Vector2 input, Mode mode, bool jump = false) {
    move.input = input;
    move.mode = mode;
    move.jump = jump;
    return move;
}

}

CreatureMoveIntent2D CreatureJetpack2D::StepStowed(const Request& request) {
    SetEngine(false);
    Thrust = 0;
    // Air time and exhaustion clear only with a foot on something, not merely because the pods are
    // folded.
    if (creature->SupportCount > 0) {
        airTime = 0;
        Exhausted = false;
    }
    if (request.wantsFlight && blockedCooldown <= 0) {
        if (HasRoomToTakeOff(request.obstacles)) {
            ChangeState(CreatureJetpackState2D::Deploying);
            onDeploy.Raise();
        } else {
            BlockTakeoff();
        }
    }
    // A jump is held back while flight is wanted, so one command does not both jump and unfold the
    // pods.
    return With(request.move, {request.move.input.x, 0}, Mode::Walk, request.move.jump && !request.wantsFlight);
}

bool CreatureJetpack2D::HasRoomToTakeOff(LayerMask obstacles) {
    const float s = creature->SizeScale();
    const Vector2 up(0, takeoffClearance * s);
    // Tests both the place above and the way up to it. With a clearance of 0.8, a size scale of 2
    // needs 1.6.
    return queries.BodyClear(*creature, creature->Position() + up, obstacles, 0.02f * s, 0) && queries.FlightStepClear(creature.get(), up, obstacles);
}

CreatureMoveIntent2D CreatureJetpack2D::StepDeploying(const Request& request) {
    if (!request.wantsFlight) {
        ChangeState(CreatureJetpackState2D::Retracting);
    } else if (Deployment >= 0.999f) {
        // Tested again, since something may have moved overhead while the pods unfolded.
        if (queries.FlightStepClear(creature.get(), {0, takeoffClearance * creature->SizeScale()}, request.obstacles)) {
            creature->tuning->canFly = true;
            creature->SetFlight(true, true);
            SetEngine(true);
            airTime = 0;
            ChangeState(CreatureJetpackState2D::Takeoff);
        } else {
            ChangeState(CreatureJetpackState2D::Retracting);
            BlockTakeoff();
        }
    }
    return CreatureMoveIntent2D::Idle();
}

CreatureMoveIntent2D CreatureJetpack2D::StepTakeoff(const Request& request) {
    Thrust = 1;
    CreatureMoveIntent2D out = With(request.move, {0.3f * request.move.input.x, 0.9f}, Mode::Fly);
    out.keepAirborne = true;
    // A wish to land waits until the climb is over: fly released after 0.1 s still rises until
    // 0.55 s by default.
    if (stateTime < takeoffSeconds) return out;
    if (request.wantsLanding) BeginLanding(request.move, false, request.obstacles);
    else ChangeState(CreatureJetpackState2D::Flying);
    return out;
}

CreatureMoveIntent2D CreatureJetpack2D::StepFlying(const Request& request) {
    SetEngine(true);
    creature->SetFlight(true, true);
    CreatureMoveIntent2D out = With(request.move, request.move.input, Mode::Fly);
    if (request.wantsLanding) {
        // After a landing that timed out, this delay keeps it flying for a while before the next
        // try.
        if (landingRetryDelay <= 0) BeginLanding(request.move, false, request.obstacles);
    } else if (autoLandNearGround && ProbeAutoLanding(request)) {
        out.input = {};
    }
    return out;
}

CreatureMoveIntent2D CreatureJetpack2D::StepRetracting(const Request& request) {
    SetEngine(false);
    // Unfolding resumes from the present Deployment; the pods need not close first.
    if (request.wantsFlight) {
        ChangeState(CreatureJetpackState2D::Deploying);
        onDeploy.Raise();
    } else if (Deployment <= 0.001f) {
        ChangeState(CreatureJetpackState2D::Stowed);
        onStowed.Raise();
    }
    return With(request.move, {request.move.input.x, 0}, Mode::Walk);
}
