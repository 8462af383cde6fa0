#include "game/combat/shots/OnPartcileCollisionPocisk.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(OnPartcileCollisionPocisk, WeaponObjectC, Damage, WarstawWrogow, WarstwaScian, WarstwaSzyby, ZaibjajParikleGdyKolidujeZWrogiem,
         ZaibjajParikleGdyKolidujeZSciana, EfektNaKolZeSciana, EfektNaKolZPrzeciwnikiem, destructionThreshold)

void OnPartcileCollisionPocisk::Strike(const Ref<ITakeDamage>& receiver, Vector2 direction, Vector2 point) {
    constexpr int OurSide = 1;
    if (!receiver) return;
    DamageInfo hit(object, Damage, OurSide, direction.Normalized(), WeaponObjectC ? WeaponObjectC->KnockbackStrenghtT : 0, DamageType::Pocisk, point);
    receiver->TakeDamage(hit);
}

// --- What the particles bounce off

void OnPartcileCollisionPocisk::OnParticleHit(const ParticleHit& hit) {
    bool enemy = WarstawWrogow.Has(hit.object.layer), wall = WarstwaScian.Has(hit.object.layer);
    if (!enemy && !wall) return;
    Ref<Object> other = &hit.object;
    Ref<ITakeDamage> receiver = enemy ? other->Get<ITakeDamage>() : nullptr;
    std::vector<Particle>& particles = hit.system.Particles();
    const Matrix& toWorld = hit.system.SpaceToWorld();
    for (const ParticleHit::Event& event : hit.events) {
        bool region = false;   // a part of an enemy on the way was hit instead
        if (EnemyAimPoints::HasActiveProviders()) {
            Vector3 from = event.point - event.velocity * (Time::Delta() * hit.system.simulationSpeed);
            RayHit found = scanner.Trace(from, event.point, Traced(hit.system));
            region = found && WarstawWrogow.Has(found.collider->object->layer);
            if (region) StrikeRegion(found, event.velocity);
        }
        for (Particle& particle : particles) {
            if (particle.remaining <= 0 || Distance(toWorld.Point(particle.position), event.point) >= destructionThreshold) continue;
            if (region) {
                if (ZaibjajParikleGdyKolidujeZWrogiem) particle.remaining = 0;
            } else if (enemy) {
                if (EfektNaKolZPrzeciwnikiem && other) EfektNaKolZPrzeciwnikiem->RozwalTo(event.point, Vector3((event.point - other->Position()).XY()));
                if (!other || Spares(*other)) return;
                if (ZaibjajParikleGdyKolidujeZWrogiem) particle.remaining = 0;
                Strike(receiver, event.velocity.XY(), event.point.XY());
            } else {
                if (ZaibjajParikleGdyKolidujeZSciana) particle.remaining = 0;
                if (EfektNaKolZeSciana) EfektNaKolZeSciana->RozwalTo(event.point, event.normal);
            }
        }
    }
}

// --- What they fly through

LayerMask OnPartcileCollisionPocisk::Traced(const ParticleSystem& system) const {
    return LayerMask(WarstawWrogow.bits | WarstwaScian.bits | (system.collision.on ? system.collision.mask.bits : 0));
}

void OnPartcileCollisionPocisk::LateUpdate() {
    Ref<ParticleSystem> system = EnemyAimPoints::HasActiveProviders() ? object->Get<ParticleSystem>() : nullptr;
    if (!system || system->Count() == 0) return scanner.Clear();
    scanner.Tick(*system, WarstawWrogow, Traced(*system), ZaibjajParikleGdyKolidujeZWrogiem,
                 [this](const RayHit& hit, Vector3 velocity) { StrikeRegion(hit, velocity); });
}

void OnPartcileCollisionPocisk::StrikeRegion(const RayHit& hit, Vector3 velocity) {
    Ref<ITakeDamage> receiver = hit.collider->object->Get<ITakeDamage>();
    if (!receiver) return;
    Vector2 direction = velocity.XY().LengthSquared() > 1e-10f ? velocity.XY().Normalized() : -hit.normal;
    Strike(receiver, direction, hit.point);
    if (EfektNaKolZPrzeciwnikiem) EfektNaKolZPrzeciwnikiem->RozwalTo(Vector3(hit.point), Vector3(direction));
}

// The engine tells who went into a pane, but not which: its last step leads there.
void OnPartcileCollisionPocisk::OnParticlesEntered(ParticleSystem& system) {
    const Matrix& toWorld = system.SpaceToWorld();
    for (int index : system.Entered()) {
        const Particle& particle = system.Particles()[static_cast<size_t>(index)];
        Vector3 to = toWorld.Point(particle.position), velocity = toWorld.Vector(particle.velocity);
        RayHit pane = Physics::Line((to - velocity * (Time::Delta() * system.simulationSpeed)).XY(), to.XY(), WarstwaSzyby);
        if (pane) Strike(pane.collider->object->Get<ITakeDamage>(), velocity.XY(), pane.point);
    }
}
