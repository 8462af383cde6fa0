/*
 * Decides step by step what a mech on the ground does, while the brain it holds chases and fires.
 * PhysicsStep lets a pause, a fault, the unstick routine and a patrol centring claim the step
 * first, then runs TickMove during a move or Think otherwise. Think refreshes what is known of the
 * target, watches the burst, and lets React and then Reposition take the step. Requests for
 * another shelf go to one shared chooser, and its goal is picked up in a later step. OnCreate has
 * to run first, since it fetches the components; ResetReaction returns the flags and borrowed
 * brain settings to rest.
 */
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"
#include "game/enemies/mechs/posts/CreatureQztCombatPosition2D.h"
#include "game/enemies/mechs/ways/CreatureQztTransit2D.h"
#include "game/enemies/mechs/ways/CreatureQztWalkPath2D.h"

using States = CreatureAgentState2D;
using Behaviours = CreatureQztBehaviour2D;

DESCRIBE_ENUM(CreatureQztBehaviour2D, Patrol, Attack, Search, SearchPlatforms, Retreat, PatrolPlatforms)
DESCRIBE(CreatureQztGroundAi2D, autonomous, evadeDistance, moveSeconds, evadeCooldown, betweenBurstsCooldown, closeBlindSpot, patrolLookAngle,
         patrolLookPeriod, recoveryDelay, recoveryCooldown, maximumRecoveryAttempts, searchLookSeconds, searchPlatformMinRange,
         searchPlatformMaxRange, patrolTransferMinSeconds, patrolTransferMaxSeconds, patrolTransferMinDistance, patrolTransferMaxDistance,
         unstickDelay, unstickSideSeconds, unstickFlightSeconds)

// --- A life -----------------------------------------------------------------------------------------------------------

void CreatureQztGroundAi2D::OnCreate() {
    brain = object->Get<CreatureAgent2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    life = object->Get<CreatureAgentLife2D>();
    combat = object->Get<CreatureCombatDriver2D>();
    sensor = object->Get<CreatureQztPlayerSensor2D>();
    routes = object->Get<CreatureQztWalkPath2D>();
    creature = object->Get<ProceduralCreature2D>();
    transit = object->Get<CreatureQztTransit2D>();
    warning = object->Get<CreatureQztAttackWarning2D>();
    tactics = object->Get<CreatureQztTactics2D>();
    positions = object->Get<CreatureQztCombatPosition2D>();
    // The brain sees through the mech's own sensor and walks by its own routes, so resetting those
    // two also clears what the brain is fed.
    brain->targetProvider = sensor;
    brain->navigation = routes;
    // Kept because Think and the blind aim overwrite desiredRange; ResetReaction puts this value
    // back.
    ordinaryAttackRange = brain->desiredRange;
    life->onDied.Add(this, &CreatureQztGroundAi2D::CancelWork);
    life->onDespawned.Add(this, &CreatureQztGroundAi2D::CancelWork);
}

void CreatureQztGroundAi2D::SetAutonomous(bool value) {
    autonomous = value;
    ApplyControl();
}

void CreatureQztGroundAi2D::ApplyControl() {
    // Before OnCreate there is no brain yet. The flag is kept all the same and takes effect when
    // ApplyForSpawn comes through here.
    if (!brain) return;
    brain->SetAutonomous(autonomous);
    // Remembered so that Update can tell when the pause state changes and call this once per
    // change, not each frame.
    paused = CreatureQztPlayerSensor2D::Paused();
    if (!autonomous || paused) CancelWork();
    brain->SetEnabled(autonomous && !paused);
}

void CreatureQztGroundAi2D::ApplyForSpawn() {
    PatrolPlatformMoves = PatrolPlatformArrivals = LandingRedirects = RetreatMoves = RetreatArrivals = RetreatFailures = 0;
    SearchPlatformMoves = SearchPlatformArrivals = SearchReacquisitions = RecoveryMoves = RecoveryFailures = 0;
    UnstickAttempts = UnstickJumps = UnstickFlights = ThreatTurns = SearchTurns = Evades = SpacingMoves = BurstSteps = 0;
    // These cooldowns are cleared for a new life and not in ResetReaction, so a pause in mid-life
    // doesn't give a step back early.
    nextRoomAt = nextSpacingAt = nextBurstStepAt = nextEvadeAt = lookPhase = 0;
    ResetReaction();
    if (positions) positions->ResetForSpawn();
    sensor->ResetSensor();
    routes->ResetNavigation();
    // Comes last because it may switch the brain on, and by then the reaction state, the sensor
    // and the routes have been reset.
    ApplyControl();
}

void CreatureQztGroundAi2D::CancelWork() {
    if (tactics) tactics->CancelBehaviour();
    ResetReaction();
    sensor->ResetSensor();
    routes->ResetNavigation();
    combat->Cancel();
}

void CreatureQztGroundAi2D::OnDisable() {
    Listed::OnDisable();
    if (tactics) tactics->CancelBehaviour();
    // The brain is null if this is disabled before OnCreate. ResetReaction also uses combat and
    // creature, fetched in the same place, so this one test stands for them too.
    if (brain) ResetReaction();
}

// A pause ends all it was about to do.
void CreatureQztGroundAi2D::Update() {
    if (autonomous && life->Alive && paused != CreatureQztPlayerSensor2D::Paused()) ApplyControl();
}

void CreatureQztGroundAi2D::DropReactions() { burstStepPending = threatPending = facePending = hitPending = false; }

void CreatureQztGroundAi2D::ResetReaction() {
    EndUnstick();
    attackIdleFor = attackContactGap = 0;
    // Far in the past, so that HoldingAttack doesn't take the first moments of the game for the
    // time just after a shot.
    lastAttackAt = -999;
    // Starts from the present count. With an older one, UpdateAttackPriority would take shots
    // already fired for a new one and set lastAttackAt.
    attackShotCount = recoveryShotCount = combat->AcceptedShots;
    moveProgress = motionlessFor = commandedProgress = recoilUntil = unstickNextAt = 0;
    motionSample = creature->Ready ? creature->Position() : Vector2();
    motionImpactCount = creature->Impacts ? creature->Impacts->AppliedCount : 0;
    // A move and a centring both leave the brain's flight permission to be restored. This has to
    // come before the flags are cleared below, and a dead mech gets the permission back but isn't
    // told to resume combat.
    if (moving || centeringPatrol) {
        brain->allowAutomaticFlight = savedFlightPermission;
        if (life->Alive) brain->ResumeCombat();
    }
    landingSearchTried = landingSearchActive = false;
    landingStalledFor = 0;
    if (positions) positions->Cancel();
    if (transit) transit->ClearPreferredDestination();
    RestoreFlightBudget();
    patrolRequested = patrolMove = retreatRequested = retreatMove = recoveryRequested = recoveryMove = positionMove = false;
    searchUsed = searchRequested = searchMove = false;
    SchedulePatrolTransfer();
    searchLookFor = stuckFor = nextRecoveryAt = 0;
    recoveryAttempts = 0;
    positionGoal = searchSnapshot = {};
    DropReactions();
    LookingAround = wasSearching = centeringPatrol = moving = burstSeen = barrelPastHim = false;
    centerUntil = PatrolLookDegrees = nextSearchTurn = 0;
    brain->desiredRange = ordinaryAttackRange;
    Reaction = "spokojny patrol";
    if (creature->Aim) creature->Aim->ClearTargets();
}

// --- What it knows ----------------------------------------------------------------------------------------------------

int CreatureQztGroundAi2D::SupportCount() const { return creature->SupportCount; }
Vector2 CreatureQztGroundAi2D::Position() const { return creature->Position(); }
float CreatureQztGroundAi2D::Size() const { return creature->SizeScale(); }
Vector2 CreatureQztGroundAi2D::Observed() const { return brain->Observation().position; }
// Without a jetpack this is false, so Standing, StandsFirm and HasFiringPosition are false for
// such a mech too.
bool CreatureQztGroundAi2D::Stowed() const { return motor->jetpack && motor->jetpack->State == CreatureJetpackState2D::Stowed; }
bool CreatureQztGroundAi2D::Standing() const { return !creature->Flying && creature->SupportCount > 0 && Stowed(); }
bool CreatureQztGroundAi2D::HopActive() const { return transit && transit->Active(); }
bool CreatureQztGroundAi2D::Desperate() const { return sensor->BlindActive() || (tactics && tactics->DesperateSequence()); }

bool CreatureQztGroundAi2D::VisibleTarget() const {
    return brain->Observation().visible && sensor->IsObservationCurrent(brain->Observation());
}

bool CreatureQztGroundAi2D::SearchMemoryValid() const {
    // The age is counted from the sensor's last sighting, so the memory runs out by itself after
    // lastSeenMemory seconds.
    return brain->Observation().Valid() && Time::Now() - sensor->LastObservedAt() < brain->lastSeenMemory;
}

bool CreatureQztGroundAi2D::TargetOutsideBlindSpot() const {
    const Vector2 way = Observed() - Position();
    // Either distance is enough. At size 1 a target 1.5 to the side is outside the 1.45 blind
    // spot; one at 1.0 is inside, unless he is at least 1.2 stand heights above or below.
    return std::abs(way.y) >= 1.2f * creature->tuning->standHeight || std::abs(way.x) >= closeBlindSpot * Size();
}

bool CreatureQztGroundAi2D::HasFiringPosition() const {
    if (Desperate() || !VisibleTarget() || !TargetOutsideBlindSpot()) return false;
    if (creature->Flying || SupportCount() < combat->minimumSupportFeet || !Stowed()) return false;
    // A target overhead may be shot at from as far as the gun reaches; otherwise the brain's usual
    // range counts. Both grow with the mech's size.
    const float range = sensor->IsOverhead(Observed()) ? std::max(ordinaryAttackRange, combat->maximumRange) : ordinaryAttackRange;
    return Distance(Observed(), Position()) <= range * Size();
}

bool CreatureQztGroundAi2D::HoldingAttack() const {
    if (moving || Desperate()) return false;
    // How long it may stand in a good position without a shot before that no longer counts as
    // attacking. A windup of 0.5 s, a recovery of 0.6 s and no warning give 2.6 s, which is more
    // than the default unstickDelay of 2.2 s.
    const float patience = brain->windupSeconds + brain->recoverSeconds + (warning ? warning->approximateAimAfterSeconds : 0) + 1.5f;
    if (HasFiringPosition() && attackIdleFor < std::max(unstickDelay, patience)) return true;
    // For a moment after a shot it still holds, even if the view is lost, so a flicker in the
    // sensor doesn't send it walking between two shots.
    return Time::Now() - lastAttackAt <= std::max(2 * brain->senseInterval, 0.2f) && Standing();
}

bool CreatureQztGroundAi2D::PositionGoalReached() const { return Distance(Position(), positionGoal) <= 0.6f * Size(); }

CreatureQztBehaviour2D CreatureQztGroundAi2D::Behaviour() const {
    // The first match wins, and shelf changes stand before sight: a mech that sees the player
    // while it retreats still reports Retreat.
    if (retreatRequested || Retreating()) return Behaviours::Retreat;
    if (searchRequested || MovingToSearchPlatform()) return Behaviours::SearchPlatforms;
    if (patrolRequested || MovingToPatrolPlatform()) return Behaviours::PatrolPlatforms;
    if (VisibleTarget()) return Behaviours::Attack;
    return SearchMemoryValid() ? Behaviours::Search : Behaviours::Patrol;
}

// --- Each step --------------------------------------------------------------------------------------------------------

void CreatureQztGroundAi2D::PhysicsStep() {
    if (!autonomous || !life->Alive) return;
    if (CreatureQztPlayerSensor2D::Paused()) {
        motor->TrySubmit(CreatureMoveIntent2D::Idle(), CreatureControlOwner2D::Autonomous);
        return;
    }
    if (!creature->Ready) return;
    // A fault takes the whole step. The return comes before UpdateAttackPriority, so the idle and
    // contact clocks stand still meanwhile.
    if (tactics && tactics->FaultActive) {
        tactics->TickFault(Time::FixedStep());
        Reaction = "awaria — przyklęka i iskrzy";
        return;
    }
    // Goes before the unstick test, so that a shot fired since the last step has already cleared
    // motionlessFor and stuckFor.
    UpdateAttackPriority();
    // TickUnstick is asked first and therefore runs even while the brain is disabled.
    if (TickUnstick() || !brain->Enabled()) return;
    // Stands before the split below because a landing may need another shelf whether or not a move
    // is under way.
    TickLandingRelocation();
    if (centeringPatrol) {
        // Centring ends on arrival or when its time is up. Then the flight permission goes back to
        // the brain and the same step carries on into Think.
        if (brain->NavigationStatus != CreatureNavStatus2D::Arrived && Time::Now() < centerUntil) return;
        centeringPatrol = false;
        brain->allowAutomaticFlight = savedFlightPermission;
        brain->ResumeCombat();
    }
    if (moving) TickMove();
    else Think();
}

// One that keeps firing isn't stuck; one that could fire and doesn't stops waiting for it.
void CreatureQztGroundAi2D::UpdateAttackPriority() {
    const float dt = Time::FixedStep();
    if (combat->AcceptedShots == attackShotCount) {
        if (moving || !HasFiringPosition()) {
            attackContactGap += dt;
            if (moving) attackIdleFor = 0;
        } else {
            // A short loss of the firing position doesn't restart the idle clock. After 1.5 s
            // idle, a gap of 0.5 s lets it go on from 1.5; a gap of 1 s sets it back to zero.
            if (attackContactGap > 0.8f) attackIdleFor = 0;
            attackContactGap = 0;
            attackIdleFor += dt;
        }
        return;
    }
    attackShotCount = recoveryShotCount = combat->AcceptedShots;
    // Blind shots are counted but prove nothing about the position, so the stuck clocks and the
    // recovery attempts stay as they are.
    if (Desperate()) return;
    stuckFor = motionlessFor = attackIdleFor = attackContactGap = 0;
    recoveryAttempts = 0;
    lastAttackAt = Time::Now();
    if (!recoveryRequested || moving) return;
    recoveryRequested = false;
    // The chooser is shared with search, retreat and patrol, so only a selection made for recovery
    // may be cancelled here.
    if (positions && positions->recoverySelection()) positions->CancelSelection();
}

void CreatureQztGroundAi2D::Think() {
    if (!sensor->BlindActive()) {   // else it fires as far as it can
        const bool overhead = VisibleTarget() && sensor->IsOverhead(Observed());
        brain->desiredRange = overhead ? std::max(ordinaryAttackRange, combat->maximumRange) : ordinaryAttackRange;
    }
    if (VisibleTarget()) {
        // Seeing him allows one more platform search for the next time he is lost, and drops a
        // search or patrol choice that no longer fits.
        searchUsed = false;
        searchLookFor = 0;
        if (searchRequested) CancelSearchSelection();
        if (patrolRequested) CancelPatrolSelection();
    }
    const States state = brain->State;
    const bool fights = state == States::Stabilizing || state == States::Windup || state == States::Burst || state == States::Recover;
    if (fights && HopActive() && StandsFirm()) transit->ResetTransit();   // it can shoot from here, and asks for no way
    // Must precede Reposition, which reads the barrelPastHim and burstStepAt set here.
    ObserveBurst();
    const bool committed = warning && warning->Committed();
    if (positions) positions->Tick(VisibleTarget(), Observed(), committed || HoldingAttack() || (tactics && tactics->DesperateSequence()));

    // A hit doesn't make it flinch while it holds its attack or sees him at a workable distance.
    if (HoldingAttack() || (VisibleTarget() && TargetOutsideBlindSpot())) hitPending = false;
    // The exchange runs only while it holds its attack, and clears the request in the same test. A
    // retreat that wasn't asked for leaves the chooser alone.
    if (HoldingAttack() && std::exchange(retreatRequested, false) && positions && positions->retreatSelection()) positions->CancelSelection();
    // Once the warning is committed, neither a reaction nor a step may take the mech from its
    // place.
    if (!committed && (React() || Reposition())) return;
    DescribeState();
}

// True: that is all for this step.
bool CreatureQztGroundAi2D::React() {
    if (tactics && tactics->TryBeginFault()) {
        if (positions) positions->Cancel();
        // Cleared together with the selection; otherwise TickRetreat would later find the choice
        // gone and count a failed retreat.
        retreatRequested = false;
        DropReactions();
        Reaction = "awaria — przyklęka";
        return true;
    }
    if (!HoldingAttack()) {
        if (TickRetreat()) return true;
        if (tactics && !creature->Flying && SupportCount() >= combat->minimumSupportFeet && Stowed() && tactics->TryDesperateAim(*combat)) {
            DropReactions();
            // Holds for the blind burst only: as soon as BlindActive is false again, Think sets
            // the range anew.
            brain->desiredRange = combat->maximumRange;
        }
    }
    if (sensor->BlindActive()) {
        Reaction = "desperacka seria w kierunku ostrzału";
        // Claims the step while the blind aim lasts, so it doesn't turn, flinch or walk off under
        // its own burst.
        return true;
    }
    TickThreat();
    TickTurnAfterMove();
    return TickFlinch() || TickSearchEnd();
}

bool CreatureQztGroundAi2D::Reposition() {
    if (MakeRoom()) return true;
    UpdateSearch();
    // Counts its delay here even when the search or patrol below takes the step.
    TickRecovery();
    if (TickPlatformSearch() || TickPatrolTransfer()) return true;
    // Read after TickRecovery, so a request made in this very step counts. Recovery is the one
    // choice that goes on without a visible target.
    const bool recovers = positions && positions->recoverySelection();
    if (!Standing() || (!VisibleTarget() && !recovers)) return false;

    const bool resting = brain->State == States::Recover;
    const bool free = !HoldingAttack() && brain->State != States::Windup && brain->State != States::Burst;
    // A recovery goal is taken at once. Any other waits for the rest after a burst, from
    // burstStepAt on, or for a moment when the mech neither holds its attack nor winds up nor
    // fires.
    if (positions && positions->Ready() && !positions->retreatSelection() && (recovers || (resting && Time::Now() >= burstStepAt) || free)) {
        Vector2 goal, observed;
        if (positions->TakeGoal(goal, observed)) {
            // With a single support, even an ordinary new position is travelled to as a recovery.
            BeginPositionMove(goal, observed, recovers || SupportCount() == 1 ? Move::Recovery : Move::Position);
            return true;
        }
    }
    const Vector2 way = Observed() - Position();
    const float side = Sign(way.x);
    const bool tooNear = std::abs(way.x) < closeBlindSpot * Size() || barrelPastHim;
    if (Time::Now() >= nextSpacingAt && std::abs(way.y) < 1.2f * creature->tuning->standHeight && tooNear) {
        nextSpacingAt = Time::Now() + 2;
        barrelPastHim = false;
        ++SpacingMoves;
        // Within 0.2 to the side the sign of the distance says little, so it backs away from where
        // it faces.
        BeginMove(std::abs(way.x) <= 0.2f ? -creature->Facing : -side, evadeDistance * Size(), "odsuwa się od zbyt bliskiego gracza");
        return true;
    }
    const bool sees = VisibleTarget() || SearchMemoryValid();
    if ((positions && positions->Pending()) || HoldingAttack() || sees || !burstStepPending || !resting) return false;
    if (Time::Now() < burstStepAt || std::abs(way.x) <= 0.2f || Time::Now() < nextBurstStepAt) return false;
    burstStepPending = false;
    nextBurstStepAt = Time::Now() + betweenBurstsCooldown;
    ++BurstSteps;
    BeginMove(-side, 0.9f * Size(), "zmienia pozycję między seriami");
    return true;
}

void CreatureQztGroundAi2D::ObserveBurst() {
    if (brain->State == States::Burst) {
        // The count is noted only on entering the burst. Entering at 12 accepted shots and leaving
        // at 15 makes a burst of 3.
        if (!std::exchange(burstSeen, true)) burstStart = combat->AcceptedShots;
        return;
    }
    if (std::exchange(burstSeen, false)) {
        const int shots = combat->AcceptedShots - burstStart;
        // A burst without a shot, last blocked by the aim, means the barrel couldn't come round to
        // him; Reposition then makes room even if he isn't inside the blind spot.
        barrelPastHim = shots == 0 && combat->LastBlock == CreatureShotBlock2D::AimNotAligned;
        // A desperate sequence is closed by the tactics alone and leaves before the steps for an
        // ordinary burst.
        if (tactics && tactics->DesperateSequence()) return tactics->CompleteDesperateShot(*combat, shots > 0);
        if (sensor->BlindActive()) sensor->EndBlindAim();
        if (brain->State == States::Recover && shots >= brain->burstShots) {
            burstStepPending = true;
            // Waits half the recovery, at most 0.15 s: a recovery of 0.2 s gives 0.1, one of 1 s
            // gives 0.15. A burst cut short earns no step.
            burstStepAt = Time::Now() + std::min(brain->recoverSeconds / 2, 0.15f);
            if (positions) positions->NotifyBurst(Observed());
        }
    }
    if (brain->State != States::Recover) burstStepPending = false;
}

void CreatureQztGroundAi2D::DescribeState() {
    const States state = brain->State;
    // Includes the test for positions, so the Reason below is read only when there is a chooser.
    const bool choosing = positions && (searchRequested || patrolRequested || recoveryRequested);
    Reaction = state == States::Burst                                          ? "strzela z postoju"
               : state == States::Windup                                       ? "ostrzega przed serią"
               : retreatRequested                                              ? "szuka platformy do odwrotu"
               : choosing                                                      ? positions->Reason
               : SupportCount() == 1 && Time::Now() < nextRecoveryAt           ? "czeka przed kolejną próbą odzyskania podparcia"
               : facePending                                                   ? "odwraca się po ruchu"
               : state == States::Pursue                                       ? "podchodzi do gracza"
               : state == States::Recover                                      ? "odpoczywa po serii"
               : state == States::Stabilizing                                  ? "stabilizuje pozycję do strzału"
               : state == States::Staggered                                    ? "odzyskuje równowagę"
               : LookingAround                                                 ? "rozgląda się w ostatnim widzianym miejscu"
               : Behaviour() == Behaviours::Search                             ? "szuka w ostatnim widzianym miejscu"
               : state != States::Patrol                                       ? "szuka bezpiecznej drogi"
                                                                               : "spokojny patrol — patrzy góra / dół";
}
