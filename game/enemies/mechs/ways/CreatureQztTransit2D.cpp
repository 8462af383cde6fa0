/*
 * Carries a mech over a gap by a hop or by a short jetpack flight, and answers beforehand whether
 * a point can be reached. TryBegin looks for a landing site, and Activate checks the way to it,
 * picks hop or flight and anchors the destination to the ground there. From then on Steer gives
 * the movement wish: a flight goes through crouch, jump, engines and landing, a hop jumps at once.
 * The site is checked again on the way, and a failed check ends the transit as blocked. Each end
 * goes through ResetTransit, which gives back the borrowed standing height and ledge guard.
 */
#include "game/enemies/mechs/ways/CreatureQztTransit2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"

using Status = CreatureNavStatus2D;

DESCRIBE(CreatureQztTransit2D, maximumHopDistance, maximumFlightDistance, hopCooldown, preparationSeconds, preparationHeight)

void CreatureQztTransit2D::OnCreate() {
    // Tactics and combat may be absent and are checked where they are used; life, creature and
    // motor must be there.
    tactics = object->Get<CreatureQztTactics2D>();
    life = object->Get<CreatureAgentLife2D>();
    creature = object->Get<ProceduralCreature2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    combat = object->Get<CreatureCombatDriver2D>();
    life->onDied.Add(this, &CreatureQztTransit2D::ResetTransit);
    life->onDespawned.Add(this, &CreatureQztTransit2D::ResetTransit);
    life->onSpawned.Add(this, &CreatureQztTransit2D::ResetTransit);
}

void CreatureQztTransit2D::OnDisable() {
    ResetTransit();
    ClearPreferredDestination();
}

void CreatureQztTransit2D::SetPreferredDestination(Vector2 point, bool allowSingleSupport, bool requireFlight, bool flyAtGap) {
    preferredDestination = point;
    havePreferredDestination = true;
    singleSupportDeparture = allowSingleSupport;
    directFlight = requireFlight;
    preferFlightAtGap = flyAtGap;
}

void CreatureQztTransit2D::ClearPreferredDestination() {
    havePreferredDestination = singleSupportDeparture = directFlight = preferFlightAtGap = false;
    preferredDestination = {};
}

// --- What can be reached ----------------------------------------------------------------------------------------------

float CreatureQztTransit2D::Gravity() const { return -Physics::Gravity().y * creature->Rear->gravityScale; }

// Speed squared over twice gravity: 10 and 20 give 2.5. With almost no gravity it is infinite,
// which makes the cruise point infinite too, and FlightClear refuses that.
float CreatureQztTransit2D::JumpHeight() const {
    const float g = Gravity(), v = creature->tuning->jumpSpeed;
    return g > 0.1f ? v * v / (2 * g) : Infinity;
}

// Besides a free corridor it needs ground under both feet all along. A way of 2.9 at size 1 is cut
// into 10 pieces, which gives 9 inner points with two rays each. The ends themselves aren't
// sampled.
bool CreatureQztTransit2D::WalkClear(Vector2 end) {
    const CreatureTuning& t = *creature->tuning;
    const float s = creature->SizeScale();
    const Vector2 from = creature->Position(), way = end - from;
    if (std::abs(way.y) > t.maxStepUp || !queries.CorridorClear(*creature, from, end, motor->obstacles, 0.03f * s)) return false;
    const int pieces = CeilToInt(std::abs(way.x) / (0.3f * s));
    for (int i = 1; i < pieces; ++i) {
        const Vector2 point = from + way * (static_cast<float>(i) / static_cast<float>(pieces));
        for (float side : {-1.0f, 1.0f}) {
            RayHit ground;
            if (!queries.GroundRay(point + Vector2(side * t.footSpread, 0), t.maxStepUp + t.standHeight, creature->groundMask, creature.get(), ground)) return false;
            // The ground may not be steeper than maxSlope, nor further than one step from where
            // the feet would be on the straight line.
            if (ground.normal.y < std::cos(t.maxSlope * DegToRad) || std::abs(ground.point.y - (point.y - t.standHeight)) > t.maxStepUp) return false;
        }
    }
    return true;
}

// Follows the jump's parabola to the moment it comes down on the end's height. With jump speed 10,
// gravity 20 and an end 1.6 higher, rest is 100 - 64 = 36 and the time (10 + 6) / 20 = 0.8 s. At
// speed 5 that allows 0.8 * 5 * 0.8 = 3.2 across.
bool CreatureQztTransit2D::HopClear(Vector2 end) {
    const float g = Gravity(), v = creature->tuning->jumpSpeed, s = creature->SizeScale();
    const Vector2 from = creature->Position(), way = end - from;
    const float rest = v * v - 2 * g * way.y;
    // No gravity would divide by zero, and a rest of zero or less means the end isn't below the
    // top of the jump.
    if (g <= 0.1f || rest <= 0) return false;
    const float time = (v + std::sqrt(rest)) / g;
    if (time > 2.5f || std::abs(way.x) > time * creature->tuning->speed * 0.8f) return false;
    Vector2 before = from;
    // The curve is tested as eight straight pieces, each beginning where the last one ended.
    for (int i = 1; i <= 8; ++i) {
        const float part = static_cast<float>(i) / 8, t = time * part;
        const Vector2 next(from.x + way.x * part, from.y + v * t - g * t * t / 2);
        if (!queries.CorridorClear(*creature, before, next, motor->obstacles, 0.03f * s)) return false;
        before = next;
    }
    return true;
}

Vector2 CreatureQztTransit2D::CruisePoint(Vector2 end) const {
    // Above the end, and at least as high as the jump's peak, since the engines take over after
    // the leap.
    return {end.x, std::max(creature->Position().y + JumpHeight(), end.y + creature->tuning->bodyRadius + 0.6f)};
}

// Three straight legs: up, across, down. The finite check comes first so that no endless corridor
// is queried.
bool CreatureQztTransit2D::FlightClear(Vector2 end) {
    const Vector2 from = creature->Position(), over = CruisePoint(end), up(from.x, over.y);
    auto clear = [&](Vector2 a, Vector2 b) { return queries.CorridorClear(*creature, a, b, motor->obstacles, 0.04f * creature->SizeScale()); };
    return CreatureMath2D::Finite(over) && clear(from, up) && clear(up, over) && clear(over, end);
}

// Tries the cheapest way first: walk, hop, flight. At the default limits a point 10 across is too
// far for a hop and needs a flight. A transit under way answers no to everything.
bool CreatureQztTransit2D::CanReach(Vector2 end, bool allowFlight, bool flyAtGap) {
    if (!creature->Ready || active) return false;
    if (WalkClear(end)) return true;
    const float across = std::abs(end.x - creature->Position().x);
    if (!flyAtGap && across <= maximumHopDistance && HopClear(end)) return true;
    return allowFlight && across <= maximumFlightDistance && FlightClear(end);
}

bool CreatureQztTransit2D::CanFlyTo(Vector2 end) {
    return creature->Ready && !active && CreatureMath2D::Finite(end) && std::abs(end.x - creature->Position().x) <= maximumFlightDistance && FlightClear(end);
}

// --- Departure --------------------------------------------------------------------------------------------------------

bool CreatureQztTransit2D::MayDepart() const {
    const bool single = SingleSupportDeparture();
    // The jetpack must be there and stowed even for a hop.
    if (creature->SupportCount < (single ? 1 : 2) || creature->Flying || !motor->jetpack || motor->jetpack->State != CreatureJetpackState2D::Stowed) return false;
    if (motor->ControlOwner != CreatureControlOwner2D::Autonomous || (creature->Impacts && creature->Impacts->Stagger > 0.3f)) return false;
    SurfaceAnchor2D support;
    // On a single foot the surface must also face upwards enough: a normal above 0.25 rules out
    // walls.
    return creature->SupportCount > 1 || (creature->TryGetSupport(support) && support.Normal().y > 0.25f);
}

bool CreatureQztTransit2D::TryBegin(const CreatureNavigationRequest2D& request) {
    if (!ActiveAndEnabled()) return false;
    // Already on the way counts as begun, so repeated calls neither plan again nor overwrite the
    // saved ledge guard.
    if (active) return true;
    if (CreatureQztPlayerSensor2D::Paused() || Time::Now() < nextPlanAt || plannedFrame == Time::Frame() || !MayDepart()) return false;
    if (!landing) landing = object->Get<CreatureLandingPlanner2D>();
    if (!landing) return false;
    // Taken only after the cheap checks, so a mech that can't leave doesn't use up the frame's one
    // plan. A search that fails still costs the 0.65 s wait.
    plannedFrame = Time::Frame();
    nextPlanAt = Time::Now() + 0.65f;

    const CreatureTuning& t = *creature->tuning;
    const Vector2 from = creature->Position();
    const float way = request.destination.x - from.x, across = std::abs(way);
    const float farthest = request.allowFlight ? maximumFlightDistance : maximumHopDistance;
    if (across < t.bodyLength) return false;
    // When the request matches the chosen place, only that place is tried; there is no search for
    // another.
    if (havePreferredDestination && Distance(preferredDestination, request.destination) <= 0.2f) return TryPreferred(across, farthest, request.allowFlight);

    const float near = 1.4f * t.bodyLength, reach = std::min(across, farthest);
    // Near places first, so the shortest crossing that works wins. With body length 2 and 9 to go,
    // the steps are 2.8, 5.3, 7.8 and 9; with 4 to go they are 2.8 and then 4.
    for (float step : {std::min(near, reach), std::min(near + 2.5f, reach), std::min(near + 5, reach), reach}) {
        RayHit ground;
        CreatureLandingSite2D site;
        CreatureLandingIssue2D why;
        // The ray starts 5 above the body's height and is 14 long, so it finds ground down to 9
        // below it.
        if (queries.GroundRay(from + Vector2(Sign(way) * step, 5), 14, creature->groundMask, creature.get(), ground) &&
            landing->TryEvaluateAt(ground.point + ground.normal * t.standHeight, motor->obstacles, site, why) && Activate(site, request.allowFlight)) {
            return true;
        }
    }
    Reason = "brak bezpiecznego miejsca";
    return false;
}

bool CreatureQztTransit2D::TryPreferred(float across, float farthest, bool allowFlight) {
    CreatureLandingSite2D site;
    CreatureLandingIssue2D why;
    if (across <= farthest && landing->TryEvaluateAt(preferredDestination, motor->obstacles, site, why) &&
        Distance(site.BodyPoint(), preferredDestination) <= 0.3f && Activate(site, allowFlight)) {
        return true;
    }
    Reason = "wybrane stanowisko niedostępne";
    return false;
}

bool CreatureQztTransit2D::Activate(const CreatureLandingSite2D& site, bool allowFlight) {
    const Vector2 end = site.BodyPoint();
    const float across = std::abs(end.x - creature->Position().x);
    // Measured again to the site's own body point, which may differ from the one asked for.
    const bool hop = !DirectFlightRequested() && !PreferFlightAtGap() && across <= maximumHopDistance && HopClear(end);
    if (!hop && (!allowFlight || across > maximumFlightDistance || !FlightClear(end))) return false;

    pad = site.centre;
    // Kept as an offset from the anchor, so Destination() follows ground that moves.
    padOffset = end - pad.Point();
    active = true;
    flight = !hop;
    flightRequested = jumpIssued = observedAirborne = false;
    startedAt = Time::Now();
    nextGuardAt = 0;
    // The guard would hold the mech at the edge. Its old value is kept for ResetTransit to put
    // back.
    savedLedgeGuard = std::exchange(motor->preventWalkingOffLedges, false);
    if (hop) {
        ++Hops;
        Reason = "krótki skok";
    } else {
        cruise = CruisePoint(end);
        ++Flights;
        Reason = "przysiada przed odlotem";
        if (tactics) tactics->NotifyFlightPreparation();
        // Only a flight crouches; a hop starts with the next Steer.
        Crouch();
    }
    if (combat) {
        combat->Cancel();
        combat->ResetPosture();
    }
    return true;
}

// Lowers the height in the tuning itself, so whatever reads that tuning sees it until
// RestorePreparation: 2 becomes 1.8 at the default 0.9. With fewer than two feet down it only
// waits out the time.
void CreatureQztTransit2D::Crouch() {
    PreparingFlight = true;
    preparationUntil = Time::Now() + preparationSeconds;
    if (creature->SupportCount < 2) return;
    crouchedTuning = creature->tuning;
    standingHeight = crouchedTuning->standHeight;
    crouchedTuning->standHeight *= preparationHeight;
}

void CreatureQztTransit2D::RestorePreparation() {
    // Written to the remembered tuning, not to the creature's present one, so the height returns
    // to where it was taken from. Without a crouch this does nothing.
    if (crouchedTuning) crouchedTuning->standHeight = standingHeight;
    crouchedTuning = nullptr;
    PreparingFlight = false;
}

void CreatureQztTransit2D::ResetTransit() {
    RestorePreparation();
    if (tactics) tactics->CancelFlightPreparation();
    // This also runs for a mech that isn't travelling, on spawning or disabling. The saved guard
    // is then stale and must not reach the motor, and no cooldown is due.
    if (active) {
        motor->preventWalkingOffLedges = savedLedgeGuard;
        nextPlanAt = std::max(nextPlanAt, Time::Now() + hopCooldown);
    }
    Reason = "chód";
    flightRequested = jumpIssued = observedAirborne = active = false;
    pad = {};
}

// --- On the way -------------------------------------------------------------------------------------------------------

CreatureSteering2D CreatureQztTransit2D::Stop(CreatureNavStatus2D status) {
    ResetTransit();
    return CreatureSteering2D::Stop(status);
}

CreatureSteering2D CreatureQztTransit2D::Going(CreatureMoveIntent2D intent) const {
    return {.intent = intent, .status = Status::Moving, .waypoint = Destination()};
}

// Asks the planner at most once in 0.18 s and answers yes in between, so a lost site is noticed
// with that much delay.
bool CreatureQztTransit2D::StillGood() {
    if (Time::Now() < nextGuardAt) return true;
    nextGuardAt = Time::Now() + 0.18f;
    CreatureLandingSite2D site;
    CreatureLandingIssue2D why;
    return landing->TryEvaluateAt(Destination(), motor->obstacles, site, why) && Distance(site.BodyPoint(), Destination()) <= 0.3f;
}

CreatureSteering2D CreatureQztTransit2D::Steer(const CreatureNavigationRequest2D&) {
    if (!active) return CreatureSteering2D::Stop(Status::Unreachable);
    // Comes before anything that reads Destination(), which rests on the anchor.
    if (!CreatureLandingSite2D::Active(pad)) return Stop(Status::Blocked);
    if (PreparingFlight) {
        if (Time::Now() < preparationUntil) return Going(CreatureMoveIntent2D::Idle());
        RestorePreparation();
        // The landing site wasn't checked during the crouch, so it is now, with the standing
        // height back. The clock restarts too, so the crouch doesn't count towards the time
        // limits.
        nextGuardAt = 0;
        startedAt = Time::Now();
    }
    if (!StillGood()) return Stop(Status::Blocked);
    if (!flight) return SteerHop();
    return flightRequested ? SteerFlight() : SteerTakeoff();
}

// Until it has left the ground: a jump is lost when no foot carries it, and a foot that slips is no leap.
bool CreatureQztTransit2D::Jumps() {
    // Set with the first request, so Leaping() holds even before the feet are off the ground.
    jumpIssued = true;
    if (creature->SupportCount == 0 && creature->Velocity().y > 0.3f * creature->tuning->jumpSpeed) observedAirborne = true;
    return !observedAirborne;
}

CreatureSteering2D CreatureQztTransit2D::SteerHop() {
    // The limit lies just above the 2.5 s that HopClear accepts. Coming down on two feet ends the
    // hop as well, and both ends give Blocked.
    if ((observedAirborne && creature->SupportCount >= 2) || Time::Now() - startedAt > 2.7f) return Stop(Status::Blocked);
    CreatureMoveIntent2D leap;
    // Full input until 1.2 from the end, then less: 0.6 away gives 0.5.
    leap.input = {Clamp((Destination().x - creature->Position().x) / 1.2f, -1, 1), 0};
    leap.jump = Jumps();
    return Going(leap);
}

// It leaps first, and lights its engines as it begins to fall.
CreatureSteering2D CreatureQztTransit2D::SteerTakeoff() {
    const float climb = creature->Velocity().y;
    // Falling, not merely airborne: the engines wait until the jump has given all its height.
    if (observedAirborne && creature->SupportCount == 0 && climb < -0.1f) {
        Reason = "krótki przelot";
        flightRequested = true;
        return SteerFlight();
    }
    if (Time::Now() - startedAt > 2.5f) return Stop(Status::Blocked);
    Reason = "skok przed przelotem";
    CreatureMoveIntent2D leap;
    leap.jump = Jumps();
    return Going(leap);
}

CreatureSteering2D CreatureQztTransit2D::SteerFlight() {
    const Vector2 at = creature->Position(), end = Destination();
    const float left = end.x - at.x, ground = pad.Velocity().x;
    const CreatureJetpackState2D jet = motor->jetpack ? motor->jetpack->State : CreatureJetpackState2D::Stowed;
    // The 0.3 s runs from the end of the crouch. Both feet must carry and the engines be stowed,
    // so touching the ground alone isn't arrival.
    if (creature->SupportCount >= 2 && jet == CreatureJetpackState2D::Stowed && Time::Now() - startedAt > 0.3f && std::abs(left) <= 1.5f) {
        return Stop(Status::Arrived);
    }
    const bool comesDown = jet == CreatureJetpackState2D::Landing || jet == CreatureJetpackState2D::Settling || jet == CreatureJetpackState2D::Retracting;
    const bool slow = std::abs(creature->Velocity().x - ground) <= 0.6f * std::sqrt(creature->SizeScale());
    // A mech must also be no lower than the end and nearly at rest against the ground there: at
    // size 4 up to 1.2 faster or slower passes.
    const bool overIt = std::abs(left) <= 0.65f && (!creature->tuning->IsMech() || (at.y >= end.y && slow));
    if (comesDown || overIt) {
        CreatureMoveIntent2D land;
        land.mode = CreatureTravelMode2D::Land;
        land.hasLandingPoint = true;
        land.landingPoint = havePreferredDestination ? pad.Point() + Vector2(0, creature->tuning->standHeight) : end;
        return Going(land);
    }
    // Straight up until 0.3 below cruise height, then across, along the legs FlightClear tested.
    const Vector2 goal = at.y < cruise.y - 0.3f ? Vector2(at.x, cruise.y) : cruise;
    CreatureSteering2D steering = CreatureSteeringMath2D::Toward(*creature, {goal, CreatureTravelMode2D::Fly}, 0.3f);
    if (creature->tuning->IsMech()) {   // heavy: it brakes early
        // Input falls with the distance left: at flight speed 6 over still ground, 2 to go gives
        // 0.5. It replaces the steering only when weaker, so it can slow the mech but not push it
        // harder.
        const float gentle = Clamp((ground + 1.5f * left) / std::max(creature->tuning->flightSpeed, 0.1f), -1, 1);
        if (std::abs(gentle) < std::abs(steering.intent.input.x)) steering.intent.input.x = gentle;
    }
    return steering;
}
