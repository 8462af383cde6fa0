/*
 * Decides what a creature does on its own, one physics step at a time. PhysicsStep first settles
 * who controls the motor, then lets a stagger interrupt, then looks for a target. After that one
 * branch runs, in this order of precedence: a committed landing, a journey, combat, or searching
 * and patrolling. The branches share the last observation, the time of that sighting and the
 * flight budget. A change of control, a death or a reset of the body drops the plans made so far,
 * so that nothing old steers the creature afterwards.
 */
#include "game/creatures2d/mind/CreatureAgent2D.h"

#include "engine/object/Describe.h"
#include "engine/time/ProfilerSample.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureRouteRecovery2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Decision = CreatureFlightDecision2D;
using Mode = CreatureTravelMode2D;
using Owner = CreatureControlOwner2D;
using States = CreatureAgentState2D;

DESCRIBE_ENUM(CreatureAgentState2D, Patrol, Pursue, Investigate, Windup, Burst, Recover, Travel, Manual, Dead, LandingForCombat,
              Stabilizing, Staggered, WaitingForRoute)
DESCRIBE_ENUM(CreatureFlightDecision2D, WalkingFirst, GroundRouteBlocked, FlightPermitted, InTransit, LandingToFight, LandingToRest,
              GroundCooldown, NoSafeLanding, Suspended, ExternalControl)
DESCRIBE(CreatureAgent2D, targetProvider, navigation, motor, combat, installRecoveryIfMissing, recovery, autonomous, allowAutomaticFlight,
         team, maximumLandingSeconds, flightPolicy, senseInterval, lastSeenMemory, desiredRange, rangeHysteresis, windupSeconds, burstShots,
         recoverSeconds, burstTimeout, patrolHalfWidth, onWindup, onTargetAcquired, onTargetLost, SetAutonomous, RetryNavigation,
         ResumeCombat)

// --- What it has ------------------------------------------------------------------------------------------------------

void CreatureAgent2D::Rebind() {
    // References that are already set stay, and only empty ones are looked up, so this can run
    // again at any time.
    creature = object->Get<ProceduralCreature2D>();
    if (!motor) motor = object->Get<CreatureAgentMotor2D>();
    if (!combat) combat = object->Get<CreatureCombatDriver2D>();
    if (!navigation) navigation = object->Get<CreatureNavigationProvider2D>();
    if (!targetProvider) targetProvider = object->Get<CreatureTargetProvider2D>();
    if (navigation) navigation->Bind(creature);
    if (combat) {
        combat->team = team;
        combat->Bind();
    }
    // Recovery comes after the motor and navigation because it is bound to both.
    if (!recovery) recovery = object->Get<CreatureRouteRecovery2D>();
    if (!recovery && installRecoveryIfMissing) recovery = object->Add<CreatureRouteRecovery2D>();
    if (recovery) recovery->Bind(creature, motor, navigation);
    // From here on there is a policy, which the budget and GroundCooldownRemaining use without
    // asking.
    if (!flightPolicy) flightPolicy = Shared<CreatureEconomicalFlightSettings2D>::New();
    flightPolicy->Sanitize();
    // The budget is reset only the first time; binding again mustn't hand out fresh flight time.
    if (!std::exchange(budgetInitialized, true)) flightBudget.Reset(*flightPolicy);
}

float CreatureAgent2D::GroundCooldownRemaining() const {
    // With a minimum of 8 seconds and 5 spent on the ground, 3 remain; later it stays at 0.
    return std::max(flightPolicy->minimumGroundedSeconds - flightBudget.GroundSeconds, 0.0f);
}

bool CreatureAgent2D::OwnsControl() const { return motor && motor->ControlOwner == Owner::Autonomous; }

// A jetpack that isn't stowed counts as busy even with the feet on the ground. One that is missing
// or disabled doesn't.
bool CreatureAgent2D::AirOrJetBusy() const {
    if (!creature) return false;
    if (creature->Flying || creature->LandingTransitionActive) return true;
    const CreatureJetpack2D* jetpack = motor ? motor->jetpack.get() : nullptr;
    return jetpack && jetpack->ActiveAndEnabled() && jetpack->State != CreatureJetpackState2D::Stowed;
}

bool CreatureAgent2D::GroundedStowed() const {
    // Two supports are enough however many legs there are, and a creature with one leg needs just
    // that one.
    return creature && creature->Ready && !AirOrJetBusy() && creature->SupportCount >= std::min(creature->tuning->legCount, 2);
}

// A journey marked for a single support may also start from one foot, if the ground there isn't
// too steep: a unit normal with y above 0.25 leans less than about 75 degrees from upright.
bool CreatureAgent2D::LaunchSupported() const {
    if (GroundedStowed()) return true;
    SurfaceAnchor2D support;
    return SingleSupportTransit() && creature && creature->Ready && !AirOrJetBusy() && creature->SupportCount == 1 &&
           creature->TryGetSupport(support) && support.Normal().y > 0.25f;
}

// The clock restarts only when the state really changes, so a tick may ask for the same state
// every step while its time runs on.
void CreatureAgent2D::Change(CreatureAgentState2D state) {
    if (state == State) return;
    State = state;
    stateTime = 0;
}

void CreatureAgent2D::Submit(const CreatureMoveIntent2D& intent) {
    // Without ownership the intent is dropped, so a late order can't disturb whoever steers now.
    if (OwnsControl()) motor->TrySubmit(intent, Owner::Autonomous);
}

// --- Who steers, life and death ---------------------------------------------------------------------------------------

void CreatureAgent2D::EndTravel() {
    searchTravel = anchoredTravel = singleSupportTransit = travelling = false;
    travelAnchor = nullptr;
}

void CreatureAgent2D::ForgetLanding() { emergencyDescent = landingCommitted = LandingRedirected = false; }

void CreatureAgent2D::DropPlans() {
    if (recovery) recovery->ResetRecovery();
    if (navigation) navigation->ResetNavigation();
    if (combat) combat->Cancel();
}

void CreatureAgent2D::SetAutonomous(bool value) {
    if (!creature || !motor) Rebind();
    const Owner wanted = value ? Owner::Autonomous : Owner::External;
    // All three must agree before there is nothing to do. When someone writes the field directly,
    // PhysicsStep calls this with a value equal to `autonomous`, and only observedAutonomous shows
    // the change.
    if (value == autonomous && value == observedAutonomous && motor && motor->ControlOwner == wanted) return;
    observedAutonomous = autonomous = value;
    EndTravel();
    ForgetLanding();
    flightBudget.Revoke();
    airPathWait = 0;
    DropPlans();
    if (creature && creature->Aim) creature->Aim->ClearTargets();
    observation = {};
    senseCountdown = 0;
    // Puts the last sighting far in the past, so TickNoTarget goes on patrol rather than to an old
    // lastKnown.
    seenAt = -999;
    if (motor) motor->ClaimControl(wanted);
    Change(value ? States::Patrol : States::Manual);
    // If it takes over in the air it must come down first. This follows ForgetLanding, which would
    // otherwise wipe the new landing.
    if (value && AirOrJetBusy()) BeginLanding(Decision::LandingToRest);
}

void CreatureAgent2D::ResetBrain(Vector2 spawn) {
    // Must come first: the lines below need the motor and the flight policy.
    Rebind();
    home = spawn;
    homeSet = alive = true;
    EndTravel();
    ForgetLanding();
    EmergencyDescents = 0;
    stateTime = landingAge = retryAt = airPathWait = combatLandingProbeDelay = 0;
    lastGround = {};
    observation = {};
    seenAt = -999;
    // Unlike Rebind, a new life gets a new budget every time.
    flightBudget.Reset(*flightPolicy);
    // Keeps PhysicsStep from taking the current setting for a change and starting over through
    // SetAutonomous.
    observedAutonomous = autonomous;
    // Those that appear together look around in different steps.
    senseCountdown = static_cast<float>(std::abs(Id()) % 17) / 17 * senseInterval;
    if (targetProvider) targetProvider->ResetSensor();
    DropPlans();
    if (motor) motor->ClaimControl(autonomous ? Owner::Autonomous : Owner::External);
    WaitReason.clear();
    NavigationStatus = CreatureNavStatus2D::Pending;
    FlightDecision = Decision::WalkingFirst;
    // Set directly, since stateTime is already 0 and must be so even if the state is the same as
    // before.
    State = autonomous ? States::Patrol : States::Manual;
    patrolRight = true;
}

// True only lifts the flag, and the state stays Dead until a later step changes it; ResetBrain is
// the full restart. Death also takes back the permission to fly.
void CreatureAgent2D::SetAlive(bool value) {
    alive = value;
    if (value) return;
    observation = {};
    EndTravel();
    ForgetLanding();
    flightBudget.Revoke();
    DropPlans();
    Change(States::Dead);
}

void CreatureAgent2D::OnEnable() {
    if (!creature) Rebind();
    observedAutonomous = autonomous;
    // OnDisable removes this listener again, so switching the agent off and on doesn't leave two.
    if (creature) creature->PresentationReset.Add(this, &CreatureAgent2D::OnBodyReset);
}

void CreatureAgent2D::OnDisable() {
    if (creature) {
        creature->PresentationReset.Remove(this, &CreatureAgent2D::OnBodyReset);
        creature->Regard = 0;
    }
    // Frees the motor for others. If it is still unclaimed when the agent runs again, PhysicsStep
    // claims it.
    if (motor) motor->ReleaseControl(Owner::Autonomous);
    DropPlans();
}

// The remembered ground and any landing belong to where the body was before, so both go. The
// countdown of 0 makes it look round at its next chance.
void CreatureAgent2D::OnBodyReset() {
    DropPlans();
    if (combat) combat->ResetPosture();
    ForgetLanding();
    flightBudget.Revoke();
    senseCountdown = 0;
    lastGround = {};
}

// --- One physics step -------------------------------------------------------------------------------------------------

void CreatureAgent2D::PhysicsStep() {
    static ProfilerSample sample("DUV.Agent.Tick");
    auto running = sample.Begin();
    if (!creature || !creature->Ready || !motor || !alive || !creature->MotorEnabled) return;
    if (autonomous != observedAutonomous) SetAutonomous(autonomous);
    if (motor->ControlOwner == Owner::Unclaimed) motor->ClaimControl(autonomous ? Owner::Autonomous : Owner::External);
    if (!autonomous || !OwnsControl()) {
        if (recovery) recovery->PauseObservation();
        creature->Regard = 0;   // others say where it looks now
        FlightDecision = Decision::ExternalControl;
        Change(States::Manual);
        return;
    }
    // Without a ResetBrain, home is where the first autonomous step finds the creature.
    if (!std::exchange(homeSet, true)) home = creature->Position();

    const float dt = Time::FixedStep();
    stateTime += dt;
    // Runs before the stagger check, so time in the air counts even while the creature is reeling.
    flightBudget.Tick(dt, AirOrJetBusy(), GroundedStowed(), *flightPolicy);
    RememberSupport();
    if (HoldThroughStagger()) {
        // A landing under way goes on through a stagger; all else waits.
        if (landingCommitted) TickLanding(dt);
        return;
    }
    if (AirOrJetBusy() && flightBudget.RestRequested(*flightPolicy)) BeginLanding(Decision::LandingToRest);
    // An ordinary journey doesn't look for targets, only one that is itself a search.
    if (!travelling || searchTravel) Sense(dt);
    if (!alive || !autonomous || !OwnsControl()) return;   // a listener took over

    // A sighting holds for two and a half looks, so one late look doesn't end a fight: with 0.2
    // seconds between looks that is 0.5 seconds.
    const bool seesTarget = observation.visible && Time::Now() - seenAt <= SenseEvery() * 2.5f && observation.Valid();
    // The sign tells the side: a target at x 3 seen from x 5 gives -2, and 0 means nothing to look
    // at.
    creature->Regard = seesTarget && !travelling ? observation.position.x - creature->Position().x : 0;
    if (landingCommitted) TickLanding(dt);
    else if (travelling) TickTravel(dt);
    else if (seesTarget) TickCombat(dt);
    else TickNoTarget(dt);
}

bool CreatureAgent2D::HoldThroughStagger() {
    if (!creature->Impacts || creature->Impacts->Stagger <= 0.3f) return false;
    if (combat) combat->Cancel();
    if (recovery) recovery->PauseObservation();
    flightBudget.BlockedSeconds = 0;
    WaitReason = "Recovering from impact";
    FlightDecision = Decision::Suspended;
    Change(States::Staggered);
    // PhysicsStep ticks the landing itself, and a hold order here would compete with it.
    if (landingCommitted) return true;
    CreatureMoveIntent2D hold;
    hold.mode = creature->Flying ? Mode::Fly : Mode::Walk;
    hold.keepAirborne = creature->Flying;
    Submit(hold);
    return true;
}

void CreatureAgent2D::RememberSupport() {
    SurfaceAnchor2D support;
    if (!GroundedStowed() || !creature->TryGetSupport(support)) return;
    // Goes from the body down the normal by the standing height: from (4, 3) over level ground
    // with a height of 1, the point is (4, 2). It is kept on the support, not as a bare position.
    support.HoldPoint(creature->Position() - support.Normal() * creature->tuning->standHeight);
    lastGround = support;
}

// --- Senses -----------------------------------------------------------------------------------------------------------

// Far from what the player sees it looks round less often.
float CreatureAgent2D::SenseEvery() const {
    constexpr float Longer = 4;   // times
    // An interval of 0.2 seconds becomes 0.8 out of view; anything under 0.05 counts as 0.05
    // first.
    return std::max(senseInterval, 0.05f) * (creature->FarFromView() ? Longer : 1);
}

void CreatureAgent2D::Sense(float dt) {
    static ProfilerSample sample("DUV.Agent.Sense");
    auto running = sample.Begin();
    // A target that has ceased to be valid is reported at once, not at the next look. The call
    // also clears the countdown, so a new look follows in this same step.
    if (observation.identity.Id() != 0 && !observation.Valid()) NotifyTargetUnavailable(nullptr);
    senseCountdown -= dt;
    if (senseCountdown > 0) return;
    senseCountdown = SenseEvery();

    CreatureObservation2D fresh;
    const bool seen = targetProvider && targetProvider->ActiveAndEnabled() &&
                      targetProvider->TryObserve({creature, team, creature->Position(), observation.identity}, fresh) && fresh.visible &&
                      fresh.Valid();
    if (seen) {
        See(fresh);
        return;
    }
    // Read before the flag is cleared, so the loss is raised once and not at every empty look.
    const bool wasTracking = observation.visible && observation.Valid();
    // Identity, lastKnown and seenAt stay, so the creature can still search where it last saw the
    // target.
    observation.visible = false;
    if (combat) combat->Cancel();
    if (wasTracking) onTargetLost.Raise();
}

void CreatureAgent2D::See(const CreatureObservation2D& fresh) {
    // The same target with a new status revision counts as another one, and work planned against
    // it is cancelled unless a search is under way.
    const bool another = fresh.identity != observation.identity || fresh.statusRevision != observation.statusRevision;
    const bool acquired = another || !observation.visible || !observation.Valid();
    if (another && !SearchTravel()) CancelTargetWork();
    observation = fresh;
    seenAt = Time::Now();
    lastKnown = fresh.position;
    // Also raised when the same target comes back into view. It comes last, so listeners find the
    // new observation in place.
    if (acquired) onTargetAcquired.Raise();
}

// None as identity means whatever is tracked now; a report about some other object is ignored.
// Unlike a target lost from sight, this one leaves no memory to search by.
void CreatureAgent2D::NotifyTargetUnavailable(Ref<Object> identity) {
    if (identity && identity != observation.identity) return;
    const bool tracked = observation.identity.Id() != 0;
    observation = {};
    senseCountdown = 0;
    seenAt = -999;
    if (SearchTravel()) {
        if (combat) combat->Cancel();
        if (creature && creature->Aim) creature->Aim->ClearTargets();
    } else {
        CancelTargetWork();
    }
    if (tracked) onTargetLost.Raise();
    if (!travelling && AirOrJetBusy()) BeginLanding(Decision::LandingToRest);
}

void CreatureAgent2D::TickNoTarget(float dt) {
    if (combat) combat->Cancel();
    if (creature->Aim) creature->Aim->ClearTargets();
    if (AirOrJetBusy()) {
        LandNow(Decision::LandingToRest, dt);
        return;
    }
    // With a memory of 4 seconds it heads for the last known place until 4 seconds after the
    // sighting, then patrols.
    if (Time::Now() - seenAt < lastSeenMemory) {
        Change(States::Investigate);
        Navigate(lastKnown, dt, true);
        return;
    }
    Change(States::Patrol);
    // Without a width to walk, it stands guard where it is.
    if (patrolHalfWidth <= 0.01f) {
        StopOwned();
        return;
    }
    // Home at x 10 with a half width of 3 gives posts at 13 and 7, taken in turn.
    const Vector2 post = home + Vector2(patrolRight ? patrolHalfWidth : -patrolHalfWidth, 0);
    Navigate(post, dt, false);
    // On a slope, or when it was dropped here, the post lies above or below the ground.
    const bool there = std::fabs(post.x - creature->Position().x) <= 0.4f * creature->SizeScale();
    // It turns round on reaching the post's x, on arrival or when blocked, but not within half a
    // second of the last turn, or a blocked creature would flip every step.
    if (stateTime <= 0.5f || (!there && NavigationStatus != CreatureNavStatus2D::Arrived && !motor->Blocked)) return;
    // Restarted by hand, because the state stays Patrol and Change wouldn't do it.
    stateTime = 0;
    patrolRight = !patrolRight;
}
