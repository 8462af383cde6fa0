/*
 * Plays bursts of particles at a point, each effect from one reused instance. A call reaches the
 * library directly or through the feedback step; Ready drops a burst too far outside the view,
 * makes the instance if there is none yet and hands it back. Size, colour or angles then go
 * through the emitters to the particle systems, and PlayEffect comes last, so that the burst goes
 * out with them. The emitter list is filled in OnCreate from the systems found, unless it already
 * has entries.
 */
#include "game/effects/ParticleEffects.h"

#include <climits>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "game/common/MyFunction.h"

DESCRIBE(ParticleEmitter, particleSystem, minParticles, maxParticles)
DESCRIBE(ParticleEffectManager, emitters, MinParticles)
DESCRIBE_FROM(ParticleEffect, ParticleEffectManager, optimizeNoiseOnMobile, managerEmissionOnly, GenerateParticles)
DESCRIBE(VFXEffectAsset, particleEffect)
DESCRIBE(VFXManager, vfxEffects, cullDistantVisualEmissions, visualEmissionViewportMargin, visualEmissionWorldMargin, Test)
DESCRIBE_ENUM(VFXManagerFeedback::VFXPlayMode, PlaySimple, PlayWithSize, PlayWithColor, PlayWithColorAndDirection, PlayInDirection)
DESCRIBE_FROM(VFXManagerFeedback, FeedbackStep, VFXName, Mode, TargetObjectForRot, Size, Color_, Direction)

// --- One system

void ParticleEmitter::EmitParticles(Vector2 position) const {
    if (particleSystem) particleSystem->EmitAt(position, Random::Range(minParticles, maxParticles + 1));
}
void ParticleEmitter::SetSizeOfEmiter(float size) const {
    if (particleSystem) particleSystem->object->SetLocalScale(size);
}
void ParticleEmitter::SetEffectColor(Color color) const {
    if (particleSystem) particleSystem->startColor = color;
}
void ParticleEmitter::SetRotationoEulerAnglesfEmiter(Vector3 degrees) const {
    if (particleSystem) particleSystem->object->SetEulerAngles(degrees);
}

// --- An effect

void ParticleEffectManager::OnCreate() {
    // They wait until somebody wants them, parts of the effect too.
    for (const Ref<ParticleSystem>& system : object->GetAllBelow<ParticleSystem>()) system->playWhenActivated = false;
    if (emitters.empty()) InitializeEmitters();
}

// Gives each system a fixed number, the same for both ends. The upper count of its first burst
// wins, cut to a whole number: 12.7 gives 12. MinParticles stands in where there is no burst at
// all, so a burst of 0 stays 0.
void ParticleEffectManager::InitializeEmitters() {
    emitters.clear();
    for (const Ref<ParticleSystem>& system : object->GetAllBelow<ParticleSystem>()) {
        int count = MinParticles;
        if (!system->emission.bursts.empty()) {
            float burst = system->emission.bursts[0].count.high;
            // Converting an infinite or NaN float to int is undefined in C++, so those get a fixed
            // value.
            count = std::isfinite(burst) ? static_cast<int>(burst) : INT_MIN;
        }
        emitters.push_back({system, count, count});
    }
}

void ParticleEffectManager::PlayEffect(Vector2 position) {
    for (const ParticleEmitter& emitter : emitters) emitter.EmitParticles(position);
}
void ParticleEffectManager::SetSizeOfParticles(float size) {
    for (const ParticleEmitter& emitter : emitters) emitter.SetSizeOfEmiter(size);
}
void ParticleEffectManager::SetColorParticles(Color color) {
    for (const ParticleEmitter& emitter : emitters) emitter.SetEffectColor(color);
}
void ParticleEffectManager::SetRotEulerAnglesfEmiter(Vector3 degrees) {
    for (const ParticleEmitter& emitter : emitters) emitter.SetRotationoEulerAnglesfEmiter(degrees);
}

void ParticleEffect::OnCreate() {
    // The base goes first: both steps below walk the emitter list that it fills.
    ParticleEffectManager::OnCreate();
    if (managerEmissionOnly) {
        for (const ParticleEmitter& emitter : emitters) {
            if (!emitter.particleSystem) continue;
            // With its own emission off, the system runs without bringing out particles by itself;
            // PlayEffect adds them.
            emitter.particleSystem->emission.on = false;
            emitter.particleSystem->Stop(false, true);
            emitter.particleSystem->Play(false);
        }
    }
    ApplyMobileNoiseQuality();
}

// Lowers High to Medium and leaves other settings as they are, so a second call changes nothing.
void ParticleEffect::ApplyMobileNoiseQuality() {
    if (!optimizeNoiseOnMobile || !Engine::IsPhone()) return;
    using Quality = ParticleSystem::Noise::Quality;
    for (const ParticleEmitter& emitter : emitters) {
        if (!emitter.particleSystem) continue;
        auto& noise = emitter.particleSystem->noise;
        if (noise.on && noise.quality == Quality::High) noise.quality = Quality::Medium;
    }
}

float ParticleEffect::VisualEmissionScale() const {
    float scale = 1;
    for (const ParticleEmitter& emitter : emitters) {
        if (!emitter.particleSystem) continue;
        Vector3 own = emitter.particleSystem->object->WorldScale();
        // Mirrored systems have a negative scale, hence the absolute values; z does not count.
        // Scales (-3, 2, 9) and (0.5, 0.5, 1) give 3.
        scale = std::max({scale, std::fabs(own.x), std::fabs(own.y)});
    }
    return scale;
}

// --- The library

bool IsInsideVisualEmissionViewport(float x, float y, float halfHeight, float aspect, float viewportMargin, float worldMargin, float effectScale) {
    // Without a usable view size the effect is let through. The negated tests catch NaN too and
    // keep zero out of the divisions below.
    if (!(halfHeight > 0) || !(aspect > 0)) return true;
    float margin = std::max(viewportMargin, 0.0f), world = std::max(worldMargin, 0.0f) * std::max(std::fabs(effectScale), 1.0f);
    // The view is 1 by 1 here and 2 * halfHeight units tall in the world. With halfHeight 10,
    // aspect 2, margins 0.5 and 40 and scale 1, marginY is 0.5 + 40 / 20 = 2.5 and marginX 0.5 +
    // 40 / 40 = 1.5, so x may run from -1.5 to 2.5.
    float marginY = margin + world / (2 * halfHeight), marginX = margin + world / (2 * halfHeight * aspect);
    return x >= -marginX && x <= 1 + marginX && y >= -marginY && y <= 1 + marginY;
}

void VFXManager::OnCreate() {
    Instance = this;
    vfxDictionary.clear();
    for (const Ref<VFXEffectAsset>& effect : vfxEffects) InicjacjaEfektu(effect);
}

// A missing template or a key already present leaves the library as it is, so Ready can call this
// before each use.
void VFXManager::InicjacjaEfektu(Ref<VFXEffectAsset> effectAsset) {
    if (!effectAsset || !effectAsset->particleEffect || vfxDictionary.contains(effectAsset)) return;
    Ref<Object> made = Copy(effectAsset->particleEffect->object, object->Position());
    made->SetParent(object);
    vfxDictionary[effectAsset] = made->Get<ParticleEffect>();
}

// Writes instance in either case, null for an unknown key; the result says whether it can be used.
bool VFXManager::GetEffectInstance(Ref<VFXEffectAsset> effectAsset, Ref<ParticleEffect>& instance) const {
    auto found = vfxDictionary.find(effectAsset);
    instance = found == vfxDictionary.end() ? nullptr : found->second;
    return instance.Alive();
}

bool VFXManager::ShouldEmitVisualEffect(Ref<VFXEffectAsset> effectAsset, Vector3 position, float requestedScale) {
    if (!effectAsset) return false;
    if (!cullDistantVisualEmissions) return true;
    Ref<MyFunction> blackboard = MyFunction::Shared();
    Ref<Camera> camera = blackboard ? blackboard->WorldCamera() : nullptr;
    // The main camera stands in when the world camera is missing or switched off. The test needs
    // halfHeight, so views that are not orthographic let everything through.
    if (!camera || !camera->ActiveAndEnabled()) camera = Camera::Main();
    if (!camera || camera->kind != Camera::Kind::Orthographic) return true;
    float scale = requestedScale;
    // Zero means that the caller sets no size. The live instance is measured, as an earlier caller
    // may have resized it; before it exists, the template is.
    if (scale == 0) {
        Ref<ParticleEffect> instance;
        if (!GetEffectInstance(effectAsset, instance)) instance = effectAsset->particleEffect;
        scale = instance ? instance->VisualEmissionScale() : 1;
    }
    Vector3 at = camera->WorldToViewport({position.x, position.y, 0});
    return IsInsideVisualEmissionViewport(at.x, at.y, camera->halfHeight, camera->Aspect(), visualEmissionViewportMargin, visualEmissionWorldMargin, scale);
}

// The instance to play, made at first use; none when it is not to be seen or there is none.
Ref<ParticleEffect> VFXManager::Ready(Ref<VFXEffectAsset> effectAsset, Vector3 position, float requestedScale) {
    // The view is tested first, so a burst out of sight causes no copy to be made. A null asset
    // ends here too, which is why its name can be read in the warning.
    if (!ShouldEmitVisualEffect(effectAsset, position, requestedScale)) return nullptr;
    InicjacjaEfektu(effectAsset);
    Ref<ParticleEffect> instance;
    if (!GetEffectInstance(effectAsset, instance)) Log::Warning("VFX Effect '" + effectAsset->name + "' not found!", this);
    return instance;
}

void VFXManager::PlayAtPosition(Ref<VFXEffectAsset> effectAsset, Vector3 position) {
    if (Ref<ParticleEffect> effect = Ready(effectAsset, position)) effect->PlayEffect(position);
}

void VFXManager::PlayAndChangeSize(Ref<VFXEffectAsset> effectAsset, Vector3 position, float size) {
    // The new size goes along for the view test, since the instance still has the last caller's.
    // If the burst is dropped, that old size stays.
    Ref<ParticleEffect> effect = Ready(effectAsset, position, size);
    if (!effect) return;
    effect->SetSizeOfParticles(size);
    effect->PlayEffect(position);
}

void VFXManager::PlayAndChangeColor(Ref<VFXEffectAsset> effectAsset, Vector3 position, Color color) {
    Ref<ParticleEffect> effect = Ready(effectAsset, position);
    if (!effect) return;
    effect->SetColorParticles(color);
    effect->PlayEffect(position);
}

// Takes x and y from the effect's object and z from the direction, then gives all emitters the
// same angles.
static void TurnTo(ParticleEffect& effect, Vector3 direction) {
    Vector3 angles = effect.object->EulerAngles();
    effect.SetRotEulerAnglesfEmiter({angles.x, angles.y, AngleOf(direction)});
}

void VFXManager::PlayInDirection(Ref<VFXEffectAsset> effectAsset, Vector3 position, Vector3 direction) {
    Ref<ParticleEffect> effect = Ready(effectAsset, position);
    if (!effect) return;
    TurnTo(*effect, direction);
    effect->PlayEffect(position);
}

void VFXManager::PlayInDirectionAndChangeColor(Ref<VFXEffectAsset> effectAsset, Vector3 position, Color color, Vector3 direction) {
    Ref<ParticleEffect> effect = Ready(effectAsset, position);
    if (!effect) return;
    TurnTo(*effect, direction);
    effect->SetColorParticles(color);
    effect->PlayEffect(position);
}

void VFXManager::Test(int index) {
    if (index >= 0 && index < static_cast<int>(vfxEffects.size())) PlayAtPosition(vfxEffects[static_cast<size_t>(index)], {});
}

void VFXManagerFeedback::Play(Vector3 position, float) {
    if (!active || !VFXManager::Instance) return;
    VFXManager& library = *VFXManager::Instance;
    bool directed = Mode == VFXPlayMode::PlayWithColorAndDirection || Mode == VFXPlayMode::PlayInDirection;
    // Both directed modes read TargetObjectForRot below; the other three work without it.
    if (directed && !TargetObjectForRot) {
        Log::Warning("The object whose rotation gives the effect's direction is not assigned", this);
        return;
    }
    switch (Mode) {
        case VFXPlayMode::PlaySimple: return library.PlayAtPosition(VFXName, position);
        case VFXPlayMode::PlayWithSize: return library.PlayAndChangeSize(VFXName, position, Size);
        case VFXPlayMode::PlayWithColor: return library.PlayAndChangeColor(VFXName, position, Color_);
        case VFXPlayMode::PlayWithColorAndDirection: return library.PlayInDirectionAndChangeColor(VFXName, position, Color_, TargetObjectForRot->Right());
        case VFXPlayMode::PlayInDirection: return library.PlayInDirection(VFXName, position, TargetObjectForRot->Right());
    }
}
