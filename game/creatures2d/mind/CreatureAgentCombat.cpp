// How a creature's brain fights: close in, stand firm, wind up, fire a burst, breathe.
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureRouteRecovery2D.h"

using Decision = CreatureFlightDecision2D;
using States = CreatureAgentState2D;

// Two distances keep it from wavering at the edge: an attack begins within desiredRange, but one
// under way goes on out to desiredRange plus rangeHysteresis. With the defaults at size 1, a
// target 5.5 away lets a windup continue, yet a pursuing creature still closes in to 5.
void CreatureAgent2D::TickCombat(float dt) {
    if (creature->Aim) {
        creature->Aim->SetLookPoint(observation.aimPoint);
        creature->Aim->SetAimPoint(observation.aimPoint);
    }
    const float distance = Distance(creature->Position(), observation.position), s = creature->SizeScale();
    const bool inRange = distance <= desiredRange * s, inBand = distance <= (desiredRange + rangeHysteresis) * s;

    if (AirOrJetBusy()) {   // it never fires from the air
        if (combat) combat->Cancel();
        combatLandingProbeDelay -= dt;
        Vector2 goal;
        // The probe resets its own delay, so it looks for a landing at most every 0.18 s and flies
        // on toward the target until it finds one.
        if (inRange && combatLandingProbeDelay <= 0 && TryCombatLandingHint(goal)) {
            LandNow(Decision::LandingToFight, dt, &goal);
            return;
        }
        Change(States::Pursue);
        Navigate(observation.position, dt, true);
        return;
    }
    if (navigation && navigation->Leaping()) {   // one that stopped to aim would fall short
        if (combat) combat->Cancel();
        Change(States::Pursue);
        Navigate(observation.position, dt, true);
        return;
    }
    if (!inBand && combat) combat->Cancel();
    if (inBand && (State == States::Windup || State == States::Burst || State == States::Recover)) {
        ContinueCycle();
        return;
    }
    if (!inRange) {
        Change(States::Pursue);
        Navigate(observation.position, dt, true);
        return;
    }
    HoldStance();
    if (!combat || !combat->ReadyForGroundCombat()) {
        Change(States::Stabilizing);
        WaitReason = combat ? "Waiting for stable feet / stowed jetpack" : "No combat port";
        return;
    }
    Change(States::Windup);
    onWindup.Raise();
}

void CreatureAgent2D::ContinueCycle() {
    HoldStance();
    // Losing firm footing leaves the cycle altogether; once steady again it starts from a new
    // windup, not from where the burst broke off.
    if (!combat || !combat->ReadyForGroundCombat()) {
        if (combat) combat->Cancel();
        Change(States::Stabilizing);
        WaitReason = "Waiting for stable feet / stowed jetpack";
        return;
    }
    switch (State) {
    case States::Recover:
        if (stateTime >= recoverSeconds) Change(States::Pursue);
        break;
    case States::Windup:
        if (stateTime < windupSeconds) break;
        Change(States::Burst);
        // AcceptedShots is a running total, so the burst is a difference: begun at 7 with
        // burstShots 3, it ends at 10. Refused shots don't count, hence the timeout as a second
        // way out.
        burstStart = combat->AcceptedShots;
        break;
    default:   // Burst
        if (combat->AcceptedShots - burstStart < burstShots && stateTime <= burstTimeout) {
            if (!combat->Pending()) combat->RequestShot(observation, 0, targetProvider);
            break;
        }
        combat->Cancel();
        Change(States::Recover);
    }
}

// Standing to fight gives up any permission to fly, so a blocked way on foot must earn it again.
void CreatureAgent2D::HoldStance() {
    if (recovery) recovery->PauseObservation();
    flightBudget.Revoke();
    StopOwned();
    WaitReason.clear();
    FlightDecision = GroundCooldownRemaining() > 0 ? Decision::GroundCooldown : Decision::WalkingFirst;
    const float aside = observation.position.x - creature->Position().x;
    // The 0.2 margin keeps it from flipping back and forth under a target straight above.
    if (creature->SupportCount > 0 && std::fabs(aside) > 0.2f && observation.Valid()) creature->SetFacing(aside);
}

void CreatureAgent2D::CancelTargetWork() {
    DropPlans();
    if (creature && creature->Aim) creature->Aim->ClearTargets();
    retryAt = 0;
    if (!landingCommitted) Change(States::Pursue);
}

void CreatureAgent2D::ResumeCombat() {
    EndTravel();
    if (navigation) navigation->ResetNavigation();
    if (combat) combat->Cancel();
    if (!AirOrJetBusy()) emergencyDescent = landingCommitted = false;
    senseCountdown = 0;
    Change(States::Pursue);
    // In the air the flags above were kept, so a landing already committed goes on and this call
    // does nothing.
    if (AirOrJetBusy()) BeginLanding(Decision::LandingToFight);
}
