// How a creature's brain gets from place to place and back to the ground.
#include "engine/object/Object.h"
#include "engine/time/ProfilerSample.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureRouteRecovery2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Decision = CreatureFlightDecision2D;
using Mode = CreatureTravelMode2D;
using States = CreatureAgentState2D;
using Status = CreatureNavStatus2D;

// --- Orders -----------------------------------------------------------------------------------------------------------

void CreatureAgent2D::TravelTo(Vector2 point) {
    // An order with a bad point, or to a dead creature, leaves the present journey alone. The
    // other ways to travel go through here first and then add their own flag.
    if (!CreatureMath2D::Finite(point) || !alive) return;
    if (!autonomous || !OwnsControl()) SetAutonomous(true);
    EndTravel();
    travelDestination = point;
    travelling = true;
    DropPlans();
    const CreatureJetpack2D* jetpack = motor ? motor->jetpack.get() : nullptr;
    // A landing already begun isn't broken off by a new order. Its goal moves to the new point
    // only if the jetpack has no usable landing site yet.
    if (landingCommitted && jetpack && (jetpack->LandingUnavailable || !jetpack->landingPlanner || !jetpack->landingPlanner->HasSite())) {
        landingHint = point;
    }
    retryAt = 0;
    Change(States::Travel);
}

// The point is kept in the anchor's own space, and TickTravel turns it into a world point anew
// each step. If the anchor slides 2 units to the right, so does the destination.
void CreatureAgent2D::TravelTo(Ref<Object> anchor, Vector2 localBodyPoint) {
    if (!anchor || !CreatureMath2D::Finite(localBodyPoint)) return;
    TravelTo(anchor->PointToWorld(localBodyPoint).XY());
    travelAnchor = anchor;
    travelLocalPoint = localBodyPoint;
    anchoredTravel = true;
}

void CreatureAgent2D::TravelToRecovery(Vector2 point) {
    if (!CreatureMath2D::Finite(point) || !alive) return;
    TravelTo(point);
    singleSupportTransit = true;
}

void CreatureAgent2D::TravelToSearch(Vector2 point) {
    if (!CreatureMath2D::Finite(point) || !alive) return;
    TravelTo(point);
    searchTravel = travelling;
}

// Clears the wait after a failed route, so the next step may ask again at once; the flight
// permission goes too, so it tries walking first.
void CreatureAgent2D::RetryNavigation() {
    retryAt = 0;
    flightBudget.Revoke();
    if (recovery) recovery->ResetRecovery();
    if (navigation && creature) navigation->ResetNavigation();
}

void CreatureAgent2D::TickTravel(float dt) {
    Change(States::Travel);
    if (anchoredTravel) {
        // With its anchor gone the destination means nothing, so it lands or stands still. The
        // journey isn't ended here, and this branch is taken again each step until another order
        // comes.
        if (!travelAnchor || !travelAnchor->Active()) {
            WaitReason = "Destination support disappeared";
            NavigationStatus = Status::Unreachable;
            if (recovery) recovery->PauseObservation();
            if (AirOrJetBusy()) LandNow(Decision::LandingToRest, dt);
            else StopOwned();
            return;
        }
        travelDestination = travelAnchor->PointToWorld(travelLocalPoint);
    }
    Navigate(travelDestination, dt, true);
    if (NavigationStatus != Status::Arrived) return;
    searchTravel = travelling = anchoredTravel = false;
    // Patrolling runs around home, so it moves to where the journey ended; otherwise the creature
    // would walk back.
    home = creature->Position();
    Change(States::Recover);
}

// --- One step on the way ----------------------------------------------------------------------------------------------

void CreatureAgent2D::Navigate(Vector2 destination, float dt, bool permitFlight) {
    // Asks for steering once, on foot unless it is airborne or already permitted to fly. If that
    // way is blocked and the flight budget now gives leave, it asks a second time within the same
    // step with flight allowed. Route recovery may then change the answer before it is submitted
    // or handed to StopOnRoute.
    static ProfilerSample sample("DUV.Agent.Navigate");
    auto running = sample.Begin();
    if (!navigation || !navigation->ActiveAndEnabled()) {
        NavigationStatus = Status::Unreachable;
        WaitReason = "No navigation adapter";
        if (AirOrJetBusy()) LandNow(Decision::LandingToRest, dt);
        else StopOwned();
        return;
    }
    const bool airborne = AirOrJetBusy();
    // The wait holds on the ground only; one in the air still needs steering, or it would have no
    // command.
    if (!airborne && Time::Now() < retryAt) {
        StopOwned();
        Change(States::WaitingForRoute);
        WaitReason = "Route retry cooldown";
        return;
    }
    const float s = creature->SizeScale();
    const bool capable = permitFlight && allowAutomaticFlight && motor->CanFly();
    // In the air flight is allowed whatever the budget says, since a route on foot is of no use
    // there.
    CreatureNavigationRequest2D request{destination, airborne || (capable && flightBudget.Permitted), 0.4f * s, flightPolicy->preferWalking,
                                        flightPolicy->flightCostMultiplier, flightPolicy->takeoffCost * s};
    CreatureSteering2D answer = navigation->GetSteering(request, dt);
    // The motor's word counts too: a route can still say Moving while the body is stuck against
    // something.
    const bool blocked = answer.status == Status::Blocked || answer.status == Status::Unreachable ||
                         (answer.status == Status::Moving && motor->Blocked);
    flightBudget.ObserveGroundBlock(dt, blocked && !airborne, answer.status == Status::Pending || airborne);
    if (blocked && !airborne && !request.allowFlight && flightBudget.TryPermit(capable, LaunchSupported(), *flightPolicy)) {
        FlightDecision = Decision::FlightPermitted;
        if (recovery) recovery->ResetRecovery();
        navigation->ResetNavigation();
        request.allowFlight = true;
        // Zero time, because this step's dt already went into the first request.
        answer = navigation->GetSteering(request, 0);
    } else {
        FlightDecision = airborne                        ? Decision::InTransit
                         : GroundCooldownRemaining() > 0 ? Decision::GroundCooldown
                         : blocked                       ? Decision::GroundRouteBlocked
                                                         : Decision::WalkingFirst;
    }
    if (recovery && recovery->ActiveAndEnabled()) {
        answer = recovery->Filter(answer, request, dt);
        // A step back takes its time; the hop that comes next still needs the permission.
        if (recovery->State != CreatureRecoveryState2D::Observing) flightBudget.Renew();
    }

    if (answer.status != Status::Moving) {
        // A creature that can fly but was asked to walk hasn't given up yet, as the budget may
        // still permit flight. It has once flight was allowed and failed too, or recovery found no
        // way.
        const bool gaveUp = !capable || request.allowFlight || (recovery && recovery->State == CreatureRecoveryState2D::Unreachable);
        StopOnRoute(answer.status, dt, gaveUp);
        return;
    }
    // Only an unbroken run of steps without a path counts toward the landing in StopOnRoute.
    airPathWait = 0;
    NavigationStatus = motor->Blocked ? Status::Blocked : Status::Moving;
    // Submitting this would take off without the budget's leave.
    if (answer.intent.mode == Mode::Fly && !request.allowFlight) {
        NavigationStatus = Status::Blocked;
        StopOwned();
        WaitReason = "Walk-only request returned a flight segment";
        return;
    }
    Submit(answer.intent);
    WaitReason.clear();
}

// In the air it hovers while it waits for a path and lands on arrival or when the wait runs out.
// On the ground it stops, and a route given up starts the retry wait, so it doesn't search again
// every step.
void CreatureAgent2D::StopOnRoute(CreatureNavStatus2D status, float dt, bool gaveUp) {
    NavigationStatus = status;
    if (AirOrJetBusy()) {
        airPathWait += dt;
        if (status == Status::Arrived || airPathWait >= flightPolicy->airbornePathWait) {
            LandNow(Decision::LandingToRest, dt);
            return;
        }
        CreatureMoveIntent2D hover;
        hover.mode = Mode::Fly;
        hover.keepAirborne = true;
        Submit(hover);
        return;
    }
    StopOwned();
    if (status != Status::Unreachable || !gaveUp) return;
    retryAt = Time::Now() + flightPolicy->retryUnavailableRoute;
    flightBudget.Revoke();
    if (recovery) recovery->ResetRecovery();
    navigation->ResetNavigation();
    WaitReason = "Unreachable: bounded retry, no hovering attack";
}

// --- Landing ----------------------------------------------------------------------------------------------------------

void CreatureAgent2D::BeginLanding(CreatureFlightDecision2D reason, const Vector2* hint) {
    // Later calls do nothing until the landing is over, so callers may ask each step; the first
    // reason and hint stand.
    if (landingCommitted) return;
    emergencyDescent = triedFallback = LandingRedirected = false;
    landingCommitted = true;
    landingAge = 0;
    FlightDecision = reason;
    flightBudget.Revoke();
    if (combat) combat->Cancel();
    if (recovery) recovery->PauseObservation();
    if (navigation) navigation->ResetNavigation();

    const float s = creature->SizeScale(), standHeight = creature->tuning->standHeight;
    Vector2 travelHint;
    RayHit ground;
    // The goal is the caller's hint, else the travel destination if it can be landed on, else the
    // ground below. If the ray finds no ground, it is the creature's own position.
    if (hint) {
        landingHint = *hint;
    } else if (travelling && TryTravelLandingHint(travelHint)) {
        landingHint = travelHint;
    } else {
        landingHint = creature->Position();
        if (queries.GroundRay(landingHint + Vector2(0, 0.15f * s), std::max(8 * s, 4 * standHeight), motor->obstacles, creature.get(), ground)) {
            // Landing goals are points of the body's middle, so the hit is raised by the standing
            // height: level ground at y 2 with standHeight 1 gives y 3.
            landingHint = ground.point + ground.normal * standHeight;
        }
    }
    Change(States::LandingForCombat);
}

// Begins and ticks in one step, so the motor gets its landing command at once instead of a step
// later.
void CreatureAgent2D::LandNow(CreatureFlightDecision2D reason, float dt, const Vector2* hint) {
    BeginLanding(reason, hint);
    TickLanding(dt);
}

// Takes the destination only if it is within 8 units at size 1, the planner accepts a site there
// and the body fits through on the way. The hint is then the destination itself, not the planner's
// site.
bool CreatureAgent2D::TryTravelLandingHint(Vector2& hint) {
    hint = creature->Position();
    const float s = creature->SizeScale();
    const CreatureJetpack2D* jetpack = motor->jetpack.get();
    CreatureLandingSite2D site;
    CreatureLandingIssue2D why;
    if (!jetpack || !jetpack->SafePlanner() || !CreatureMath2D::Finite(travelDestination) || Distance(travelDestination, hint) > 8 * s ||
        !jetpack->landingPlanner->TryEvaluateAt(travelDestination, motor->obstacles, site, why) ||
        !queries.CorridorClear(*creature, hint, site.BodyPoint(), motor->obstacles, 0.06f * s)) {
        return false;
    }
    hint = travelDestination;
    return true;
}

bool CreatureAgent2D::TryCombatLandingHint(Vector2& hint) {
    // Set before the checks, so a failed probe waits as long as a good one.
    combatLandingProbeDelay = 0.18f;
    hint = creature->Position();
    const float s = creature->SizeScale(), standHeight = creature->tuning->standHeight;
    const CreatureJetpack2D* jetpack = motor->jetpack.get();
    RayHit ground;
    if (!jetpack || !jetpack->SafePlanner() ||
        !queries.GroundRay(hint + Vector2(0, 0.1f * s), std::max(8 * s, 4 * standHeight), motor->obstacles, creature.get(), ground)) {
        return false;
    }
    hint = ground.point + ground.normal * standHeight;
    CreatureLandingSite2D site;
    CreatureLandingIssue2D why;
    if (!jetpack->landingPlanner->TryEvaluateAt(hint, motor->obstacles, site, why)) return false;
    // The planner's own body point replaces the rough one from the ray.
    hint = site.BodyPoint();
    return true;
}

// Ends in one of two ways: grounded with the engines stowed, or past the deadline, where it drops
// by emergency descent. Until then it repeats the landing command each step, so a changed
// landingHint takes effect on the next.
void CreatureAgent2D::TickLanding(float dt) {
    landingAge += dt;
    if (combat) combat->Cancel();
    if (recovery) recovery->PauseObservation();
    // Tested before the deadline, so touching down on the very last step still counts as landed.
    if (GroundedStowed()) {
        ForgetLanding();
        flightBudget.Revoke();
        airPathWait = 0;
        if (navigation) navigation->ResetNavigation();
        if (recovery) recovery->ResetRecovery();
        Change(States::Stabilizing);
        StopOwned();
        WaitReason = "Settling before combat";
        return;
    }
    CreatureJetpack2D* jetpack = motor->jetpack.get();
    // At least a second is given: the default allows 8 s, and a setting of 0 allows 1 s.
    if (!emergencyDescent && landingAge < std::max(maximumLandingSeconds, 1.0f)) {
        WaitReason = "Land, confirm support, then stow engines";
        if (jetpack && jetpack->LandingUnavailable) TryFallbackLanding();
        CreatureMoveIntent2D land;
        land.mode = Mode::Land;
        land.hasLandingPoint = true;
        land.landingPoint = landingHint;
        Submit(land);
        return;
    }
    // The exchange lets the descent be started once per landing; the steps after it just keep the
    // motor idle until GroundedStowed holds. The count goes up only if the jetpack took the order.
    if (!std::exchange(emergencyDescent, true) && jetpack && jetpack->BeginEmergencyDescent()) ++EmergencyDescents;
    NavigationStatus = Status::Blocked;
    WaitReason = "Landing deadline: engines off, acquiring physical support";
    StopOwned();
}

// Once a landing, back to where it last stood.
void CreatureAgent2D::TryFallbackLanding() {
    WaitReason = "No safe landing (see Jetpack.LastLandingIssue)";
    FlightDecision = Decision::NoSafeLanding;
    // The planner gets the first second to itself before the old foothold is tried.
    if (triedFallback || landingAge <= 1 || !lastGround.Valid()) return;
    // Marked before the corridor is checked, so a blocked way back uses up the one try as well.
    triedFallback = true;
    const float s = creature->SizeScale();
    const Vector2 back = lastGround.Point() + lastGround.Normal() * creature->tuning->standHeight;
    if (queries.CorridorClear(*creature, creature->Position(), back + Vector2(0, s), motor->obstacles, 0.06f * s)) landingHint = back;
}

bool CreatureAgent2D::CanRedirectLanding() const {
    const CreatureJetpack2D* jetpack = motor ? motor->jetpack.get() : nullptr;
    // No change of goal in the last half second before the deadline: with the default 8 s it must
    // come before 7.5 s.
    return landingCommitted && !emergencyDescent && !LandingRedirected && autonomous && OwnsControl() && creature && creature->Flying && jetpack &&
           (jetpack->State == CreatureJetpackState2D::Flying || jetpack->State == CreatureJetpackState2D::Landing) &&
           landingAge < std::max(maximumLandingSeconds, 1.0f) - 0.5f;
}

bool CreatureAgent2D::TryRedirectLanding(Vector2 hint) {
    if (!CanRedirectLanding() || !CreatureMath2D::Finite(hint)) return false;
    const float s = creature->SizeScale();
    const Vector2 at = creature->Position();
    if (Distance(hint, at) > 8 * s || !queries.CorridorClear(*creature, at, hint, motor->obstacles, 0.06f * s)) return false;
    landingHint = hint;
    // Marking the fallback as tried keeps it from overriding the new goal later in this landing.
    LandingRedirected = triedFallback = true;
    // The journey now ends at the new goal; otherwise it would set off for the old one after
    // touching down.
    if (travelling) travelDestination = hint;
    return true;
}
