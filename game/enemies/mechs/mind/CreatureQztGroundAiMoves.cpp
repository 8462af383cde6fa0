// How a mech moves from one shelf to another: to shoot, to search, to get away, to stand again, or on patrol.
#include "engine/math/Random.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"
#include "game/enemies/mechs/posts/CreatureQztCombatPosition2D.h"
#include "game/enemies/mechs/ways/CreatureQztTransit2D.h"

using States = CreatureAgentState2D;
using Status = CreatureNavStatus2D;

// --- One move ---------------------------------------------------------------------------------------------------------

void CreatureQztGroundAi2D::BeginPositionMove(Vector2 goal, Vector2 observedPoint, Move kind) {
    // Starts a move of any of the five kinds. The kind becomes at most one flag, and none for
    // Move::Position; the flags then steer how the move ends, what is counted and which travel
    // order the brain gets.
    if (tactics) tactics->CancelBehaviour();
    recoveryRequested = false;
    recoveryMove = kind == Move::Recovery;
    searchMove = kind == Move::Search;
    retreatMove = kind == Move::Retreat;
    patrolMove = kind == Move::Patrol;
    PatrolPlatformMoves += patrolMove;
    RetreatMoves += retreatMove;
    SearchPlatformMoves += searchMove;
    RecoveryMoves += recoveryMove;
    moveProgress = nextSearchTurn = 0;
    positionMove = moving = true;
    positionGoal = goal;
    // After nine seconds TickPositionMove accepts a firm stand anywhere instead of waiting for the
    // goal.
    moveUntil = Time::Now() + 9;

    if (goal.y < Position().y - 0.5f * Size()) {   // the way down takes longer, and needs more thrust
        adjustedFlightBudget = true;
        // No other such move may be under way here: the raised limit would be saved as the
        // ordinary one, and RestoreFlightBudget would put that back.
        savedContinuousFlight = brain->flightPolicy->maximumContinuousFlight;
        // Raises the limit but doesn't lower it: 3 becomes 4.5, while 6 stays 6.
        brain->flightPolicy->maximumContinuousFlight = std::max(savedContinuousFlight, 4.5f);
        if (motor->jetpack) {
            adjustedLandingDescent = true;
            savedLandingDescent = motor->jetpack->landingDescentInput;
            motor->jetpack->landingDescentInput = std::max(savedLandingDescent, 0.55f);
        }
    }
    savedFlightPermission = brain->allowAutomaticFlight;
    const float toHim = observedPoint.x - goal.x;
    // Patrol looks the way it travels. The others look from the goal, not from here, to the
    // observed point: with the goal at x 10 and him at 7 it will face left. Within 0.2 it keeps
    // its present facing.
    faceAfterMove = patrolMove ? Sign(goal.x - Position().x) : std::abs(toHim) > 0.2f ? Sign(toHim) : creature->Facing;
    LookingAround = burstSeen = false;
    DropReactions();
    Reaction = "przechodzi na nowe stanowisko";
    combat->Cancel();
    combat->ResetPosture();

    if (transit) {
        // Set for a patrol that may fly and whose goal lies farther to the side than one hop: with
        // a maximum hop of 5, a goal 8 away counts as a gap.
        const bool gap = patrolMove && brain->allowAutomaticFlight && std::abs(goal.x - Position().x) > transit->maximumHopDistance;
        transit->SetPreferredDestination(goal, recoveryMove, retreatMove, gap);
    }
    if (recoveryMove) brain->TravelToRecovery(goal);
    else if (searchMove || patrolMove) brain->TravelToSearch(goal);
    else brain->TravelTo(goal);
}

void CreatureQztGroundAi2D::TickPositionMove() {
    const bool settled = StandsFirm() && !HopActive(), late = Time::Now() >= moveUntil;
    // Finding him ends a search or a patrol, but only on firm ground and with no hop active; in
    // the air the move goes on. Clearing searchUsed lets it search again should it lose him.
    if ((searchMove || patrolMove) && VisibleTarget()) {
        searchUsed = false;
        if (settled) {
            SearchReacquisitions += searchMove;
            return FinishMove();
        }
    }
    // After an emergency descent any ground will do, even with one support and far from the goal.
    if (brain->EmergencyDescentActive() && !creature->Flying && Stowed() && !HopActive()) return FinishMove();
    if (settled && (PositionGoalReached() || brain->NavigationStatus == Status::Arrived || late)) return FinishMove();
    // The line above asks for two supports. When time is up, these kinds also end on one; an
    // ordinary change of position goes on until it stands firm.
    if ((retreatMove || searchMove || patrolMove || recoveryMove) && late && Standing() && !HopActive()) return FinishMove();
    DescribeMove();
}

void CreatureQztGroundAi2D::DescribeMove() {
    Reaction = brain->EmergencyDescentActive() ? "awaryjnie opada i szuka podparcia"
               : landingSearchActive           ? "szuka zastępczej półki do lądowania"
               : brain->LandingCommitted()     ? "ląduje na sprawdzonej półce"
               : retreatMove                   ? "odlatuje na platformę po ostrzale"
               : recoveryMove                  ? "odzyskuje podparcie na nowej półce"
               : searchMove                    ? "przenosi się na platformę do dalszych poszukiwań"
               : patrolMove                    ? "przenosi patrol na kolejną półkę"
                                               : "przechodzi na nowe stanowisko";
}

void CreatureQztGroundAi2D::FinishMove() {
    // Both are taken before the flags are cleared below. To arrive it must be near the goal and
    // also stand firm there.
    const bool arrived = PositionGoalReached() && StandsFirm(), patrolled = patrolMove;
    // Has to come before DelayRecovery, which reads the attempts. A recovery that missed its shelf
    // but made more than half a size of progress thus gets the short delay again.
    if ((positionMove && arrived) || moveProgress > 0.5f * Size()) recoveryAttempts = 0;
    if (positionMove && positions) positions->NotifyMoveFinished(arrived);
    if (recoveryMove && !arrived) {
        ++RecoveryFailures;
        DelayRecovery();
    }
    if (retreatMove) ++(arrived ? RetreatArrivals : RetreatFailures);
    PatrolPlatformArrivals += patrolMove && arrived;
    SearchPlatformArrivals += searchMove && arrived;

    recoveryMove = searchMove = retreatMove = patrolMove = positionMove = moving = false;
    moveProgress = stuckFor = 0;
    // From here on the move gives back what it borrowed: flight limits, the preferred destination
    // and the flight permission, and only then does the brain resume combat.
    RestoreFlightBudget();
    if (transit) transit->ClearPreferredDestination();
    brain->allowAutomaticFlight = savedFlightPermission;
    brain->ResumeCombat();
    combat->ResetPosture();
    if (patrolled) {
        SchedulePatrolTransfer();
        // Goes to the middle of the shelf only when it stands on two supports and neither sees nor
        // remembers him.
        if (SupportCount() >= 2 && !VisibleTarget() && !SearchMemoryValid()) Centre();
    } else {
        // After any other move it may turn to faceAfterMove, for two seconds at most.
        facePending = true;
        faceUntil = Time::Now() + 2;
    }
    Reaction = "ponownie szuka celu";
}

void CreatureQztGroundAi2D::RestoreFlightBudget() {
    // The exchange makes a second call do nothing, so FinishMove and ResetReaction can both call
    // this without checking.
    if (std::exchange(adjustedFlightBudget, false)) brain->flightPolicy->maximumContinuousFlight = savedContinuousFlight;
    if (std::exchange(adjustedLandingDescent, false) && motor->jetpack) motor->jetpack->landingDescentInput = savedLandingDescent;
}

// --- Getting away -----------------------------------------------------------------------------------------------------

bool CreatureQztGroundAi2D::TickRetreat() {
    if (!tactics || !positions || !transit) return false;
    if (retreatRequested) {
        // The request stands but the chooser has dropped it or is doing something else, so this
        // counts as a failed retreat and the step is left to others.
        if (!positions->retreatSelection() || !positions->Pending()) {
            retreatRequested = false;
            positions->CancelSelection();
            ++RetreatFailures;
            return false;
        }
        Vector2 goal, observed;
        // A goal that is ready still waits until the mech stands firm; until then the step stays
        // claimed.
        if (StandsFirm() && positions->Ready() && positions->TakeGoal(goal, observed)) {
            retreatRequested = false;
            BeginPositionMove(goal, observed, Move::Retreat);
        } else {
            Reaction = "szuka platformy do odwrotu";
        }
        return true;
    }
    Vector2 clue;
    // TryConsumeRetreat stands last, so a mech that is in the air or may not fly leaves the
    // pending retreat untouched for a later step.
    if (!StandsFirm() || !brain->allowAutomaticFlight || !tactics->RetreatPending() || !tactics->TryConsumeRetreat(clue)) return false;
    // The chooser works on one selection at a time, so the search and recovery requests give way
    // to the retreat.
    if (searchRequested) CancelSearchSelection();
    recoveryRequested = false;
    if (!positions->RequestRetreat(clue)) {
        ++RetreatFailures;
        return false;
    }
    burstStepPending = hitPending = false;
    retreatRequested = true;
    Reaction = positions->Reason;
    return true;
}

// --- Searching on another shelf ---------------------------------------------------------------------------------------

void CreatureQztGroundAi2D::CancelSearchSelection() {
    // Cancels the chooser only if it is working on a search; it may by now be busy for someone
    // else.
    if (positions && positions->searchSelection()) positions->CancelSelection();
    searchRequested = false;
}

bool CreatureQztGroundAi2D::TickPlatformSearch() {
    if (!positions || VisibleTarget()) return false;
    if (searchRequested) {
        // The request lives only while he is still remembered and the mech stands. If that ends,
        // or the chooser has neither a goal to give nor work pending, it is cancelled below.
        if (SearchMemoryValid() && Standing() && positions->searchSelection()) {
            Vector2 goal, observed;
            if (positions->Ready() && SupportCount() >= 2 && positions->TakeGoal(goal, observed)) {
                searchRequested = false;
                BeginPositionMove(goal, observed, Move::Search);
                return true;
            }
            if (positions->Pending()) {
                Reaction = positions->Reason;
                return true;
            }
        }
        CancelSearchSelection();
        return false;
    }
    // Looks about on its own shelf first, 3.5 s by default, and considers another one only after
    // that.
    if (searchUsed || !StandsFirm() || !LookingAround || searchLookFor < searchLookSeconds || !SearchMemoryValid()) return false;
    if (recoveryRequested || positions->Pending() || (tactics && (tactics->FaultPending() || tactics->DesperateSequence()))) return false;
    // Set before the request, so that a refusal also uses up the search. It isn't asked again
    // until he is seen or the reaction state is reset.
    searchUsed = true;
    searchSnapshot = Observed();
    if (!positions->RequestSearch(searchSnapshot, searchPlatformMinRange, std::max(searchPlatformMinRange, searchPlatformMaxRange))) return false;
    searchRequested = true;
    Reaction = positions->Reason;
    return true;
}

// --- Patrol -----------------------------------------------------------------------------------------------------------

void CreatureQztGroundAi2D::SchedulePatrolTransfer() {
    // The wait is at least 2 s and the range is kept in order: 12 and 20 give a wait between
    // those, while 1 and 1 give exactly 2.
    const float least = std::max(patrolTransferMinSeconds, 2.0f);
    nextPatrolTransferAt = Time::Now() + Random::Range(least, std::max(patrolTransferMaxSeconds, least));
}

void CreatureQztGroundAi2D::CancelPatrolSelection() {
    if (positions && positions->patrolSelection()) positions->CancelSelection();
    patrolRequested = false;
    // A cancelled choice waits out a fresh interval instead of being asked for again in the next
    // step.
    SchedulePatrolTransfer();
}

bool CreatureQztGroundAi2D::BusyForPatrol() const {
    return VisibleTarget() || SearchMemoryValid() || hitPending || threatPending || facePending || recoveryRequested || searchRequested || retreatRequested ||
           (tactics && (tactics->FaultPending() || tactics->DesperateSequence() || tactics->RetreatPending()));
}

bool CreatureQztGroundAi2D::TickPatrolTransfer() {
    if (!positions) return false;
    const float now = Time::Now();
    if (patrolRequested) {
        // Any sign of him or any other pending reaction ends the patrol choice, even if a goal is
        // ready.
        if (!BusyForPatrol() && StandsFirm() && positions->patrolSelection()) {
            Vector2 goal, observed;
            if (positions->Ready() && positions->TakeGoal(goal, observed)) {
                patrolRequested = false;
                BeginPositionMove(goal, observed, Move::Patrol);
                return true;
            }
            if (positions->Pending()) {
                Reaction = positions->Reason;
                return true;
            }
        }
        CancelPatrolSelection();
        return false;
    }
    if (BusyForPatrol()) {
        // Keeps the transfer at least a full minimum away from the last disturbance. At time 100
        // with 12 s, a transfer due at 105 moves to 112, and one due at 118 stays.
        nextPatrolTransferAt = std::max(nextPatrolTransferAt, now + patrolTransferMinSeconds);
        return false;
    }
    if (!StandsFirm() || brain->State != States::Patrol || positions->Pending() || now < nextPatrolTransferAt) return false;
    // Scheduled before the attempt, so a refused request also waits for the next interval.
    SchedulePatrolTransfer();
    // The strictest of three lower limits counts: with 6 from the settings, 3 from the chooser and
    // a body 2 long, the shelf must be at least 6 away.
    const float least = std::max({patrolTransferMinDistance, positions->minimumMoveAtSizeOne * Size(), creature->tuning->bodyLength});
    const float most = std::min(patrolTransferMaxDistance, positions->maximumDistance);
    // No request if the limits leave no distance to choose from. One time in four it asks for a
    // shelf behind it, otherwise for one ahead.
    if (most < least || !positions->RequestPatrol(least, most, Random::Value() < 0.25f ? -creature->Facing : creature->Facing)) return false;
    patrolRequested = true;
    Reaction = positions->Reason;
    return true;
}

// --- Ground to stand on again -----------------------------------------------------------------------------------------

bool CreatureQztGroundAi2D::Stuck() const {
    // Reads positions without a check, so the caller has to test it first, as TickRecovery does.
    if (!Standing() || HoldingAttack() || brain->State == States::Burst || brain->State == States::Recover || Desperate()) return false;
    if ((tactics && tactics->FaultPending()) || (creature->Impacts && creature->Impacts->Stagger > 0.3f)) return false;
    // One support is enough to count as stuck, with or without a target. On two it also takes a
    // visible target that it can't shoot at, can't reach or has no safe position for.
    if (SupportCount() == 1) return true;
    const bool noWay = brain->NavigationStatus == Status::Blocked || brain->NavigationStatus == Status::Unreachable;
    return VisibleTarget() && (!combat->ReadyForGroundCombat() || noWay || positions->NoSafePosition);
}

void CreatureQztGroundAi2D::TickRecovery() {
    if (!positions || !transit) return;
    // The chooser ended without a goal being taken, so this attempt failed and the next one is put
    // off.
    if (recoveryRequested && !positions->Pending()) {
        recoveryRequested = false;
        positions->CancelSelection();
        ++RecoveryFailures;
        DelayRecovery();
    }
    if (!Stuck()) {
        // The clock counts unbroken time: a single step in which it isn't stuck starts it again
        // from zero.
        stuckFor = 0;
        return;
    }
    if (recoveryRequested || positions->Ready() || Time::Now() < nextRecoveryAt) return;
    // Reached only after nextRecoveryAt, so when the attempts are used up and the long cooldown
    // has passed, it gets a new set.
    if (recoveryAttempts >= maximumRecoveryAttempts) recoveryAttempts = 0;
    stuckFor += Time::FixedStep();
    if (stuckFor < recoveryDelay) return;
    // With nobody in sight the clue is a point five sizes ahead, which gives the chooser a side to
    // prefer.
    const Vector2 clue = VisibleTarget() ? Observed() : Position() + Vector2(5 * Size() * creature->Facing, 0);
    if (searchRequested) CancelSearchSelection();
    // A refusal leaves stuckFor above the delay, so the request is repeated in the next step for
    // as long as it stays stuck.
    if (!positions->RequestRecovery(clue)) return;
    recoveryRequested = true;
    stuckFor = 0;
    ++recoveryAttempts;
    Reaction = "szuka bezpiecznej półki po utknięciu";
}

void CreatureQztGroundAi2D::DelayRecovery() {
    // With two attempts allowed, a failure after the first waits 2.5 s by default. After the
    // second it waits 8 s, and the chooser is held back for as long.
    const bool again = recoveryAttempts < maximumRecoveryAttempts;
    nextRecoveryAt = Time::Now() + (again ? recoveryDelay : recoveryCooldown);
    if (!again && positions) positions->DelaySelection(recoveryCooldown);
    stuckFor = 0;
}

// --- Landing elsewhere ------------------------------------------------------------------------------------------------

void CreatureQztGroundAi2D::TickLandingRelocation() {
    if (!brain->LandingCommitted()) {
        if (landingSearchActive && positions) positions->CancelSelection();
        // With no landing committed, all is made ready for the next one, which again may have one
        // search.
        landingSearchTried = landingSearchActive = false;
        landingStalledFor = 0;
        return;
    }
    const float age = brain->LandingSeconds();
    // With two seconds or less left of the landing time, another shelf is no longer looked for and
    // a running search is dropped.
    if (!brain->CanRedirectLanding() || !positions || brain->maximumLandingSeconds - age <= 2) {
        if (std::exchange(landingSearchActive, false)) positions->CancelSelection();
        return;
    }
    const CreatureJetpack2D& jetpack = *motor->jetpack;
    const bool noSite = !jetpack.landingPlanner || !jetpack.landingPlanner->HasSite();
    // A landing reported as unavailable counts at once; a planner without a site gets 0.75 s to
    // find one.
    const bool bad = jetpack.LandingUnavailable || (noSite && age >= 0.75f);
    const bool stalls = age > 1.5f && (motor->Blocked || creature->Velocity().Length() < 0.2f);
    // Stalling has to last a whole second without a break. As it counts only after 1.5 s of
    // landing, this way to a new shelf opens after about 2.5 s.
    landingStalledFor = stalls ? landingStalledFor + Time::FixedStep() : 0;
    if (!landingSearchTried && (bad || landingStalledFor >= 1)) {
        // One search for each landing: the mark stays set even if the request is refused or yields
        // nothing.
        landingSearchTried = true;
        landingSearchActive = positions->RequestLanding(brain->LandingGoal());
    }
    if (landingSearchActive) TickLandingSearch();
}

void CreatureQztGroundAi2D::TickLandingSearch() {
    // Think, which otherwise ticks the chooser, doesn't run during a move, so the landing search
    // drives it itself.
    positions->Tick(false, brain->LandingGoal(), true);
    if (!positions->Ready() && positions->Pending()) return;
    // Past this point the search is over whatever comes of it. If there is no goal or the brain
    // refuses it, the old landing goes on.
    landingSearchActive = false;
    Vector2 goal, observed;
    if (!positions->Ready()) return positions->CancelSelection();
    if (!positions->TakeGoal(goal, observed) || !brain->TryRedirectLanding(goal)) return;
    ++LandingRedirects;
    if (!positionMove) return;
    // The move's own goal has to follow the landing, or PositionGoalReached would measure to the
    // shelf that was given up and the move would count as a failure.
    positionGoal = goal;
    if (transit) transit->SetPreferredDestination(goal, recoveryMove, retreatMove, false);
}
