/*
 * Plays a leech's hits, armor breaks, deaths and vomit. Fire places and turns an EfektRozw and
 * sets it off; the death pulse instead emits sparks from a system built in OnCreate, and the vomit
 * joins a looping stream with timed shots through Fire. TickVomit has to be called again and again
 * to keep the shots coming, until StopVomit. Retire ends the vomit and leaves the object a few
 * seconds for what is still fading.
 */
#include "game/enemies/leech/show/PirateLeechDamageEffects2D.h"

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MyPartikle.h"

DESCRIBE(PirateLeechDamageEffects2D, hurtEffect, armorBreakEffect, partDeathEffect, longDeathEffect, swarmChargeEffect, swarmSpawnEffect,
         vomitChargeEffect, vomitShotEffect, vomitStream)

void PirateLeechDamageEffects2D::OnCreate() {
    if (vomitStream) vomitStream->loop = true;
    MakeSparks();
}

void PirateLeechDamageEffects2D::MakeSparks() {
    constexpr const char* Plain = "Sprites/Plain";
    const Ref<Shader> shader = Shader::Load(Plain);
    // Without the shader, sparks stays null and PlayDeathPulse does nothing.
    if (!shader) return Log::Error("Pirate Leech damage effects need " + std::string(Plain), this);
    particleMaterial = Material::Make(shader);
    const Ref<Object> holder = Object::Create("Leech sparks and fragments", object);
    sparks = holder->Add<ParticleSystem>();
    sparks->Stop(false, true);
    sparks->loop = true;
    sparks->most = 384;
    // Nothing comes out by itself; PlayDeathPulse hands over its particles one by one.
    sparks->emission.on = sparks->shape.on = false;
    sparks->colorOverLife = Gradient(Color(1, 1, 1, 1), Color(1, 1, 1, 0));
    sparks->material = particleMaterial;
    sparks->order = 60;
    sparks->lit = false;
    sparks->Play(false);
}

void PirateLeechDamageEffects2D::OnDestroy() {
    // The material was made in MakeSparks for this component, so it has to go with it.
    if (particleMaterial) Discard(particleMaterial);
}

void PirateLeechDamageEffects2D::Fire(const Ref<EfektRozw>& effect, Vector2 point, Vector2 direction) {
    if (!effect || !effect->object->Active()) return;
    // A direction of about 0.03 or shorter is too short to trust and becomes straight up.
    direction = direction.LengthSquared() > 0.001f ? direction.Normalized() : Vector2(0, 1);
    effect->object->SetPosition(point);
    effect->object->SetAngle(AngleOf(direction));
    effect->MyId = Id();
    effect->RozwalTo(point, direction);
}

void PirateLeechDamageEffects2D::PlayHit(Vector2 point, Vector2 outward) {
    // Counts the call, even if Fire then finds no active effect.
    ++HitCount;
    Fire(hurtEffect, point, outward);
}

void PirateLeechDamageEffects2D::PlayArmorBreak(Vector2 point, Vector2 outward) {
    ++ArmorBreakCount;
    Fire(armorBreakEffect, point, outward);
}

void PirateLeechDamageEffects2D::PlayPartDeath(Vector2 point) {
    ++PartDeathCount;
    Fire(partDeathEffect, point, {0, 1});
}

void PirateLeechDamageEffects2D::PlayLongDeath(Vector2 point) {
    ++LongDeathCount;
    if (!longDeathEffect) return;
    const bool shakes = longDeathEffect->ShakeCam;
    // The effect may shake the camera only while there is a MyPartikle instance. Its own setting
    // is put back below, also after a caught exception, so that this call doesn't change it for
    // good.
    longDeathEffect->ShakeCam = shakes && MyPartikle::instance;
    try {
        Fire(longDeathEffect, point, {0, 1});
    } catch (const std::exception& error) {
        Log::Exception(error, this);
    }
    longDeathEffect->ShakeCam = shakes;
}

void PirateLeechDamageEffects2D::PlayDeathPulse(Vector2 point) {
    constexpr Color Core{1, 0.33f, 0.045f, 1}, Mint{0.35f, 1, 0.64f, 1};
    constexpr int Count = 5;
    if (!sparks) return;
    for (int i = 0; i < Count; ++i) {
        Particle spark;
        spark.position = point;
        spark.velocity = Direction(Random::Range(0.0f, 360.0f)) * Random::Range(0.8f, 2.6f);
        spark.lifetime = spark.remaining = Random::Range(0.15f, 0.35f);
        const float size = Random::Range(0.1f, 0.2f);
        spark.size = {size, size};
        // A random blend of the two colours: a value of 0.5 gives 0.675, 0.665, 0.3425.
        spark.color = Color32(Core + (Mint - Core) * Random::Value());
        sparks->Emit(spark);
    }
}

void PirateLeechDamageEffects2D::TickVomit(Vector2 point, Vector2 direction) {
    constexpr float Every = 0.12f;
    if (!vomitStream) return;
    vomitStream->object->SetPosition(point);
    vomitStream->object->SetAngle(AngleOf(direction));
    if (!std::exchange(vomiting, true)) {
        // Due at once, so the first tick already shoots.
        nextVomitParticle = Time::Now();
        vomitStream->object->SetActive(true);
        vomitStream->Play();
    }
    if (Time::Now() < nextVomitParticle) return;
    // Counts from now and not from the last due time, so a long frame brings one shot, not several
    // to catch up.
    nextVomitParticle = Time::Now() + Every;
    vomitStream->Emit(1);
    // The list may still be empty after Emit, and back must not be called on an empty one.
    if (!vomitStream->Particles().empty()) vomitStream->Particles().back().size *= 3;
    Fire(vomitShotEffect, point, direction);
}

void PirateLeechDamageEffects2D::StopVomit(bool clear) {
    // Lets the next TickVomit start the stream afresh.
    vomiting = false;
    if (vomitStream) vomitStream->Stop(true, clear);
}

void PirateLeechDamageEffects2D::Retire() {
    constexpr float Fades = 5;
    // Later calls do nothing, so the 5 seconds run from the first.
    if (std::exchange(retired, true)) return;
    StopVomit(true);
    Destroy(Ref<Object>(object), Fades);
}
