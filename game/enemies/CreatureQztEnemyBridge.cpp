/*
 * Runs each life of a creature as an enemy, from spawn through hits to its return. Spawning goes
 * through the lifecycle component, whose spawn event resets the state, binds a proxy to each body
 * part and hitbox, and lists the creature as an enemy. Proxies pass hits to ReceiveDamage, which
 * limits the push and lowers the health; the health event starts the death, and the death event
 * unlists the creature and reports the kill. The return follows on the lifecycle's request and
 * waits out a pause. From then until the next spawn `returning` blocks damage.
 */
#include "game/enemies/CreatureQztEnemyBridge.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/creatures2d/body/CreatureHitboxRig2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureNavigationProvider2D.h"
#include "game/flow/GameMenager.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"

DESCRIBE(CreatureQztEnemyBridge, enemyId, incomingKnockbackMultiplier, minimumHitDeltaSpeed, maximumHitDeltaSpeed, isolatedHitGap, sustainedHitDeltaSpeed)
DESCRIBE(CreatureQztDamageProxy)

bool CreatureQztEnemyBridge::Paused() { return Time::Scale() <= 0 || (GameMenager::instance && GameMenager::instance->Pauza); }

int CreatureQztEnemyBridge::HitPoints() const { return health ? health->LifeT : 0; }

// --- A life

void CreatureQztEnemyBridge::OnCreate() {
    // Life and CreatureAgentLife2D must sit on this object, since they are subscribed to
    // unchecked; ResetForSpawn needs ProceduralCreature2D too. The path provider is optional.
    health = object->Get<Life>();
    lifecycle = object->Get<CreatureAgentLife2D>();
    creature = object->Get<ProceduralCreature2D>();
    lifecycle->onSpawned.Add(this, &CreatureQztEnemyBridge::ResetForSpawn);
    lifecycle->onDied.Add(this, &CreatureQztEnemyBridge::OnCreatureDied);
    lifecycle->ReturnRequested.Add(this, &CreatureQztEnemyBridge::OnReturnRequested);
    health->HelthChange.Add(this, &CreatureQztEnemyBridge::OnHealthChanged);
    if (Ref<CreatureExternalPath2D> paths = object->Get<CreatureExternalPath2D>()) paths->PathRequested.Add(this, &CreatureQztEnemyBridge::WalkStraight);
}

// Its feet and its fear of ledges see to the rest.
void CreatureQztEnemyBridge::WalkStraight(CreatureExternalPath2D& paths, uint32_t ticket, Vector2 from, Vector2 to, bool) {
    // A route of one point, completed at once: x comes from the target and y from the start, so
    // (2, 1) to (9, 4) gives (9, 1).
    CreatureRoutePoint2D goal;
    goal.position = {to.x, from.y};
    paths.CompletePath(ticket, {&goal, 1});
}

void CreatureQztEnemyBridge::Start() {
    // OnTaken has already spawned a pooled creature; doing it here too would reset it a second
    // time.
    if (!pooled) SpawnAt(object->Position());
}

void CreatureQztEnemyBridge::OnTaken(Pool&) {
    pooled = true;
    SpawnAt(object->Position());
}

void CreatureQztEnemyBridge::OnGivenBack(Pool&) {
    // Set before Despawn, so that a return request raised meanwhile ends at ReturnToPool's first
    // check.
    returning = true;
    Unregister();
    lifecycle->Despawn();
}

void CreatureQztEnemyBridge::SpawnAt(Vector2 bodyCentre) { lifecycle->Spawn(bodyCentre); }

void CreatureQztEnemyBridge::ResetForSpawn() {
    // Drops the entry of an earlier life while registryTarget still names it.
    Unregister();
    if (Ref<CreatureAgent2D> brain = object->Get<CreatureAgent2D>()) brain->team = enemyId;
    if (Ref<CreatureCombatDriver2D> gate = object->Get<CreatureCombatDriver2D>()) gate->team = enemyId;
    returning = deathReported = returnAfterPause = false;
    damageStep = -1;
    // Far in the past, so the first hit of a life counts as isolated.
    lastPhysicalHit = -999;
    nextContactImpact = 0;
    queuedKnockback = deathImpulse = {};
    sourcesThisStep.clear();

    std::vector<Ref<Object>> parts = {creature->Rear->object, creature->Front->object};
    if (Ref<CreatureHitboxRig2D> rig = object->Get<CreatureHitboxRig2D>()) {
        for (const Ref<CreatureHitbox2D>& hitbox : rig->hitboxes) {
            hitbox->object->layer = object->layer;   // creatures don't feel each other's
            parts.emplace_back(hitbox->object);
        }
    }
    // A respawn finds the proxies already there and only binds them again.
    for (const Ref<Object>& part : parts) part->GetOrAdd<CreatureQztDamageProxy>()->Bind(this);
    registryTarget = health->PozBar = creature->Rear->object;
    registry = MyFunction::Shared();
    registry->EnemyList.push_back(registryTarget);
    // At least 1, because OnHealthChanged takes 0 for a death. It comes last, when the flags and
    // proxies are ready for the health event.
    health->SetLife_(std::max(1, health->Full()));
}

void CreatureQztEnemyBridge::Unregister() {
    // A null registry means not listed, so the several paths that end a life may each call this.
    if (!registry) return;
    std::erase(registry->EnemyList, registryTarget);
    std::erase(registry->EnemyListOutside, registryTarget);
    registry = nullptr;
}

// --- Hits

float CreatureQztEnemyBridge::Mass() const { return creature->Rear->Mass() + creature->Front->Mass(); }

void CreatureQztEnemyBridge::Push(const DamageInfo&, const Ref<CreatureHitbox2D>& hitbox, Vector2 point, Vector2 impulse) {
    creature->ApplyImpact(hitbox ? hitbox->part : CreaturePartKind2D::Body, hitbox ? hitbox->index : 0, point, impulse, ++attackSequence);
}

// A single hit pushes well; sustained fire doesn't carry it away.
Vector2 CreatureQztEnemyBridge::Knockback(const DamageInfo& damage) {
    // Speed limits grow with the square root of size: at size 4 they are doubled.
    float mass = Mass(), scale = std::sqrt(creature->SizeScale());
    Vector2 way = damage.Direction.Normalized();
    float push = std::max(damage.KnockbackStrenght, 0.0f) * incomingKnockbackMultiplier;
    if (push <= 0) return {};
    push = Clamp(push, mass * minimumHitDeltaSpeed * scale, mass * maximumHitDeltaSpeed * scale);
    // Counts the speed it already has along the push, with what this step has queued. With mass 2
    // at size 1, strength 1 becomes 4, within the clamp of 3 to 8; if it already moves that way at
    // 3, only 2 * (4 - 3) = 2 is left.
    push = std::min(push, mass * std::max(0.0f, maximumHitDeltaSpeed * scale - Dot(way, creature->Velocity() + queuedKnockback / mass)));
    if (push <= 0) return {};
    // The gap runs from the last push, weakened ones included, so steady fire stays capped until
    // it stops for isolatedHitGap. In the example above 2 drops to 1.2.
    if (Time::NowExact() - lastPhysicalHit < isolatedHitGap) push = std::min(push, mass * sustainedHitDeltaSpeed * scale);
    lastPhysicalHit = Time::NowExact();
    return way * push;
}

void CreatureQztEnemyBridge::ReceiveDamage(DamageInfo& damage, const Ref<CreatureHitbox2D>& hitbox, const Ref<Collider>& shape) {
    if (!object->Active() || !Enabled() || returning || !lifecycle->Alive || Paused() || damage.Damage < 1) return;
    if (damage.Obiekt && damage.Obiekt->IsBelow(*object)) return;   // its own shot
    Vector2 point = damage.HitPoint ? *damage.HitPoint
                    : shape && damage.Obiekt ? shape->ClosestPoint(damage.Obiekt->Position())
                                             : creature->Position();
    // Returns before the per-step bookkeeping, so a touch doesn't use up its source's one hit in
    // this step.
    if (damage.IsContactDamage) {   // only pushes
        if (Time::NowExact() < nextContactImpact || damage.KnockbackStrenght <= 0) return;
        nextContactImpact = Time::NowExact() + 0.3;
        Vector2 way = damage.Direction.Normalized();
        // Tops the speed along the push up to 0.35 at size 1: at 0.1 it can add 0.25, at 0.35 or
        // more nothing.
        float most = Mass() * std::max(0.0f, 0.35f * std::sqrt(creature->SizeScale()) - Dot(way, creature->Velocity()));
        return Push(damage, hitbox, point, way * std::min(damage.KnockbackStrenght * incomingKnockbackMultiplier, most));
    }
    // The first hit in a new physics step clears what the last one gathered; later hits in the
    // same step share the speed limit through queuedKnockback.
    if (damageStep != Time::LastStep()) {
        damageStep = Time::LastStep();
        queuedKnockback = {};
        sourcesThisStep.clear();
    }
    // Hits without a source object can't be told apart, so each of them counts.
    if (damage.Obiekt) {
        if (std::find(sourcesThisStep.begin(), sourcesThisStep.end(), damage.Obiekt) != sourcesThisStep.end()) return;
        sourcesThisStep.push_back(damage.Obiekt);
    }
    Vector2 impulse = Knockback(damage);
    int left = health->LifeT - damage.Damage;
    // A deadly hit isn't pushed here; its impulse goes to Die instead, so it isn't applied twice.
    if (left > 0 && impulse.LengthSquared() > 0.000001f) {
        queuedKnockback += impulse;
        Push(damage, hitbox, point, impulse);
    }
    // Held only while SetLife_ runs, for OnHealthChanged to read; cleared afterwards so that a
    // later death from another cause doesn't inherit it.
    deathImpulse = impulse;
    health->SetLife_(std::max(left, 0));
    deathImpulse = {};
}

// --- Its end

void CreatureQztEnemyBridge::OnHealthChanged() {
    if (health->LifeT <= 0 && lifecycle->Alive) lifecycle->Die(deathImpulse);
}

void CreatureQztEnemyBridge::OnCreatureDied() {
    // The flag is set before anything else, because SetLife_ below can lead back into the health
    // and death handlers.
    if (std::exchange(deathReported, true)) return;
    if (health->LifeT > 0) health->SetLife_(0);
    Unregister();
    // Unregister keeps registryTarget, so it can still be reported. Listeners get the whole
    // creature if it is pooled, otherwise its rear body part.
    if (registryTarget) Actions::WrogZabity.Raise(pooled ? Ref<Object>(object) : registryTarget);
}

void CreatureQztEnemyBridge::OnReturnRequested(CreatureAgentLife2D&) {
    if (Paused()) returnAfterPause = true;
    else ReturnToPool();
}

void CreatureQztEnemyBridge::LateUpdate() {
    if (!returnAfterPause || Paused()) return;
    returnAfterPause = false;
    ReturnToPool();
}

void CreatureQztEnemyBridge::ReturnToPool() {
    if (returning) return;
    // Both values are read before the creature is handed back, since a new spawn clears
    // deathReported. One returned alive raises no DefeatCompleted.
    bool defeated = deathReported && !lifecycle->Alive;
    uint32_t life = lifecycle->LifeVersion;
    returning = true;
    Unregister();
    Pool* pool = Pools::Find("P");
    // Only an object this pool gave out goes back to it; others are just despawned.
    if (pool && pool->Gave(object)) pool->GiveBack(object);
    else lifecycle->Despawn();
    // Raised last, when the return is done; `life` lets a listener tell this defeat from a later
    // life of the same object.
    if (defeated) DefeatCompleted.Raise(*this, life);
}

// --- What is hit

void CreatureQztDamageProxy::Bind(Ref<CreatureQztEnemyBridge> target) {
    // Rear and front body parts may have no hitbox; TakeDamage then passes their hits on
    // unconditionally, while an inactive hitbox swallows them.
    owner = target;
    hitbox = object->Get<CreatureHitbox2D>();
    shape = object->Get<Collider>();
}

void CreatureQztDamageProxy::TakeDamage(DamageInfo& damageInfo) {
    if (owner && (!hitbox || hitbox->IsActive())) owner->ReceiveDamage(damageInfo, hitbox, shape);
}
