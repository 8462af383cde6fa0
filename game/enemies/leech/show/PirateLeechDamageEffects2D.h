#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class EfektRozw;
class Material;
class ParticleSystem;

// What a leech shows when it is hurt, dies, lets its brood out and spits. It stays some seconds longer than the leech.
class PirateLeechDamageEffects2D : public Component {
public:
    Ref<EfektRozw> hurtEffect, armorBreakEffect, partDeathEffect, longDeathEffect, swarmChargeEffect, swarmSpawnEffect,
        vomitChargeEffect, vomitShotEffect;          // each may be missing
    Ref<ParticleSystem> vomitStream;
    int HitCount = 0, ArmorBreakCount = 0, PartDeathCount = 0, LongDeathCount = 0;

    void PlayHit(Vector2 point, Vector2 outward);
    void PlayArmorBreak(Vector2 point, Vector2 outward);
    void PlayPartDeath(Vector2 point);
    void PlayDeathPulse(Vector2 point);
    void PlayLongDeath(Vector2 point);
    void PlaySwarmCharge(Vector2 point, Vector2 inward) { Fire(swarmChargeEffect, point, inward); }
    void PlaySwarmSpawn(Vector2 point, Vector2 inward) { Fire(swarmSpawnEffect, point, inward); }
    void PlayVomitCharge(Vector2 point, Vector2 direction) { Fire(vomitChargeEffect, point, direction); }
    void TickVomit(Vector2 point, Vector2 direction);   // each frame while it spits
    void StopVomit(bool clear);
    bool Vomiting() const { return vomiting; }
    void Retire();

    void OnCreate();
    void OnDisable() { StopVomit(true); }
    void OnDestroy();

private:
    void Fire(const Ref<EfektRozw>& effect, Vector2 point, Vector2 direction);
    void MakeSparks();

    Ref<ParticleSystem> sparks;
    Ref<Material> particleMaterial;
    float nextVomitParticle = 0;
    bool vomiting = false, retired = false;
};
