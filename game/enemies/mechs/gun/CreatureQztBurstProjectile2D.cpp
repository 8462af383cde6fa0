/*
 * Flies one pooled shot: Launch arms it, each physics step casts a circle along the way ahead, and
 * the nearest thing that counts is struck before the object goes back. The flight hangs on
 * `armed`, since PhysicsStep and Update do nothing without it. Enabling wipes the travel state, so
 * Launch has to come after the object is enabled. Particles are handled apart from the flight:
 * Update compares the pause with `particlesPaused` and clears or restarts them when the two
 * differ.
 */
#include "game/enemies/mechs/gun/CreatureQztBurstProjectile2D.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/common/OnLayer.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(CreatureQztBurstProjectile2D, hitMask, radius, impactImpulse, impactEffect, flightEffect, homing, turnDegreesPerSecond, lifetimeSeconds)

void CreatureQztBurstProjectile2D::OnCreate() { particles = object->GetAllBelow<ParticleSystem>(true); }

// `pool` stays untouched here, so OnTaken may run before or after enabling without losing the
// owner.
void CreatureQztBurstProjectile2D::OnEnable() {
    ResetTravel();
    ClearParticles();
}

void CreatureQztBurstProjectile2D::OnDisable() {
    ResetTravel();
    ClearParticles();
    pool = nullptr;
    particlesPaused = false;
}

void CreatureQztBurstProjectile2D::ResetTravel() {
    armed = false;
    homingTarget = shooter = nullptr;
    homingHealth = nullptr;
    direction = {};
    AttackId = 0;
    age = speed = remaining = 0;
    team = damage = 0;
}

void CreatureQztBurstProjectile2D::Launch(const CreatureShotRequest2D& shot, float velocity, int damageValue, Ref<Object> trackingTarget) {
    shooter = shot.shooter ? Ref<Object>(shot.shooter->object) : nullptr;
    team = shot.team;
    AttackId = shot.attackId;
    direction = shot.direction.Normalized();
    homingTarget = homing ? trackingTarget : nullptr;
    homingHealth = homingTarget ? homingTarget->Get<Life>() : nullptr;
    speed = velocity;
    damage = damageValue;
    age = 0;
    // A homing shot flies curves, so its lifetime is turned into a distance in place of the shot's
    // reach: 3 s at 10 units/s give 30 units. Without homing or without a lifetime,
    // maximumDistance holds.
    remaining = homing && lifetimeSeconds > 0 ? lifetimeSeconds * velocity : shot.maximumDistance;
    armed = true;
    if (!CreatureQztPlayerSensor2D::Paused()) return StartParticles();
    // Launched during a pause, it stays armed but shows no particles; Update starts them once the
    // pause is over.
    ClearParticles();
    particlesPaused = true;
}

// --- Flight

void CreatureQztBurstProjectile2D::PhysicsStep() {
    if (!armed || CreatureQztPlayerSensor2D::Paused()) return;
    age += Time::FixedStep();
    if (lifetimeSeconds > 0 && age >= lifetimeSeconds) return ReturnToPool();
    Turn();

    Vector2 from = object->Position();
    // The last step is cut to what remains: a step of 0.4 units with 0.1 left sweeps and moves
    // 0.1, so nothing beyond its reach is hit.
    float step = std::min(speed * Time::FixedStep(), remaining);
    int found = Physics::CircleCast(from, radius, direction, step, ContactFilter(hitMask), hits);
    ++Sweeps;
    if (found == static_cast<int>(hits.size())) return ReturnToPool();   // there may be more: nothing is certain
    if (const RayHit* hit = FindHit({hits.data(), static_cast<size_t>(found)})) {
        // Disarmed before the strike, so whatever the damage sets off already finds Armed() false.
        armed = false;
        object->SetPosition(from + direction * hit->distance);
        Strike(*hit);
        return ReturnToPool();
    }
    object->SetPosition(from + direction * step);
    remaining -= step;
    if (remaining <= 0.001f) ReturnToPool();
}

void CreatureQztBurstProjectile2D::Turn() {
    if (!homingTarget) return;
    // A target that is gone or dead is dropped for good, and the shot flies on straight in its
    // last direction.
    if (!homingTarget->Active() || (homingHealth && homingHealth->LifeT < 1)) {
        homingTarget = nullptr;
        homingHealth = nullptr;
        return;
    }
    Vector2 way = homingTarget->Position() - object->Position();
    // Nearly on top of the target the way has no useful angle, so it keeps its course.
    if (way.LengthSquared() <= 0.0001f) return;
    // The turn is limited per step: 100 degrees/s with a step of 0.02 s allow 2 degrees, so a
    // target that stays 30 degrees off the first course takes 15 steps.
    float angle = MoveTowardsAngle(AngleOf(direction), AngleOf(way), turnDegreesPerSecond * Time::FixedStep());
    direction = Direction(angle);
    object->SetAngle(angle);
}

// The nearest that can be hurt, or a wall. It flies through its shooter, its friends, the dead and the air.
const RayHit* CreatureQztBurstProjectile2D::FindHit(std::span<const RayHit> found) const {
    // The result points into `hits`, so it holds until the next cast overwrites them.
    const RayHit* nearest = nullptr;
    for (const RayHit& hit : found) {
        if (!hit || (shooter && hit.collider->object->IsBelow(*shooter)) || (nearest && hit.distance >= nearest->distance)) continue;
        Ref<ITakeDamage> receiver = hit.collider->object->Get<ITakeDamage>();
        // With a receiver, terrain counts whatever its team, while others need a foreign team and
        // hit points left. Without one, a solid collider on the wall layer stops the shot; a
        // trigger doesn't.
        bool counts = receiver ? dynamic_cast<TilemapControl*>(receiver.get()) || (receiver->ID() != team && receiver->HitPoints() > 0)
                               : !hit.collider->Trigger() && OnLayer::Walls.Has(hit.collider->object->layer);
        if (counts) nearest = &hit;
    }
    return nearest;
}

void CreatureQztBurstProjectile2D::Strike(const RayHit& hit) {
    DamageInfo info(object, damage, team, direction, impactImpulse, DamageType::Pocisk, hit.point);
    info.Shooter = shooter;
    Vector2 point = hit.point, normal = hit.normal;   // the hit may end what it hits
    if (Ref<ITakeDamage> receiver = hit.collider->object->Get<ITakeDamage>()) {
        // Steps 0.01 into the ground, because the hit lies on the surface, where two cells may
        // meet: a floor hit at y = 3 with its normal up asks for the cell at 2.99.
        if (auto* ground = dynamic_cast<TilemapControl*>(receiver.get())) ground->TryDamageCellAt(point - normal * 0.01f, info);
        else receiver->TakeDamage(info);
    }
    if (impactEffect && impactEffect->ActiveAndEnabled()) impactEffect->RozwalTo(point, -direction);
}

void CreatureQztBurstProjectile2D::ReturnToPool() {
    armed = false;
    shooter = homingTarget = nullptr;
    homingHealth = nullptr;
    ClearParticles();
    // A shot that no pool gave out is just switched off.
    if (pool && pool->Gave(object)) pool->GiveBack(object);
    else object->SetActive(false);
}

// --- What flies along

void CreatureQztBurstProjectile2D::Update() {
    if (!armed || CreatureQztPlayerSensor2D::Paused() == particlesPaused) return;
    if (particlesPaused) return StartParticles();
    ClearParticles();
    particlesPaused = true;
}

void CreatureQztBurstProjectile2D::ClearParticles() {
    if (flightEffect) flightEffect->object->SetActive(false);
    for (const Ref<ParticleSystem>& system : particles) {
        if (system) system->Stop(false, true);
    }
}

void CreatureQztBurstProjectile2D::StartParticles() {
    particlesPaused = false;
    if (flightEffect) flightEffect->object->SetActive(true);
    for (const Ref<ParticleSystem>& system : particles) {
        if (!system) continue;
        system->Stop(false, true);
        system->Play(false);
        if (system->space == ParticleSystem::Space::Local) system->Emit(1);
    }
}
