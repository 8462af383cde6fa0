#pragma once

#include <array>
#include <functional>
#include <unordered_map>

#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"

class ParticleSystem;

// Finds the regions of enemies (EnemyAimPoints) that particle bullets fly through. These are triggers, which particles
// don't collide with, and small: the last step of each particle is traced. Each region is hit once by each particle that
// goes into it.
class ParticleTriggerHitScanner2D {
public:
    using Hit = std::function<void(const RayHit& hit, Vector3 velocity)>;

    // Once a frame, after everything has moved. Particles that hit a region die if asked.
    void Tick(ParticleSystem& system, LayerMask enemies, LayerMask mask, bool kills, const Hit& hit);
    // The first thing on the way, if that is a region.
    RayHit Trace(Vector3 from, Vector3 to, LayerMask mask);
    void Clear();

private:
    struct Sample {
        Vector3 position;         // in the world
        float life;               // s that were left
        int lastHit;              // id of the collider it was in; 0: none
    };
    std::unordered_map<uint32_t, Sample> previous, current;   // by the particle's seed
    std::array<RayHit, 64> hits;
};
