#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/common/fights/Contracts.h"
#include "game/enemies/mechs/Mechs.h"

class Collider;
class CreatureFlagMount2D;
class GridManager;
class Life;
class MobileFlagMotion;
class MojaPlaneta;
class MyFunction;
class Pool;
struct Bounds;

// Makes a mech an enemy of the game: hit points, pushes, its place in the list of live ones, its way from and to the pool.
// One that fell off the planet is taken away.
class CreatureQztEnemyBridge : public Component, public ITakeDamage {
public:
    int enemyId = 1;                            // its side
    float incomingKnockbackMultiplier = 4;
    float minimumHitDeltaSpeed = 1.5f, maximumHitDeltaSpeed = 4;   // what a hit changes its speed by, at size 1
    float upwardProjectileMultiplier = 1, maximumUpwardProjectileSpeed = 0;   // shots lift it this much; 0: no limit
    float isolatedHitGap = 0.6f;                // s; hits closer together push
    float sustainedHitDeltaSpeed = 0.6f;        // only this much

    bool defeatOutsidePlanet = true;
    float playAreaCheckInterval = 1, outsidePlanetConfirmation = 2;   // s
    float belowPlanetMargin = 30, besidePlanetMargin = 60;            // world units

    Event<CreatureQztEnemyBridge&, uint32_t> DefeatCompleted;   // it died and is gone; which of its lives that was

    int ID() const override { return enemyId; }
    int HitPoints() const override;
    void TakeDamage(DamageInfo& damageInfo) override { ReceiveDamage(damageInfo, nullptr, nullptr); }
    void ReceiveDamage(DamageInfo& damage, const Ref<CreatureHitbox2D>& hitbox, const Ref<Collider>& shape);
    static bool Paused();
    Ref<Object> Target() const { return registryTarget; }   // in its middle
    bool IsPooled() const;
    void SpawnAt(Vector2 bodyCentre);
    void ReturnToPool();

    void OnCreate();
    void Start();
    void OnTaken(Pool& owner);
    void OnGivenBack(Pool& owner);
    void OnDisable();
    void LateUpdate();

private:
    void ResetForSpawn();
    void BindProxies();
    void OnHealthChanged();
    void OnCreatureDied();
    void OnReturnRequested(CreatureAgentLife2D&);
    void Unregister();
    void ReleaseHealthBar();

    void ReceivePush(const DamageInfo& damage, const Ref<CreatureHitbox2D>& hitbox, Vector2 point);
    void Push(const Ref<CreatureHitbox2D>& hitbox, Vector2 point, Vector2 impulse);
    Vector2 Knockback(const DamageInfo& damage);
    bool SourceIsNew(const Ref<Object>& source);
    float Mass() const;

    void ResetPlayArea();
    void CheckPlayArea();
    bool TryPlayArea(Bounds& area);

    Ref<Life> health;
    Ref<CreatureAgentLife2D> lifecycle;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureHitboxRig2D> hitboxes;
    Ref<CreatureQztGroundAi2D> groundAi;
    Ref<CreatureQztTactics2D> tactics;
    Ref<CreatureQztDamagePresentation2D> damagePresentation;
    std::vector<Ref<MobileFlagMotion>> flags;
    std::vector<Ref<CreatureFlagMount2D>> flagMounts;

    Ref<MyFunction> registry;
    Ref<Object> registryTarget;
    Pool* pool = nullptr;
    std::vector<Ref<Object>> sourcesThisStep;   // one source hurts once a physics step
    Vector2 queuedKnockback, deathImpulse;
    double damageStep = -1, lastPhysicalHit = -999, nextContactImpact = 0;
    int64_t attackSequence = 0;
    bool returning = false, deathReported = false, returnAfterPause = false, resetFlags = false;

    Ref<MojaPlaneta> playAreaPlanet;            // the planet it came to life on
    Ref<GridManager> playAreaGrid;
    Vector2 spawnBodyPosition;
    float playAreaDelay = 0, playAreaElapsed = 0, outsidePlanetTime = 0;   // s
    bool playAreaBound = false;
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
