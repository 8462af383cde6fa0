/*
 * Takes a creature through spawning, death and removal by switching its other components on and
 * off in a fixed order. Spawn rebinds the parts, revives the body and clears each part's
 * leftovers; Die stops the parts but leaves the body as a corpse; Update waits out the corpse time
 * and then raises ReturnRequested, or calls Despawn if nobody listens. Alive, despawned and
 * returnSent decide which of these steps may still run, and LifeVersion lets others tell one life
 * from the next.
 */
#include "game/creatures2d/mind/CreatureAgentLife2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureCorpsePose2D.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/body/CreatureHitboxRig2D.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "game/creatures2d/motion/CreatureJetpackView2D.h"

DESCRIBE(CreatureAgentLife2D, corpseSeconds, requestReturnAfterDeath, terrainAwareCorpse, onSpawned, onDied, onDespawned, Spawn, Die,
         Despawn)

void CreatureAgentLife2D::Bind() {
    creature = object->Get<ProceduralCreature2D>();
    brain = object->Get<CreatureAgent2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    combat = object->Get<CreatureCombatDriver2D>();
    jetpack = object->Get<CreatureJetpack2D>();
    jetView = object->Get<CreatureJetpackView2D>();
    hitboxes = object->Get<CreatureHitboxRig2D>();
    marker = object->Get<CreatureTargetMarker2D>();
    feedback = object->Get<CreatureFeedbackBridge2D>();
}

void CreatureAgentLife2D::Spawn(Vector2 bodyCentre) {
    // Checked before anything is touched, so a bad point leaves the creature as it was.
    if (!CreatureMath2D::Finite(bodyCentre)) throw std::invalid_argument("Finite spawn centre required.");
    Bind();
    ++LifeVersion;
    // The body is built on the first spawn alone; a profile's tuning goes before the one authored
    // on the creature.
    if (creature && !creature->Ready) {
        const CreatureTuning tuning = creature->profile ? *creature->profile->tuning : creature->AuthoringTuning();
        creature->Initialize(&tuning);
    }
    Alive = true;
    returnSent = despawned = false;
    if (!object->ActiveSelf()) object->SetActive(true);
    if (creature) {
        for (const Ref<Body>& chunk : {creature->Rear, creature->Front}) {
            if (chunk) chunk->SetSimulated(true);
        }
    }
    if (hitboxes) hitboxes->SetEnabled(true);
    if (creature) {
        creature->Respawn(bodyCentre);
        if (creature->Aim) {
            creature->Aim->ClearTargets();
            creature->Aim->ResetPose();
        }
    }
    if (motor) motor->ResetMotor();
    if (jetpack) jetpack->ResetForSpawn(true);
    if (jetView) jetView->ResetView();
    if (combat) combat->ResetCombat();
    if (brain) brain->ResetBrain(bodyCentre);
    if (marker) marker->targetable = true;
    if (feedback) feedback->ClearPending();
    // Comes after Respawn has moved the body, so the hitboxes are in place before onSpawned is
    // raised.
    if (hitboxes) hitboxes->UpdatePhysicsPose();
    onSpawned.Raise();
}

void CreatureAgentLife2D::StopActing() {
    if (brain) brain->SetAlive(false);
    if (combat) combat->SetCombatActive(false);
    // A creature without an agent motor has its body's own motor switched off directly.
    if (motor) motor->SetActiveMotor(false);
    else if (creature) creature->SetMotorEnabled(false);
    if (jetpack) jetpack->ResetForSpawn(true);
}

void CreatureAgentLife2D::Die(Vector2 impulse) {
    // A second blow to the dead changes nothing: deadAt is not pushed back and onDied is not
    // raised again.
    if (!Alive || despawned) return;
    Bind();
    Alive = returnSent = false;
    deadAt = Time::Now();
    // The legs are taken over as they stand, before the motor lets them go.
    if (terrainAwareCorpse && creature && creature->Ready) {
        creature->object->GetOrAdd<CreatureCorpsePose2D>();
        creature->BeginCorpsePose();
    }
    StopActing();
    if (creature) {
        if (creature->Aim) {
            creature->Aim->ClearTargets();
            creature->Aim->CancelPendingShots();
        }
        if (creature->Impacts) creature->Impacts->ResetReactions();
    }
    if (hitboxes) hitboxes->SetEnabled(false);
    if (marker) marker->targetable = false;
    // An impulse that isn't finite is dropped, but the death still counts.
    if (creature && CreatureMath2D::Finite(impulse)) creature->Nudge(impulse);
    onDied.Raise();
}

void CreatureAgentLife2D::Despawn() {
    if (despawned) return;
    Bind();
    despawned = true;
    Alive = false;
    // Removal ends the life as well, so a target revision noted before it no longer matches.
    ++LifeVersion;
    StopActing();
    if (feedback) feedback->ClearPending();
    if (marker) marker->targetable = false;
    if (creature) creature->ResetCorpsePose();
    onDespawned.Raise();
    object->SetActive(false);
}

void CreatureAgentLife2D::Update() {
    if (Alive || despawned || returnSent || !requestReturnAfterDeath || Time::Now() - deadAt < corpseSeconds) return;
    // Set before the event, so a listener that spawns the creature again at once leaves the flag
    // cleared.
    returnSent = true;
    if (ReturnRequested.Empty()) Despawn();
    else ReturnRequested.Raise(*this);
}

// Being disabled isn't a death: Alive and LifeVersion stay as they are and no event is raised.
void CreatureAgentLife2D::OnDisable() {
    if (creature) {
        creature->SetMotorEnabled(false);
        creature->ResetCorpsePose();
    }
    if (combat) combat->SetCombatActive(false);
    if (jetpack) jetpack->ResetForSpawn(true);
}
