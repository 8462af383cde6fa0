#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/combat/shots/ParticleTriggerHitScanner2D.h"
#include "game/common/fights/Contracts.h"

class EfektRozw;
class WeaponObject;
struct ParticleHit;

// Makes bullets of the particles of the system beside it. The system must tell of its hits (`collision.notices`), and of
// the panes its particles enter (`collision.triggers`).
class OnPartcileCollisionPocisk : public Component, public ISetDamage {
public:
    Ref<WeaponObject> WeaponObjectC;             // whose knockback it has
    int Damage = 1;                              // of each particle
    LayerMask WarstawWrogow, WarstwaScian;       // enemies, walls
    LayerMask WarstwaSzyby = LayerMask(0);       // panes that break
    bool ZaibjajParikleGdyKolidujeZWrogiem = true, ZaibjajParikleGdyKolidujeZSciana = false;   // a particle that hits them is gone
    Ref<EfektRozw> EfektNaKolZeSciana, EfektNaKolZPrzeciwnikiem;
    float destructionThreshold = 0.5f;           // units: all particles this near to a hit have hit, too

    void SetupDamage(int Demage) override { Damage = Demage; }

    void LateUpdate();
    void OnDisable() { scanner.Clear(); }
    void OnParticleHit(const ParticleHit& hit);
    void OnParticlesEntered(ParticleSystem& system);

protected:
    virtual bool Spares(const Object& victim) const { return false; }   // the particle flies on

private:
    void Strike(const Ref<ITakeDamage>& receiver, Vector2 direction, Vector2 point);
    void StrikeRegion(const RayHit& hit, Vector3 velocity);
    LayerMask Traced(const ParticleSystem& system) const;
    ParticleTriggerHitScanner2D scanner;
};
