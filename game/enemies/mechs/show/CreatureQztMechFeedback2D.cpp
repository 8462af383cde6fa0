/*
 * Shows a mech's shots, steps and wounds through lights, tints, particles and camera shakes.
 * Events come in as pulses: a shot starts the muzzle light and throws a casing, a step raises
 * dust, a loss of life flashes the body. LateUpdate carries on what lasts, the charge tint and the
 * muzzle light with its bloom, from the warning's charge and the age of the last shot. Charge and
 * shot have separate weights, and the stronger one decides how the one light they share looks.
 * Spawning, death, despawning and disabling go through ClearVisuals, so nothing glows on from an
 * earlier life.
 */
#include "game/enemies/mechs/show/CreatureQztMechFeedback2D.h"

#include <limits>

#include "engine/camera/CameraRig.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/common/MyFunction.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MyPartikle.h"
#include "game/effects/MySetColor.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/flow/GameMenager.h"

DESCRIBE(CreatureQztMechFeedback2D, hurtColor, weaponChargeColor, weaponChargeTint, muzzleLight, chargeLightColor, muzzleColor, chargeLightScale,
         chargeLightIntensity, lightIntensity, lightAttack, lightHold, lightRelease, lightRadius, muzzleBloom, muzzleBloomColor, muzzleBloomOffset,
         shotEffect, shellCasings, shellCasingOffset, shotShakePreset, footShakePreset, shotShakeRange, shotShakeFullDistance, shotShakeStrength,
         footShakeMinimumSize, footShakeRange, footShakeStrength, footEffect, footDustEffect, hurtFlashColor, PulseMuzzle, FootAt, EmitFootDust,
         FlashHurt)

void CreatureQztMechFeedback2D::OnCreate() {
    // The warning and the rig may be absent, and their users check for that. Life, health and core
    // are used unchecked, so the object must carry them.
    warning = object->Get<CreatureQztAttackWarning2D>();
    life = object->Get<CreatureAgentLife2D>();
    health = object->Get<Life>();
    core = object->Get<ProceduralCreature2D>();
    rig = object->Get<CreatureVisualRig2D>();
    // Rest sizes are taken before any light is drawn: scaling starts from them and StopLight
    // writes them back, so repeated pulses don't add up.
    if (muzzleBloom) muzzleBloomRestScale = muzzleBloom->object->LocalScale();
    if (muzzleLight) muzzleLightRestScale = muzzleLight->size;
    life->onSpawned.Add(this, &CreatureQztMechFeedback2D::ResetForSpawn);
    life->onDied.Add(this, &CreatureQztMechFeedback2D::ClearVisuals);
    life->onDespawned.Add(this, &CreatureQztMechFeedback2D::ClearVisuals);
}

void CreatureQztMechFeedback2D::ResetForSpawn() {
    ClearVisuals();
    // The highest int means no reading yet. FlashHurt caps it at full life, so the first wound
    // after a spawn is measured from there.
    knownLife = std::numeric_limits<int>::max();
    ShellCasingPulses = ShotShakePulses = FootShakePulses = FootDustPulses = MuzzlePulses = HurtFlashes = 0;
}

void CreatureQztMechFeedback2D::ClearVisuals() {
    StopWeaponCharge();
    StopLight();
    if (shellCasings) shellCasings->Stop(true, true);
    if (hurtColor) hurtColor->ClearSharedSpriteFlash();
}

bool CreatureQztMechFeedback2D::Working() const { return ActiveAndEnabled() && life->Alive && !CreatureQztPlayerSensor2D::Paused(); }

// Widens the picture by the radius, as a share of the view. With a half height of 20, an aspect of
// 2 and a radius of 10, the margin is 0.25 up and down and 0.125 to the sides. A perspective
// camera gets a fixed 0.15; no active camera means not visible.
bool CreatureQztMechFeedback2D::Visible(Vector2 point, float radius) {
    Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    if (!camera || !camera->object->Active()) return false;
    const Vector3 at = camera->WorldToViewport(point);
    if (at.z <= 0) return false;
    const bool flat = camera->kind == Camera::Kind::Orthographic;
    const float up = flat ? radius / (2 * camera->halfHeight) : 0.15f, aside = flat ? up / std::max(camera->Aspect(), 0.1f) : 0.15f;
    return at.x >= -aside && at.x <= 1 + aside && at.y >= -up && at.y <= 1 + up;
}

bool CreatureQztMechFeedback2D::TryMuzzle(Vector2& point, Vector2& way) const {
    Vector3 at, direction;
    if (!rig || !rig->TryGetMuzzle(0, at, direction)) return false;
    point = at;
    way = direction.XY().Normalized();
    return true;
}

// --- Shots

void CreatureQztMechFeedback2D::PulseMuzzle() {
    if (!Working() || !shotEffect) return;
    // Casing and shake come before the light's checks, so a mech without a muzzle light still has
    // them.
    EjectCasing();
    const Vector2 at = shotEffect->object->Position();
    if (TryNearbyShake(shotShakePreset, at, shotShakeStrength, shotShakeRange, shotShakeFullDistance)) ++ShotShakePulses;
    if (!muzzleLight || !Visible(at, lightRadius)) return;
    muzzleLight->object->SetPosition(at);
    lightActive = true;
    lightAge = 0;
    ++MuzzlePulses;
    // Starts at 0.65, or at what is left of the shot before if that is brighter, so rapid fire
    // doesn't dip. UpdateLight climbs from here to 1.
    LightWeight = lightStartWeight = std::max(LightWeight, 0.65f);
    muzzleLight->SetEnabled(true);
    ApplyLight();
}

void CreatureQztMechFeedback2D::EjectCasing() {
    Vector2 muzzle, way;
    if (!shellCasings || !core->Ready || !TryMuzzle(muzzle, way) || !Visible(muzzle, 2)) return;
    // A mirrored barrel turns its perpendicular over; Facing turns it back, so casings leave on
    // the same side whichever way the mech looks.
    const Vector2 side = way.Perpendicular() * core->Facing;
    const float back = Random::Range(6.0f, 9.0f);
    Particle casing = shellCasings->MakeParticle();
    // The offset grows with the mech: at size 2, -0.45 along the barrel is 0.9 behind the muzzle.
    // The world point is then brought into the particle system's own space.
    casing.position = shellCasings->SpaceToWorld().Inverse().Point(muzzle + (way * shellCasingOffset.x + side * shellCasingOffset.y) * core->SizeScale());
    casing.velocity = side * Random::Range(13.0f, 16.0f) - way * back;
    if (!shellCasings->IsPlaying()) shellCasings->Play();
    shellCasings->Emit(casing);
    ++ShellCasingPulses;
}

// Works on squared distances. With range 24 and full distance 6, a player 15 away gives (576 -
// 225) / (576 - 36) = 0.65, smoothed to about 0.72, then multiplied by the strength. Keeping near
// below far stops that divisor from reaching zero.
bool CreatureQztMechFeedback2D::TryNearbyShake(const Ref<ShakePresetAsset>& preset, Vector2 point, float strength, float range, float full) {
    if (strength <= 0 || !preset || !MyPartikle::instance || Time::RealNow() < nextShotShake) return false;
    Ref<Object> player = CreatureQztPlayerSensor2D::CurrentPlayer();
    if (!player || (GameMenager::instance && GameMenager::instance->PlayerIsDeadB)) return false;
    const float far = std::max(range, 0.1f), near = Clamp(full, 0, far - 0.01f);
    const float distance = (player->Position().XY() - point).LengthSquared();
    if (distance >= far * far) return false;
    const float weight = SmoothStep(0, 1, InverseLerp(far * far, near * near, distance));
    if (!MyPartikle::instance->ShakeScaled(preset, weight * strength)) return false;
    // Only a shake that was accepted starts the wait. Shots and steps of all mechs share it, so a
    // crowd can't pile up shakes.
    nextShotShake = Time::RealNow() + 0.13;
    return true;
}

// --- Steps and wounds

void CreatureQztMechFeedback2D::FootAt(Vector3 point) {
    // The effect's position is also the memory of the last step: EmitFootDust reads it back from
    // here.
    if (footEffect) footEffect->object->SetPosition(point);
}

void CreatureQztMechFeedback2D::EmitFootDust() {
    if (!Working() || !footEffect) return;
    const Vector2 at = footEffect->object->Position();
    if (!Visible(at, 0.8f)) return;
    // Before the dust check, so a mech with no dust effect still shakes the ground.
    ShakeFromStep(at);
    if (!footDustEffect) return;
    footDustEffect->object->SetPosition(at);
    footDustEffect->RozwalTo(at, Vector3(0, 1));
    ++FootDustPulses;
}

void CreatureQztMechFeedback2D::ShakeFromStep(Vector2 at) {
    if (!core->Ready || core->SizeScale() < footShakeMinimumSize || core->Flying || core->LandingTransitionActive || Time::RealNow() < nextFootShake) return;
    // Feet that move while the mech neither walks nor drifts make no shake.
    if (std::abs(core->MoveInput().x) <= 0.03f && std::abs(core->Velocity().x) <= 0.08f) return;
    if (!TryNearbyShake(footShakePreset, at, footShakeStrength, footShakeRange, 4)) return;
    ++FootShakePulses;
    nextFootShake = Time::RealNow() + 0.35;
}

// Its own recoil pushes it, too, but that doesn't hurt.
void CreatureQztMechFeedback2D::FlashHurt() {
    // The new reading is stored before any early return, so a wound taken out of view or during a
    // pause isn't flashed later. With full life 100, a first reading of 80 compares 80 with 100
    // and flashes; a second 80 compares with 80 and doesn't.
    const int before = std::min(std::exchange(knownLife, health->LifeT), health->Full());
    if (knownLife >= before) return;
    if (!Working() || !hurtColor || !core->Ready || !Visible(core->VisualPosition(), 2 * lightRadius)) return;
    hurtColor->ChangeKolorOverlayTween(hurtFlashColor, 0.008f, 0.045f, 0.14f);
    ++HurtFlashes;
}

// --- After each frame

void CreatureQztMechFeedback2D::LateUpdate() {
    if (CreatureQztPlayerSensor2D::Paused()) {
        StopWeaponCharge();
        return StopLight();
    }
    UpdateTint();
    const bool charging = life->Alive && warning && warning->Charging();
    if (!charging && !lightActive) {
        // StopWeaponCharge leaves the charge light alone when no tint was running, for example
        // without a weaponChargeColor or during a hurt flash. This puts out what then remains.
        if (ChargeLightWeight > 0) StopLight();
        return;
    }
    if (life->Alive) UpdateLight(charging);
    else ClearVisuals();
}

void CreatureQztMechFeedback2D::UpdateTint() {
    if (!life->Alive) return StopWeaponCharge();   // its death has a glow of its own
    // A hurt flash goes before the charge tint. When both use the same component, an active flash
    // during a charge counts as the charge's own tint and must not cancel it.
    if (hurtColor && hurtColor->SharedFlashActive() && !(weaponCharging && hurtColor == weaponChargeColor)) {
        StopWeaponCharge();
        return hurtColor->TickSharedSpriteFlash(Time::Delta());
    }
    if (!warning || !warning->Charging() || !weaponChargeColor) return StopWeaponCharge();
    if (!std::exchange(weaponCharging, true)) {
        // A tint that starts late, after a hurt flash or a pause, gets only the time still left: a
        // charge of 1.2 s at progress 0.25 leaves 0.9 s.
        const float left = std::max(warning->ChargeDuration() * (1 - warning->ChargeProgress()), 0.04f);
        weaponChargeColor->ChangeKolorOverlayTween(weaponChargeTint, left, 2, 0.1f);
    }
    weaponChargeColor->TickSharedSpriteFlash(Time::Delta());
}

void CreatureQztMechFeedback2D::UpdateLight(bool charging) {
    Vector2 muzzle, way;
    if (!muzzleLight || !TryMuzzle(muzzle, way) || !Visible(muzzle, lightRadius)) return StopLight();
    muzzleLight->object->SetPosition(muzzle);
    if (lightActive) {
        lightAge += Time::Delta();
        const float fades = lightAge - lightAttack - lightHold;
        // Rise, hold, fade. With the default times the fade begins at 0.052 s, so at 0.142 s half
        // of the 0.18 s release is over and the weight is 0.5.
        LightWeight = lightAge < lightAttack ? Lerp(lightStartWeight, 1, lightAge / lightAttack) : fades <= 0 ? 1 : 1 - Clamp01(fades / std::max(lightRelease, 0.001f));
        if (fades >= lightRelease) {
            lightActive = false;
            LightWeight = 0;
        }
    }
    // Runs from 0.18 to 0.9 and is 0.54 halfway, so a shot at its full weight of 1 outshines even
    // a finished charge.
    ChargeLightWeight = charging ? 0.18f + 0.72f * SmoothStep(0, 1, warning->ChargeProgress()) : 0;
    if (!charging && !lightActive) return StopLight();
    muzzleLight->SetEnabled(true);
    ApplyLight();
}

void CreatureQztMechFeedback2D::ApplyLight() {
    const bool charge = ChargeLightWeight > LightWeight;
    const Color color = charge ? chargeLightColor : muzzleColor;
    const float intensity = charge ? chargeLightIntensity : lightIntensity;
    // Intensity brightens the colour alone; alpha is set afresh from the stronger weight, so it
    // isn't multiplied by intensity.
    muzzleLight->color = (color * intensity).WithAlpha(std::max(ChargeLightWeight, LightWeight) * color.a);
    muzzleLight->size = muzzleLightRestScale * (charge ? chargeLightScale : 1);
    muzzleLight->Refresh();
    ApplyBloom();
}

void CreatureQztMechFeedback2D::ApplyBloom() {
    if (!muzzleBloom) return;
    const float weight = Clamp01(std::max(LightWeight, ChargeLightWeight));
    Vector2 muzzle, way;
    const bool shows = weight > 0.001f && TryMuzzle(muzzle, way);
    muzzleBloom->SetEnabled(shows);
    if (!shows) return;
    Object& bloom = *muzzleBloom->object;
    bloom.SetPosition(muzzle + (way * muzzleBloomOffset.x + way.Perpendicular() * muzzleBloomOffset.y) * core->SizeScale());
    bloom.SetAngle(AngleOf(way));
    // Swells from 0.85 to 1.08 of the rest scale as the weight goes from 0 to 1.
    bloom.SetLocalScale(muzzleBloomRestScale * (0.85f + 0.23f * weight));
    muzzleBloom->color = muzzleBloomColor.WithAlpha(weight * muzzleBloomColor.a);
}

void CreatureQztMechFeedback2D::StopWeaponCharge() {
    if (!std::exchange(weaponCharging, false)) return;
    if (weaponChargeColor) weaponChargeColor->ClearSharedSpriteFlash();
    if (ChargeLightWeight <= 0) return;
    ChargeLightWeight = 0;
    // A shot's light outlives the end of the charge, so it is redrawn with the shot's colour and
    // size at once.
    if (!lightActive) StopLight();
    else if (muzzleLight) ApplyLight();
}

void CreatureQztMechFeedback2D::StopLight() {
    lightActive = false;
    LightWeight = ChargeLightWeight = 0;
    if (muzzleBloom) {
        muzzleBloom->color = muzzleBloomColor.WithAlpha(0);
        muzzleBloom->SetEnabled(false);
        muzzleBloom->object->SetLocalScale(muzzleBloomRestScale);
    }
    if (!muzzleLight) return;
    muzzleLight->color = muzzleColor.WithAlpha(0);
    muzzleLight->size = muzzleLightRestScale;
    muzzleLight->SetEnabled(false);
}
