#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class EfektRozw;
class Material;
class ParticleSystem;
class Sprite;
class SpriteRenderer;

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

// Glow and lamps over a segment's picture. They follow whichever picture it shows; now and then a lamp flickers.
class PirateLeechEmissionOverlay2D : public Component {
public:
    Ref<SpriteRenderer> source, emission;
    std::vector<Ref<SpriteRenderer>> shieldLamps;    // six: a wide glow and a narrow core for each lamp

    void OnEnable();
    void LateUpdate();

private:
    void LayOut(const std::string& picture);
    void Blink(int lamps);

    Ref<Sprite> laidOutSprite;
    float nextBlink = 0, blinkUntil = 0;
    int blinkingLamp = -1;
};
