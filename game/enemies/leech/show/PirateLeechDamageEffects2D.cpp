#include "game/enemies/leech/show/PirateLeechDamageEffects2D.h"

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MyPartikle.h"

DESCRIBE(PirateLeechDamageEffects2D, hurtEffect, armorBreakEffect, partDeathEffect, longDeathEffect, swarmChargeEffect, swarmSpawnEffect,
         vomitChargeEffect, vomitShotEffect, vomitStream)
DESCRIBE(PirateLeechEmissionOverlay2D, source, emission, shieldLamps)

// --- Effects ----------------------------------------------------------------------------------------------------------

void PirateLeechDamageEffects2D::OnCreate() {
    if (vomitStream) vomitStream->loop = true;
    MakeSparks();
}

void PirateLeechDamageEffects2D::MakeSparks() {
    constexpr const char* Plain = "Sprites/Plain";
    const Ref<Shader> shader = Shader::Load(Plain);
    if (!shader) return Log::Error("Pirate Leech damage effects need " + std::string(Plain), this);
    particleMaterial = Material::Make(shader);
    const Ref<Object> holder = Object::Create("Leech sparks and fragments", object);
    sparks = holder->Add<ParticleSystem>();
    sparks->Stop(false, true);
    sparks->loop = true;
    sparks->most = 384;
    sparks->emission.on = sparks->shape.on = false;
    sparks->colorOverLife = Gradient(Color(1, 1, 1, 1), Color(1, 1, 1, 0));
    sparks->material = particleMaterial;
    sparks->order = 60;
    sparks->lit = false;
    sparks->Play(false);
}

void PirateLeechDamageEffects2D::OnDestroy() {
    if (particleMaterial) Discard(particleMaterial);
}

void PirateLeechDamageEffects2D::Fire(const Ref<EfektRozw>& effect, Vector2 point, Vector2 direction) {
    if (!effect || !effect->object->Active()) return;
    direction = direction.LengthSquared() > 0.001f ? direction.Normalized() : Vector2(0, 1);
    effect->object->SetPosition(point);
    effect->object->SetAngle(AngleOf(direction));
    effect->MyId = Id();
    effect->RozwalTo(point, direction);
}

void PirateLeechDamageEffects2D::PlayHit(Vector2 point, Vector2 outward) {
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
        nextVomitParticle = Time::Now();
        vomitStream->object->SetActive(true);
        vomitStream->Play();
    }
    if (Time::Now() < nextVomitParticle) return;
    nextVomitParticle = Time::Now() + Every;
    vomitStream->Emit(1);
    if (!vomitStream->Particles().empty()) vomitStream->Particles().back().size *= 3;
    Fire(vomitShotEffect, point, direction);
}

void PirateLeechDamageEffects2D::StopVomit(bool clear) {
    vomiting = false;
    if (vomitStream) vomitStream->Stop(true, clear);
}

void PirateLeechDamageEffects2D::Retire() {
    constexpr float Fades = 5;
    if (std::exchange(retired, true)) return;
    StopVomit(true);
    Destroy(Ref<Object>(object), Fades);
}

// --- Lamps ------------------------------------------------------------------------------------------------------------

void PirateLeechEmissionOverlay2D::OnEnable() {
    blinkingLamp = -1;
    nextBlink = Time::Now() + Random::Range(2.0f, 10.0f);
}

void PirateLeechEmissionOverlay2D::LateUpdate() {
    if (!source || !emission) return;
    const Ref<Sprite>& shown = source->sprite;
    emission->sprite = shown;
    emission->SetEnabled(source->Enabled() && shown);
    emission->flipX = source->flipX;
    emission->flipY = source->flipY;

    const std::string picture = shown ? shown->name.substr(shown->name.rfind('/') + 1) : "";   // without its folder
    const bool armour = picture.starts_with("Tarcza"), twoLamps = picture.starts_with("Bebech3");
    const bool lit = source->Enabled() && (armour || twoLamps || picture.starts_with("Bebech1"));
    const int lamps = twoLamps ? 2 : 3;
    if (shieldLamps.empty()) return;
    if (!lit) {
        blinkingLamp = -1;
    } else {
        if (shown != laidOutSprite) LayOut(picture);
        laidOutSprite = shown;
        Blink(lamps);
    }
    for (size_t i = 0; i < shieldLamps.size(); ++i) {
        const Ref<SpriteRenderer>& lamp = shieldLamps[i];
        if (!lamp) continue;
        const int pair = static_cast<int>(i) / 2;
        lamp->SetEnabled(lit && pair < lamps);
        const float bright = pair == blinkingLamp ? 0.08f : 1;
        lamp->color = i % 2 ? Color(1, 0.78f, 0.24f, bright) : Color(1, 0.35f, 0.05f, 0.42f * bright);
    }
    emission->color = Color(1, 1, 1, blinkingLamp >= 0 && !armour ? 0.65f : 1);
}

void PirateLeechEmissionOverlay2D::Blink(int lamps) {
    const float now = Time::Now();
    if (blinkingLamp < 0 && now >= nextBlink) {
        blinkingLamp = Random::Range(0, lamps);
        blinkUntil = now + Random::Range(0.08f, 0.24f);
    } else if (blinkingLamp >= 0 && now >= blinkUntil) {
        blinkingLamp = -1;
        nextBlink = now + Random::Range(5.0f, 16.0f);
    }
}

// Every picture has its lamps elsewhere.
void PirateLeechEmissionOverlay2D::LayOut(const std::string& picture) {
    if (shieldLamps.size() != 6) return;
    for (int pair = 0; pair < 3; ++pair) {
        const float p = static_cast<float>(pair);
        Vector2 place, glow, core;
        float turn = 0;
        if (picture.starts_with("Tarcza1")) {
            place = {0.39f, 0.34f - 0.28f * p}, glow = {0.73f, 0.25f}, core = {0.53f, 0.08f};
        } else if (picture.starts_with("Tarcza")) {
            place = {-0.55f + 0.28f * p, 0.58f}, glow = {0.25f, 0.59f}, core = {0.08f, 0.34f};
        } else if (picture.starts_with("Bebech1")) {
            constexpr Vector2 Places[] = {{-1.36f, 0.8f}, {0.3f, 0.2f}, {0, -0.8f}};
            place = Places[pair], glow = {0.82f, 0.31f}, core = {0.53f, 0.13f}, turn = pair == 0 ? -62 : -25;
        } else {
            place = {-0.73f + 0.38f * p, 0.2f}, glow = {0.27f, 1.23f}, core = {0.1f, 0.89f};
        }
        for (size_t i : {size_t(0), size_t(1)}) {
            const Ref<SpriteRenderer>& lamp = shieldLamps[static_cast<size_t>(pair) * 2 + i];
            if (!lamp || !lamp->sprite) continue;
            const Vector2 wanted = i == 0 ? glow : core, size = lamp->sprite->Size();
            lamp->object->SetLocalPosition(place);
            lamp->object->SetLocalRotation(Quaternion::AroundZ(turn));
            lamp->object->SetLocalScale({wanted.x / size.x, wanted.y / size.y, 1});
        }
    }
}
