// How a mech that is told to move and doesn't gets free: to one side, to the other, up, and away.
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"
#include "game/enemies/mechs/posts/CreatureQztCombatPosition2D.h"
#include "game/enemies/mechs/ways/CreatureQztWalkPath2D.h"

using Owner = CreatureControlOwner2D;
using States = CreatureAgentState2D;
using Status = CreatureNavStatus2D;

namespace {

// The order matters: the code steps from phase to phase by adding one, tests for the two side
// phases with <= OtherSide, and uses the phase as the index into Texts.
enum Phase { OneSide, OtherSide, Leap, ShortFlight };

}

// Only what it walks by itself counts, not what a hit pushes it.
void CreatureQztGroundAi2D::SampleProgress() {
    const int impacts = creature->Impacts ? creature->Impacts->AppliedCount : 0;
    // A changed impact count means a fresh hit, and movement in the next 0.35 s is put down to
    // recoil.
    if (std::exchange(motionImpactCount, impacts) != impacts) recoilUntil = Time::Now() + 0.35f;
    const float went = Position().x - motionSample.x, input = motor->LastApplied.input.x;
    // The sample moves on before the checks below, so distance that is refused now can't be
    // counted later.
    motionSample = Position();
    // Movement counts only when it goes the way of the applied input: a slide to the left under an
    // input to the right is no progress.
    if (Time::Now() < recoilUntil || std::abs(input) <= 0.15f || went * input <= 0 || creature->Flying) return;
    // A step twice as long as its speed allows isn't walking. At speed 3 with a 0.02 s step the
    // limit is 0.12.
    if (std::abs(went) >= 2 * Time::FixedStep() * creature->tuning->speed) return;
    commandedProgress += std::abs(went);
    if (moving) moveProgress += std::abs(went);
}

bool CreatureQztGroundAi2D::SeemsStuck() const {
    const bool visible = VisibleTarget();
    const bool blocked = motor->Blocked || brain->NavigationStatus == Status::Blocked || brain->NavigationStatus == Status::Unreachable;
    if (visible && brain->State == States::Stabilizing && combat->PostureBlock() == CreatureShotBlock2D::Unstable) return true;
    // Bad footing or being hemmed in counts even when nothing orders it to move.
    if (SupportCount() < 2 || routes->HemmedIn()) return true;
    // A blocked way matters only if it has a reason to go somewhere. A path still pending counts
    // just during a step.
    return (blocked && (moving || visible || brain->State == States::Patrol)) || (moving && brain->NavigationStatus == Status::Pending);
}

bool CreatureQztGroundAi2D::TickUnstick() {
    // This has to come first, since DriveUnstick also judges success by commandedProgress.
    SampleProgress();
    if (unstickActive) return DriveUnstick();
    // Walking 0.35 of its size proves it is free and wipes the earlier signs of trouble.
    if (commandedProgress >= 0.35f * Size()) {
        stuckFor = motionlessFor = commandedProgress = 0;
        recoveryAttempts = 0;
    }
    if (HoldingAttack() || !SeemsStuck()) {
        motionlessFor = 0;
        return false;
    }
    motionlessFor += Time::FixedStep();
    // The timer keeps running while these conditions hold the escape back, so it can start as soon
    // as they allow it.
    if (motionlessFor < unstickDelay || Time::Now() < unstickNextAt || !Standing() || HopActive()) return false;
    if ((warning && warning->Committed()) || (tactics && (tactics->FaultActive || tactics->FaultPending()))) return false;
    BeginUnstick();
    return DriveUnstick();
}

void CreatureQztGroundAi2D::BeginUnstick() {
    if (moving) FinishMove();
    // This comes before the brain is switched off, because cancelling a kneel switches the brain
    // on.
    if (tactics) tactics->CancelBehaviour();
    if (positions) positions->Cancel();
    retreatRequested = searchRequested = recoveryRequested = patrolRequested = false;
    DropReactions();
    brain->ResumeCombat();
    brain->SetEnabled(false);
    motor->ClaimControl(Owner::Autonomous);
    // The ledge guard could forbid the very step that frees it. The old setting is kept for
    // EndUnstick.
    savedLedgeGuard = std::exchange(motor->preventWalkingOffLedges, false);
    unstickActive = true;
    unstickPhase = OneSide;
    motionlessFor = commandedProgress = unstickAge = 0;
    unstickDirection = -creature->Facing;
    // It tries backwards first, unless a probe of a quarter of its size finds that side closed.
    if (!unstickQueries.FlightStepClear(creature.get(), {0.25f * Size() * unstickDirection, 0}, motor->obstacles)) unstickDirection = -unstickDirection;
    ++UnstickAttempts;
    combat->Cancel();
    combat->ResetPosture();
}

// True while it drives the mech.
bool CreatureQztGroundAi2D::DriveUnstick() {
    unstickAge += Time::FixedStep();
    const float climb = creature->Velocity().y;
    // Being free takes two supports and real walking. After the side phases it also takes a
    // quarter of a second, so the start of a leap doesn't pass for success.
    const bool free = SupportCount() >= 2 && commandedProgress > 0.28f * Size() && (unstickPhase <= OtherSide || unstickAge > 0.25f);
    if (free) {
        EndUnstick();
        return false;
    }
    bool leaps = false;
    if (unstickPhase <= OtherSide && unstickAge >= unstickSideSeconds) {
        // Progress starts again from zero, so each side is judged by itself.
        unstickAge = commandedProgress = 0;
        // The old phase is compared and the new one stored: after OneSide it turns round, after
        // OtherSide it gets ready to leap.
        if (unstickPhase++ == OneSide) {
            unstickDirection = -unstickDirection;
        } else {
            unstickJumped = unstickRose = false;
            ++UnstickJumps;
        }
    }
    if (unstickPhase == Leap) {
        if (SupportCount() == 0 && climb > 0.25f) unstickRose = true;
        // Flight starts only on the way down from a real rise, and only if the mech may and can
        // fly.
        if (unstickRose && climb < -0.15f && brain->allowAutomaticFlight && motor->CanFly()) {
            unstickPhase = ShortFlight;
            unstickAge = 0;
            ++UnstickFlights;
        } else if (unstickAge >= 2.5f || (unstickAge > 0.5f && SupportCount() >= 2)) {
            // The leap is over after 2.5 s, or once it stands again. The first half second is left
            // out because its feet may still be on the ground then.
            EndUnstick();
            return false;
        } else {
            // The jump is asked for in one tick only, while the sideways push goes on.
            leaps = !std::exchange(unstickJumped, true);
        }
    } else if (unstickPhase == ShortFlight && unstickAge >= unstickFlightSeconds) {
        EndUnstick();
        return false;
    }

    CreatureMoveIntent2D intent;
    intent.input = {unstickDirection, 0};
    intent.jump = leaps;
    if (unstickPhase == ShortFlight) {
        intent.input.y = 0.2f;
        intent.mode = CreatureTravelMode2D::Fly;
        intent.keepAirborne = true;
    }
    motor->TrySubmit(intent, Owner::Autonomous);
    static constexpr const char* Texts[] = {"uwalnia się: próbuje w bok", "uwalnia się: próbuje w drugi bok", "wyskakuje z utknięcia", "krótko odlatuje, żeby się uwolnić"};
    Reaction = Texts[unstickPhase];
    return true;
}

void CreatureQztGroundAi2D::EndUnstick() {
    // A second call does nothing, so the saved guard can't be written back twice.
    if (!std::exchange(unstickActive, false)) return;
    unstickAge = motionlessFor = commandedProgress = 0;
    // The guard is restored before the early return below, so a dead or paused mech gets it back
    // too.
    motor->preventWalkingOffLedges = savedLedgeGuard;
    unstickNextAt = Time::Now() + 2;
    motionSample = Position();
    if (!life->Alive || !autonomous || CreatureQztPlayerSensor2D::Paused()) return;
    brain->SetEnabled(true);
    motor->ClaimControl(Owner::Autonomous);
    // An idle order replaces the last push before the brain takes over.
    motor->TrySubmit(CreatureMoveIntent2D::Idle(), Owner::Autonomous);
    brain->ResumeCombat();
    combat->ResetPosture();
}
