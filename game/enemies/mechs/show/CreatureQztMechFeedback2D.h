#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/enemies/mechs/Mechs.h"

class EfektRozw;
class Life;
class LightSprite;
class MySetColor;
class ParticleSystem;
class ShakePresetAsset;
class SpriteRenderer;

// What players see and feel of a mech's shots, steps and wounds: light, glow and casings at the muzzle, dust, a shaking
// ground, a white flash. The template binds its pulses to the channels of the library's feedback bridge.
class CreatureQztMechFeedback2D : public Component {
public:
    static constexpr int Order = MechOrder::Show;

    Ref<MySetColor> hurtColor, weaponChargeColor;
    Color weaponChargeTint{1, 0.38f, 0.025f, 0.72f};

    // --- Light at the muzzle: while it charges, and for each shot
    Ref<LightSprite> muzzleLight;
    Color chargeLightColor{1, 0.3f, 0.025f, 0.9f}, muzzleColor{1, 0.65f, 0.25f, 0.95f};
    float chargeLightScale = 0.8f, chargeLightIntensity = 3.5f, lightIntensity = 3.5f;
    float lightAttack = 0.012f, lightHold = 0.04f, lightRelease = 0.18f;   // s
    float lightRadius = 10;                       // world units it reaches into the picture from outside
    Ref<SpriteRenderer> muzzleBloom;
    Color muzzleBloomColor{1, 0.3f, 0.025f, 0.22f};
    Vector2 muzzleBloomOffset{-0.15f, 0};         // along the barrel and across it, at size 1

    Ref<EfektRozw> shotEffect;                    // stands where it fired last
    Ref<ParticleSystem> shellCasings;
    Vector2 shellCasingOffset{-0.45f, 0.12f};

    // --- The camera shakes; distances from the captain
    Ref<ShakePresetAsset> shotShakePreset, footShakePreset;
    float shotShakeRange = 24, shotShakeFullDistance = 6, shotShakeStrength = 0.65f;
    float footShakeMinimumSize = 4.8f, footShakeRange = 18, footShakeStrength = 0.5f;

    Ref<EfektRozw> footEffect, footDustEffect;    // the first one stands where it stepped last
    Color hurtFlashColor{1, 1, 1, 1};

    int ShellCasingPulses = 0, ShotShakePulses = 0, FootShakePulses = 0, FootDustPulses = 0, MuzzlePulses = 0, HurtFlashes = 0;
    float ChargeLightWeight = 0, LightWeight = 0; // 0 to 1

    void PulseMuzzle();
    void FootAt(Vector3 point);                   // before EmitFootDust
    void EmitFootDust();
    void FlashHurt();
    void StopWeaponCharge();
    static bool Visible(Vector2 point, float radius);
    static void ResetShotShakeBudget() { nextShotShake = nextFootShake = 0; }
    void ResetForSpawn();
    void ClearVisuals();

    void OnCreate();
    void LateUpdate();
    void OnDisable() { ClearVisuals(); }

private:
    bool Working() const;
    bool TryMuzzle(Vector2& point, Vector2& way) const;
    void EjectCasing();
    void ShakeFromStep(Vector2 at);
    static bool TryNearbyShake(const Ref<ShakePresetAsset>& preset, Vector2 point, float strength, float range, float full);
    void UpdateTint();
    void UpdateLight(bool charging);
    void ApplyLight();
    void ApplyBloom();
    void StopLight();

    Ref<CreatureQztAttackWarning2D> warning;
    Ref<CreatureAgentLife2D> life;
    Ref<Life> health;
    int knownLife = 0;
    Ref<ProceduralCreature2D> core;
    Ref<CreatureVisualRig2D> rig;
    Vector3 muzzleBloomRestScale{1, 1, 1};
    Vector2 muzzleLightRestScale{1, 1};
    bool weaponCharging = false, lightActive = false;
    float lightAge = 0, lightStartWeight = 0;
    static inline double nextShotShake = 0, nextFootShake = 0;   // real time, shared by all mechs
};
