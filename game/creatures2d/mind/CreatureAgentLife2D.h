#pragma once

#include "engine/object/AuthoredEvent.h"
#include "game/creatures2d/motion/CreatureSteering2D.h"

// A creature's birth, death and removal, with all its parts set right in order.
class CreatureAgentLife2D : public Component, public ICreatureTargetStatus2D {
public:
    float corpseSeconds = 1.8f;
    bool requestReturnAfterDeath = true;   // afterwards it asks to be taken back, or removes itself
    bool terrainAwareCorpse = true;
    AuthoredEvent<> onSpawned, onDied, onDespawned;

    Event<CreatureAgentLife2D&> ReturnRequested;   // once for each death
    bool Alive = true;
    uint32_t LifeVersion = 0;

    bool IsTargetable() const override { return Alive && ActiveAndEnabled() && !despawned; }
    uint32_t TargetRevision() const override { return LifeVersion; }

    void Bind();
    void Spawn(Vector2 bodyCentre);
    void Die(Vector2 impulse);
    void Despawn();

    void OnCreate() { Bind(); }
    void Update();
    void OnDisable();

private:
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureAgent2D> brain;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureJetpack2D> jetpack;
    Ref<CreatureJetpackView2D> jetView;
    Ref<CreatureHitboxRig2D> hitboxes;
    Ref<CreatureTargetMarker2D> marker;
    Ref<CreatureFeedbackBridge2D> feedback;
    float deadAt = 0;                      // game time
    bool returnSent = false, despawned = false;

    void StopActing();
};
