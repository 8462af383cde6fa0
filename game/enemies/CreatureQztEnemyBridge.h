#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/combat/damage/Contracts.h"

class Collider;
class CreatureAgentLife2D;
class CreatureExternalPath2D;
class CreatureHitbox2D;
class Life;
class MyFunction;
class Pool;
class ProceduralCreature2D;

// Makes a creature an enemy of the game: hit points, pushes, its place in the list of live ones, its way from and to the
// pool.
class CreatureQztEnemyBridge : public Component, public ITakeDamage {
public:
    int enemyId = 1;                            // its side
    float incomingKnockbackMultiplier = 4;
    float minimumHitDeltaSpeed = 1.5f, maximumHitDeltaSpeed = 4;   // what a hit changes its speed by, at size 1
    float isolatedHitGap = 0.6f;                // s; hits closer together push
    float sustainedHitDeltaSpeed = 0.6f;        // only this much
    Event<CreatureQztEnemyBridge&, uint32_t> DefeatCompleted;   // it died and is gone; which of its lives that was

    int ID() const override { return enemyId; }
    int HitPoints() const override;
    void TakeDamage(DamageInfo& damageInfo) override { ReceiveDamage(damageInfo, nullptr, nullptr); }
    void ReceiveDamage(DamageInfo& damage, const Ref<CreatureHitbox2D>& hitbox, const Ref<Collider>& shape);
    static bool Paused();
    Ref<Object> Target() const { return registryTarget; }   // moves with it
    void SpawnAt(Vector2 bodyCentre);
    void ReturnToPool();

    void OnCreate();
    void Start();
    void OnTaken(Pool& owner);
    void OnGivenBack(Pool& owner);
    void OnDisable() { Unregister(); }
    void LateUpdate();

private:
    void ResetForSpawn();
    void OnHealthChanged();
    void OnCreatureDied();
    void OnReturnRequested(CreatureAgentLife2D&);
    void WalkStraight(CreatureExternalPath2D& paths, uint32_t ticket, Vector2 from, Vector2 to, bool);
    void Unregister();
    void Push(const DamageInfo& damage, const Ref<CreatureHitbox2D>& hitbox, Vector2 point, Vector2 impulse);
    Vector2 Knockback(const DamageInfo& damage);
    float Mass() const;

    Ref<Life> health;
    Ref<CreatureAgentLife2D> lifecycle;
    Ref<ProceduralCreature2D> creature;
    Ref<MyFunction> registry;
    Ref<Object> registryTarget;
    std::vector<Ref<Object>> sourcesThisStep;   // one source hurts once a physics step
    Vector2 queuedKnockback, deathImpulse;
    double damageStep = -1, lastPhysicalHit = -999, nextContactImpact = 0;
    int64_t attackSequence = 0;
    bool returning = false, deathReported = false, returnAfterPause = false, pooled = false;
};

// On every collider of such a creature: hands hits on.
class CreatureQztDamageProxy : public Component, public ITakeDamage {
public:
    Ref<CreatureQztEnemyBridge> owner;
    void Bind(Ref<CreatureQztEnemyBridge> target);
    int ID() const override { return owner ? owner->enemyId : -1; }
    int HitPoints() const override { return owner ? owner->HitPoints() : 0; }
    void TakeDamage(DamageInfo& damageInfo) override;

private:
    Ref<CreatureHitbox2D> hitbox;
    Ref<Collider> shape;
};
