/*
 * Passes a game's commands on to the creature's motor, combat driver, brain, life and body, and
 * does without whichever of them is missing. The commands first look up absent components, then
 * forward. Aiming, firing and resuming flight also ask ExternalControl, so they do nothing while
 * another owner holds the motor. Between calls it remembers the last look target and the last fire
 * target with its status component, and NotifyTargetUnavailable has to drop these when a target
 * goes away.
 */
#include "game/creatures2d/mind/CreatureGameBridge2D.h"

#include "engine/object/Describe.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Mode = CreatureTravelMode2D;
using Owner = CreatureControlOwner2D;

DESCRIBE(CreatureGameBridge2D, brain, motor, combat, life, creature, UseExternalBrain, UseDemoBrain, RetryNavigation, CancelCombat, SpawnAt,
         Kill, ReturnToPool)

void CreatureGameBridge2D::Rebind() {
    // Only empty references are filled, so a component set from outside stays. As the commands
    // repeat this, parts added after creation are found too.
    if (!creature) creature = object->Get<ProceduralCreature2D>();
    if (!brain) brain = object->Get<CreatureAgent2D>();
    if (!motor) motor = object->Get<CreatureAgentMotor2D>();
    if (!combat) combat = object->Get<CreatureCombatDriver2D>();
    if (!life) life = object->Get<CreatureAgentLife2D>();
}

bool CreatureGameBridge2D::ExternalControl() const {
    // Without a motor nobody can hold control, which counts as external. This reads the motor as
    // it stands, so callers rebind first.
    return !motor || motor->ControlOwner == Owner::Unclaimed || motor->ControlOwner == Owner::External;
}

void CreatureGameBridge2D::UseExternalBrain() {
    Rebind();
    // A brain hands over control itself; the motor is claimed directly only where there is no
    // brain.
    if (brain) brain->SetAutonomous(false);
    else if (motor) motor->ClaimControl(Owner::External);
}

void CreatureGameBridge2D::UseDemoBrain() {
    Rebind();
    if (brain) brain->SetAutonomous(true);
}

// --- Moving -----------------------------------------------------------------------------------------------------------

void CreatureGameBridge2D::Move(Vector2 input, bool fly, bool jump, bool sprint, bool keepAirborne) {
    Rebind();
    if (motor) motor->Submit({input, fly ? Mode::Fly : Mode::Walk, jump, sprint, keepAirborne});
}

void CreatureGameBridge2D::Land(Vector2 input) {
    Rebind();
    if (motor) motor->Submit({input, Mode::Land});
}

void CreatureGameBridge2D::LandAt(Vector2 bodyCentre) {
    Rebind();
    // A NaN or infinite point is dropped here and leaves the motor's last command as it was.
    if (!motor || !CreatureMath2D::Finite(bodyCentre)) return;
    CreatureMoveIntent2D land;
    land.mode = Mode::Land;
    land.hasLandingPoint = true;
    land.landingPoint = bodyCentre;
    motor->Submit(land);
}

bool CreatureGameBridge2D::CancelLandingAndFly(Vector2 input) {
    Rebind();
    // The jetpack must agree before anything is submitted: if it refuses to resume, no fly command
    // goes out. Once it agrees, the same input follows as an ordinary flight command.
    if (!ExternalControl() || !motor || !motor->jetpack || !motor->jetpack->ResumeFlightControl(input)) return false;
    Move(input, true, false, false, false);
    return true;
}

void CreatureGameBridge2D::RetryNavigation() {
    Rebind();
    if (brain) brain->RetryNavigation();
}

// --- Fighting ---------------------------------------------------------------------------------------------------------

void CreatureGameBridge2D::AimAt(Ref<Object> target, Ref<Object> weaponTarget) {
    Rebind();
    if (!creature || !ExternalControl()) return;
    lastLookTarget = target;
    creature->SetLookTarget(target);
    // The eyes may follow one object while the weapon points at another; without a weapon target
    // both take the first.
    creature->SetAimTarget(weaponTarget ? weaponTarget : target);
}

bool CreatureGameBridge2D::RequestFire(Ref<Object> target, Vector2 targetPoint, int weaponIndex) {
    Rebind();
    if (!combat || !ExternalControl() || !target) return false;
    // The components are searched only when the target changes, so repeated fire at one target
    // costs a comparison. A target without a status component is remembered as well, with a null
    // status.
    if (target != cachedTarget) {
        cachedTarget = target;
        cachedStatus = nullptr;
        for (Component* component : target->Components()) {
            if (!dynamic_cast<ICreatureTargetStatus2D*>(component)) continue;
            cachedStatus = component;
            break;
        }
    }
    const auto* status = dynamic_cast<const ICreatureTargetStatus2D*>(cachedStatus.get());
    // The revision is read anew for each request although the component is cached; a target
    // without status goes out with revision 0.
    return combat->RequestShot({target, targetPoint, targetPoint, {}, true, cachedStatus, status ? status->TargetRevision() : 0}, weaponIndex,
                               nullptr);
}

void CreatureGameBridge2D::NotifyTargetUnavailable(Ref<Object> target) {
    Rebind();
    if (combat) combat->NotifyTargetUnavailable(target);
    if (brain) brain->NotifyTargetUnavailable(target);
    // A null target matches whatever is remembered, so it clears both the look target and the fire
    // cache. A named one clears only what it equals.
    if (!target || target == lastLookTarget) {
        if (creature && creature->Aim) creature->Aim->ClearTargets();
        lastLookTarget = nullptr;
    }
    if (!target || target == cachedTarget) {
        cachedTarget = nullptr;
        cachedStatus = nullptr;
    }
}

void CreatureGameBridge2D::CancelCombat() {
    Rebind();
    if (combat) combat->Cancel();
}

bool CreatureGameBridge2D::Impact(CreaturePartKind2D part, int partIndex, Vector2 point, Vector2 impulse, int64_t attackId) {
    Rebind();
    return creature && creature->ApplyImpact(part, partIndex, point, impulse, attackId);
}

// --- Life -------------------------------------------------------------------------------------------------------------

void CreatureGameBridge2D::SpawnAt(Vector2 centre) {
    Rebind();
    if (life) life->Spawn(centre);
}

void CreatureGameBridge2D::Kill(Vector2 impulse) {
    Rebind();
    if (life) life->Die(impulse);
}

void CreatureGameBridge2D::ReturnToPool() {
    Rebind();
    if (life) life->Despawn();
}
