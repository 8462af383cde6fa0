#pragma once

#include <array>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Physics.h"
#include "game/common/OnLayer.h"
#include "game/enemies/mechs/Mechs.h"

class EfektRozw;
class Life;
class ParticleSystem;
class Pool;
struct CreatureShotRequest2D;

// A mech's shot. It moves itself, finds what it hits by a cast, and goes back to its pool.
class CreatureQztBurstProjectile2D : public Component {
public:
    LayerMask hitMask = OnLayer::Walls.With(OnLayer::Enemies).With(OnLayer::Hero).With(OnLayer::SightTarget);
    float radius = 0.07f;                      // world units
    float impactImpulse = 2;
    Ref<EfektRozw> impactEffect, flightEffect;
    bool homing = false;
    float turnDegreesPerSecond = 100;
    float lifetimeSeconds = 0;                 // 0: as far as it reaches

    int64_t AttackId = 0;
    int Sweeps = 0;
    bool Armed() const { return armed; }
    // It stands at the muzzle already. `velocity` in world units/s; the target, if any, is followed by homing ones.
    void Launch(const CreatureShotRequest2D& shot, float velocity, int damageValue, Ref<Object> trackingTarget);

    void OnCreate();
    void OnEnable();
    void OnTaken(Pool& owner) { pool = &owner; }
    void Update();
    void PhysicsStep();
    void OnDisable();

private:
    void ResetTravel();
    void Turn();
    const RayHit* FindHit(std::span<const RayHit> found) const;
    void Strike(const RayHit& hit);
    void ReturnToPool();
    void ClearParticles();
    void StartParticles();

    Ref<Object> homingTarget, shooter;
    Ref<Life> homingHealth;
    std::array<RayHit, 24> hits;
    Pool* pool = nullptr;
    Vector2 direction;
    float age = 0, speed = 0, remaining = 0;
    int team = 0, damage = 0;
    bool armed = false, particlesPaused = false;
    std::vector<Ref<ParticleSystem>> particles;
};
