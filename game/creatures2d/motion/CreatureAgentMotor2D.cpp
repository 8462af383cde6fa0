/*
 * Takes move commands from one owner at a time, checks them against the world and hands the body
 * what is left of them. TrySubmit stores a command with its time. PhysicsStep drops it when it is
 * too old, lets the jetpack rework it, and cuts it down in KeepFlightClear or KeepWalkSafe before
 * SetCommand. The ground is probed at intervals, so unsafeWalk and the walk heights carry the last
 * verdict from step to step. ClaimControl changes the owner and wipes both the command and that
 * verdict.
 */
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Owner = CreatureControlOwner2D;
using Mode = CreatureTravelMode2D;

DESCRIBE_ENUM(CreatureControlOwner2D, Unclaimed, Autonomous, External, Disabled)
DESCRIBE_ENUM(CreatureTravelMode2D, Walk, Fly, Land)
DESCRIBE(CreatureAgentMotor2D, jetpack, obstacles, preventWalkingOffLedges, checkBodyClearance, groundProbeInterval, commandTimeout,
         SetActiveMotor, ResetMotor)

void CreatureAgentMotor2D::Bind() {
    nextGroundProbe = 0;
    creature = object->Get<ProceduralCreature2D>();
    combat = object->Get<CreatureCombatDriver2D>();
    // Comes after the creature is looked up, since it also tells the creature to drop the height.
    ForgetWalkHeight();
    if (!jetpack) jetpack = object->Get<CreatureJetpack2D>();
    if (jetpack) jetpack->Bind(creature);
    // Stays false without a creature, so PhysicsStep, SetActiveMotor and ResetMotor try to bind
    // again.
    bound = static_cast<bool>(creature);
}

bool CreatureAgentMotor2D::JetpackWorks() const { return jetpack && jetpack->ActiveAndEnabled(); }
bool CreatureAgentMotor2D::CanFly() const { return Active && jetpack && jetpack->CanRequestFlight(); }

bool CreatureAgentMotor2D::HasFreshTakeoffRequest() const {
    // Uses the same age limit as PhysicsStep, so a request that would be dropped there does not
    // count here either.
    return CanFly() && Time::Now() - submittedAt <= commandTimeout && intent.mode == Mode::Fly && !jetpack->AwaitingNewFlightCommand();
}

// --- Who steers -------------------------------------------------------------------------------------------------------

void CreatureAgentMotor2D::ClaimControl(CreatureControlOwner2D owner) {
    // A repeated claim must change nothing, or it would raise the epoch and wipe the owner's
    // running command. A different owner takes over without being asked; only TrySubmit turns
    // anyone away.
    if (owner == ControlOwner) return;
    ControlOwner = owner;
    ++ControlEpoch;
    ClearIntent();
    if (!combat) combat = object->Get<CreatureCombatDriver2D>();
    if (!combat) return;
    combat->Cancel();
    combat->ResetPosture();
}

void CreatureAgentMotor2D::ReleaseControl(CreatureControlOwner2D owner) {
    // A late release from a former owner is ignored, so it cannot take control from the present
    // one.
    if (owner == ControlOwner) ClaimControl(Owner::Unclaimed);
}

void CreatureAgentMotor2D::ForgetWalkHeight() {
    walkHeightAdjusted = false;
    walkHeight = walkMinimumHeight = walkMaximumHeight = 0;
    if (creature) creature->SetWalkSupportHeight(0, false);
}

void CreatureAgentMotor2D::ClearIntent() {
    intent = CreatureMoveIntent2D::Idle();
    unsafeWalk = false;
    // Far older than the timeout: at game time 0 the age is 999 s against 0.35 s, so PhysicsStep
    // uses Idle.
    submittedAt = -999;
    nextGroundProbe = 0;
    ForgetWalkHeight();
}

bool CreatureAgentMotor2D::TrySubmit(const CreatureMoveIntent2D& move, CreatureControlOwner2D source) {
    const bool known = Active && source != Owner::Unclaimed && source != Owner::Disabled;
    // The first valid source gets a free motor. This must come before the command is stored,
    // because ClaimControl clears the intent.
    if (known && ControlOwner == Owner::Unclaimed) ClaimControl(source);
    if (!known || source != ControlOwner) {
        ++RejectedCommands;
        return false;
    }
    intent = move;
    // A broken input becomes a standstill, but the command is still accepted. Longer inputs keep
    // their direction: (3, 4) becomes (0.6, 0.8).
    intent.input = CreatureMath2D::Finite(move.input) ? ClampLength(move.input, 1) : Vector2();
    if (!CreatureMath2D::Finite(move.landingPoint)) intent.hasLandingPoint = false;
    submittedAt = Time::Now();
    return true;
}

void CreatureAgentMotor2D::SetActiveMotor(bool value) {
    Active = value;
    // Needed besides ClaimControl, which returns early and clears nothing when the owner stays the
    // same.
    ClearIntent();
    ClaimControl(value ? Owner::Unclaimed : Owner::Disabled);
    if (!bound) Bind();
    if (creature) creature->SetMotorEnabled(value);
    if (!value && jetpack) jetpack->ResetForSpawn(true);
}

void CreatureAgentMotor2D::ResetMotor() {
    if (!bound) Bind();
    Active = true;
    Blocked = false;
    ClearIntent();
    ClaimControl(Owner::Unclaimed);
    RejectedCommands = 0;
    if (creature) creature->SetMotorEnabled(true);
    if (jetpack) jetpack->ResetForSpawn(true);
}

void CreatureAgentMotor2D::OnEnable() {
    // Undoes OnDisable only. A motor switched off by SetActiveMotor(false) has Active false and
    // stays Disabled.
    if (Active && ControlOwner == Owner::Disabled) ClaimControl(Owner::Unclaimed);
}

void CreatureAgentMotor2D::OnDisable() {
    ClearIntent();
    ClaimControl(Owner::Disabled);
    if (creature) {
        creature->SetCommand({}, false, false);
        creature->SetExternalFlightControl(false);
    }
    if (jetpack) jetpack->ResetForSpawn(true);
}

// --- One physics step -------------------------------------------------------------------------------------------------

void CreatureAgentMotor2D::PhysicsStep() {
    if (!bound) Bind();
    if (!creature || !creature->Ready || !Active) return;
    const bool flies = JetpackWorks();
    creature->SetExternalFlightControl(flies);
    if (flies) creature->tuning->canFly = true;

    // Whoever steers has to submit again within commandTimeout, even to keep going the same way.
    CreatureMoveIntent2D move = Time::Now() - submittedAt > commandTimeout ? CreatureMoveIntent2D::Idle() : intent;
    // Runs before the choice between flying and walking, because it may return another mode or
    // input.
    if (flies) move = jetpack->Simulate(move, Time::FixedStep(), obstacles, ControlOwner == Owner::External);
    Blocked = false;
    const bool walks = !creature->Flying && move.mode == Mode::Walk && !move.jump && std::fabs(move.input.x) > 0.03f;
    if (creature->Flying) {
        ForgetWalkHeight();
        nextGroundProbe = 0;
        if (checkBodyClearance) KeepFlightClear(move);
    } else if (walks && !creature->LandingTransitionActive) {
        KeepWalkSafe(move);
    } else {
        // Standing, jumping or landing ends the old verdict, and the zero timer makes the next
        // walking step probe at once.
        walkHeightAdjusted = unsafeWalk = false;
        nextGroundProbe = 0;
    }
    creature->SetWalkSupportHeight(walkHeight, walkMinimumHeight, walkMaximumHeight, walkHeightAdjusted && !unsafeWalk && walks);
    LastApplied = move;
    creature->SetCommand(move.input, move.jump, move.sprint);
    // A command can last for several steps, but its jump is handed over once.
    intent.jump = false;
}

void CreatureAgentMotor2D::KeepFlightClear(CreatureMoveIntent2D& move) {
    const CreatureTuning& t = *creature->tuning;
    // Looks 0.16 s ahead: with a flightSpeed of 5, a full sideways input checks a step of 0.8.
    // Steps shorter than about 0.07 are not checked.
    const Vector2 step = move.input * Vector2(t.flightSpeed, t.climbSpeed) * 0.16f;
    if (step.LengthSquared() <= 0.005f || queries.FlightStepClear(creature.get(), step, obstacles)) return;
    Blocked = true;
    const bool sideClear = queries.FlightStepClear(creature.get(), {step.x, 0}, obstacles);
    const bool upClear = queries.FlightStepClear(creature.get(), {0, step.y}, obstacles);
    // Slides along the obstacle on one axis. If both are clear alone, as at a corner, the vertical
    // one wins.
    move.input = upClear ? Vector2(0, move.input.y) : Vector2(sideClear ? move.input.x : 0, 0);
}

void CreatureAgentMotor2D::KeepWalkSafe(CreatureMoveIntent2D& move) {
    nextGroundProbe -= Time::FixedStep();
    // With an interval of 0.08 s and steps of 0.02 s this looks about every fourth step; the last
    // verdict holds in between.
    if (nextGroundProbe <= 0 && (!unsafeWalk || creature->SupportCount > 0)) {   // held back at an edge: no new look until a foot carries
        nextGroundProbe = groundProbeInterval;
        ProbeWalk(move.input.x);
    }
    if (!unsafeWalk) return;
    Blocked = true;
    move.input.x = 0;
}

void CreatureAgentMotor2D::ProbeWalk(float direction) {
    const CreatureTuning& t = *creature->tuning;
    const float s = creature->SizeScale(), ahead = Sign(direction) * 0.28f * s;
    walkHeightAdjusted = unsafeWalk = false;
    if (preventWalkingOffLedges) {
        CreatureWorldQueries2D::Stand stand;
        // Measured from the body's middle: length 1, radius 0.2 and size 1 give 0.5 + 0.2 + 0.28 =
        // 0.98.
        unsafeWalk = !queries.HasSafeFootingAhead(*creature, direction, obstacles, 0.5f * t.bodyLength + t.bodyRadius + 0.28f * s, stand);
        if (!unsafeWalk) {
            walkHeightAdjusted = stand.adjusted;
            walkHeight = stand.centre.y;
            walkMinimumHeight = stand.minimumY;
            walkMaximumHeight = stand.maximumY;
        }
    }
    if (!checkBodyClearance) return;
    const Vector2 at = creature->Position();
    bool clear;
    if (walkHeightAdjusted) {
        const Vector2 target(at.x + ahead, walkHeight);
        clear = queries.BodyClear(*creature, target, obstacles, 0.02f * s, 0) && queries.CorridorClear(*creature, at, target, obstacles, 0.02f * s);
    } else {
        // Far enough to stop in time: one that runs into a wall can neither turn its back on it nor take off beside it.
        const float pace = std::max(creature->Velocity().x * Sign(direction), 0.0f);
        // The way covered until the next probe and while slowing down. At pace 3, interval 0.08
        // and driveResponse 5 it is 3 * 0.28 = 0.84.
        const float stopping = pace * (groundProbeInterval + 1 / std::max(t.driveResponse, 1.0f));
        // Raised by the step height, but by no more than the body radius, so that a low step does
        // not count as a wall.
        const Vector2 from = at + Vector2(0, std::min(t.maxStepUp, t.bodyRadius));
        const Vector2 way(Sign(direction) * (0.28f * s + stopping), 0);
        clear = queries.CorridorClear(*creature, from, from + way, obstacles, 0);
    }
    // Can only add a reason to stop; it never lifts the verdict about the ledge.
    if (!clear) unsafeWalk = true;
}
