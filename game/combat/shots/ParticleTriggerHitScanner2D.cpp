#include "game/combat/shots/ParticleTriggerHitScanner2D.h"

#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/common/fights/EnemyAimPoints.h"

void ParticleTriggerHitScanner2D::Clear() {
    previous.clear();
    current.clear();
}

void ParticleTriggerHitScanner2D::Tick(ParticleSystem& system, LayerMask enemies, LayerMask mask, bool kills, const Hit& hit) {
    current.clear();
    const Matrix& toWorld = system.SpaceToWorld();
    float step = system.simulationSpeed * Time::Delta();
    for (Particle& particle : system.Particles()) {
        if (particle.remaining <= 0) continue;
        Vector3 to = toWorld.Point(particle.position), velocity = toWorld.Vector(particle.velocity);
        auto before = previous.find(particle.seed);
        bool goesOn = before != previous.end() && particle.remaining <= before->second.life;   // else a new one has its seed
        Vector3 from = goesOn ? before->second.position : to - velocity * std::min(particle.lifetime - particle.remaining, step);
        int inside = 0;
        if (RayHit found = Trace(from, to, mask); found && enemies.Has(found.collider->object->layer)) {
            inside = found.collider.Id();
            if (!goesOn || before->second.lastHit != inside) hit(found, velocity);
            if (kills) {
                particle.remaining = 0;
                continue;
            }
        }
        current[particle.seed] = {to, particle.remaining, inside};
    }
    previous.swap(current);
}

RayHit ParticleTriggerHitScanner2D::Trace(Vector3 from, Vector3 to, LayerMask mask) {
    Vector2 way = (to - from).XY();
    if (way.LengthSquared() < 1e-8f) return {};
    int count = Physics::Ray(from.XY(), way, way.Length(), mask, hits);
    if (count == static_cast<int>(hits.size())) return {};   // too crowded to tell
    for (int i = 0; i < count; ++i) {
        const RayHit& hit = hits[static_cast<size_t>(i)];
        if (!hit.collider->Trigger()) return {};             // something solid hides what is behind it
        Ref<EnemyAimPoints> owner;
        if (EnemyAimPoints::TryGet(hit.collider->object, owner) && EnemyAimPoints::IsTargetUsable(hit.collider->object)) return hit;
    }
    return {};
}
