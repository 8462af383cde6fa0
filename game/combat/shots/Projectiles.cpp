#include "game/combat/shots/Projectiles.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"

DESCRIBE(SpeedRamp, speed, toAdd, duration)
DESCRIBE(PociskSpeed, mySpeed)
DESCRIBE(PociskSpeedRig, mySpeed, ConstantForce, Force)
DESCRIBE(HomingProjectile, speed, rotationSpeed, detectionRange, targetLayer, targetSearchInterval, target)
DESCRIBE(BouncingProjectile, speed)
DESCRIBE(SinusoidalProjectile, speed, amplitude, frequency)
DESCRIBE(SpiralProjectile, speed, spiralRadius, spiralSpeed)
DESCRIBE(ReturningProjectile, speed, turnsAfter, spin, Look, walls)
DESCRIBE(HomingOnStart, speed, PlayerPoz)
DESCRIBE(SinusoidalParticles, amplitude, frequency)

float SpeedRamp::Now(float seconds) const {
    float left = 1 - (duration > 0 ? Clamp01(seconds / duration) : 1);
    return speed + toAdd * (1 - left * left);
}

void PociskSpeed::Update() { object->SetPosition(object->Position() + object->ToWorld().right * (mySpeed * Time::Delta())); }

// --- With a body

void PociskSpeedRig::OnCreate() {
    body = object->Get<Body>();
    templates = SpeedToSet = mySpeed;
}

void PociskSpeedRig::OnEnable() {
    if (!body) return;
    Vector2 velocity = object->ToWorld().right.XY() * mySpeed;
    body->SetVelocity(velocity);
    if (velocity.x != 0) Kierunek = velocity.x > 0 ? 1 : -1;
}

void PociskSpeedRig::SetupSpeed(float Speed) {
    SpeedToSet = mySpeed = Speed;
    OnEnable();
}

void PociskSpeedRig::AddVToSpeed(float SpeedToAdd) {
    mySpeed = SpeedToSet + SpeedToAdd;
    OnEnable();
}

void PociskSpeedRig::PhysicsStep() {
    if (ConstantForce && body) body->AddForce({Force * static_cast<float>(Kierunek), 0});
}

// --- Homing

void HomingProjectile::OnEnable() {
    time = timeSinceLastSearch = 0;
    Search();
}

void HomingProjectile::Search() {
    std::array<Ref<Collider>, 32> around;
    int count = Physics::OverlapCircle(object->Position().XY(), detectionRange, targetLayer, around);
    target = count > 0 ? Ref<Object>(around[static_cast<size_t>(Random::Range(0, count))]->object) : nullptr;
}

void HomingProjectile::Update() {
    time += Time::Delta();
    if (target && target->Active()) {
        float wanted = AngleOf((target->Position() - object->Position()).XY());
        object->SetAngle(MoveTowardsAngle(object->Angle(), wanted, rotationSpeed * Time::Delta()));
    } else if ((timeSinceLastSearch += Time::Delta()) >= targetSearchInterval) {
        timeSinceLastSearch = 0;
        Search();
    }
    object->SetPosition(object->Position() + object->ToWorld().right * (speed.Now(time) * Time::Delta()));
}

void HomingOnStart::OnEnable() {
    time = 0;
    direction = PlayerPoz ? (PlayerPoz->position - object->Position()).XY().Normalized() : object->ToWorld().right.XY();
}

void HomingOnStart::Update() {
    time += Time::Delta();
    object->SetPosition(object->Position() + Vector3(direction * (speed.Now(time) * Time::Delta())));
}

// --- Other ways

void BouncingProjectile::OnEnable() {
    body = object->Get<Body>();
    direction = object->ToWorld().right.XY().Normalized();
    time = 0;
}

void BouncingProjectile::PhysicsStep() {
    time += Time::FixedStep();
    if (body) body->SetVelocity(direction * speed.Now(time));
}

void BouncingProjectile::OnCollisionBegin(const Contact& contact) {
    if (contact.pointCount > 0) direction = Reflect(direction, contact.normal).Normalized();
}

void SinusoidalProjectile::Update() {
    time += Time::Delta();
    const Matrix& world = object->ToWorld();
    float weave = amplitude * std::sin(time * frequency * 2 * Pi);   // of its speed
    object->SetPosition(object->Position() + (world.right * speed + world.up * (weave * 60)) * Time::Delta());
}

void SpiralProjectile::OnEnable() {
    time = 0;
    direction = object->ToWorld().right.XY();
    start = object->Position().XY();
}

void SpiralProjectile::Update() {
    time += Time::Delta();
    float turned = time * spiralSpeed;
    object->SetPosition(Vector3(start + direction * (speed * time) + Vector2(std::cos(turned), std::sin(turned)) * spiralRadius));
}

// --- There and back

void ReturningProjectile::OnEnable() {
    time = 0;
    back = false;
    direction = object->ToWorld().right.XY();
}

void ReturningProjectile::TurnBack() {
    time = turnsAfter;
    back = true;
    if (Ref<TrigerPocisk> edge = object->Get<TrigerPocisk>()) edge->OnEnable();   // it is sharp again
}

void ReturningProjectile::Update() {
    time += Time::Delta();
    if (Look) Look->SetAngle(Look->Angle() + spin * Time::Delta());
    if (!back && time >= turnsAfter) TurnBack();
    const float now = speed * std::min(std::fabs(1 - time / turnsAfter), 1.0f);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (back && captain) {
        constexpr float InHisHand = 0.9f;   // world units
        const Vector2 way = (captain->Position() - object->Position()).XY();
        if (way.Length() < InHisHand) return GiveBackOrDestroy(Ref<Object>(object));
        direction = way.Normalized();
    }
    object->SetPosition(object->Position() + Vector3(direction * (now * Time::Delta())));
}

void ReturningProjectile::OnTriggerBegin(const Contact& contact) {
    if (!back && contact.object && walls.Has(contact.object->layer)) TurnBack();
}

void SinusoidalParticles::Start() { particles = object->Get<ParticleSystem>(); }

void SinusoidalParticles::LateUpdate() {
    if (!particles) return;
    for (Particle& particle : particles->Particles()) {
        float lived = 1 - particle.remaining / particle.lifetime;
        particle.position.y += amplitude * std::sin(frequency * lived * 2 * Pi) * 60 * Time::Delta();
    }
}
