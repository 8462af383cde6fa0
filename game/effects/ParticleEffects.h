#pragma once

#include <unordered_map>
#include <vector>

#include "engine/animation/Feedback.h"
#include "engine/math/Color.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"

class Camera;
class ParticleEffect;
class ParticleSystem;

// One particle system of an effect and how many particles a burst has.
struct ParticleEmitter {
    Ref<ParticleSystem> particleSystem;
    int minParticles = 0, maxParticles = 0;

    void EmitParticles(Vector2 position) const;   // with the system's shape applied there
    void SetSizeOfEmiter(float size) const;
    void SetEffectColor(Color color) const;
    void SetRotationoEulerAnglesfEmiter(Vector3 degrees) const;
};
using ParticleEffectEmitter = ParticleEmitter;

// A burst made of the particle systems on its object and below. The one object serves all bursts of its kind at once.
// What the last caller set (size, colour, direction) stays for the next one.
class ParticleEffectManager : public Component {
public:
    std::vector<ParticleEmitter> emitters;   // none: found by themselves
    int MinParticles = 1;                    // of systems that say no number

    void PlayEffect(Vector2 position);
    void SetSizeOfParticles(float size);
    void SetColorParticles(Color color);
    void SetRotEulerAnglesfEmiter(Vector3 degrees);
    void InitializeEmitters();
    void OnCreate();
};

class ParticleEffect : public ParticleEffectManager {
public:
    bool optimizeNoiseOnMobile = true;
    bool managerEmissionOnly = false;        // shows only what is asked for

    float VisualEmissionScale() const;       // the largest scale of its systems, at least 1
    void GenerateParticles() { PlayEffect({}); }
    void ApplyMobileNoiseQuality();
    void OnCreate();
};

// The key under which the library keeps an effect.
class VFXEffectAsset : public Asset {
public:
    Ref<ParticleEffect> particleEffect;      // template
};

// The library of visual effects: one live instance of each. Bursts far outside an orthographic view are left out.
class VFXManager : public Component {
public:
    static inline Ref<VFXManager> Instance;

    std::vector<Ref<VFXEffectAsset>> vfxEffects;   // made at once
    std::unordered_map<Ref<VFXEffectAsset>, Ref<ParticleEffect>> vfxDictionary;
    bool cullDistantVisualEmissions = true;
    float visualEmissionViewportMargin = 0.5f;     // in views
    float visualEmissionWorldMargin = 40;          // world units, times the effect's scale

    void PlayAtPosition(Ref<VFXEffectAsset> effectAsset, Vector3 position);
    void PlayAndChangeSize(Ref<VFXEffectAsset> effectAsset, Vector3 position, float size);
    void PlayAndChangeColor(Ref<VFXEffectAsset> effectAsset, Vector3 position, Color color);
    void PlayInDirection(Ref<VFXEffectAsset> effectAsset, Vector3 position, Vector3 direction);
    void PlayInDirectionAndChangeColor(Ref<VFXEffectAsset> effectAsset, Vector3 position, Color color, Vector3 direction);
    bool GetEffectInstance(Ref<VFXEffectAsset> effectAsset, Ref<ParticleEffect>& instance) const;
    bool ShouldEmitVisualEffect(Ref<VFXEffectAsset> effectAsset, Vector3 position, float requestedScale = 0);
    void Test(int index);

    void OnCreate();

private:
    Ref<ParticleEffect> Ready(Ref<VFXEffectAsset> effectAsset, Vector3 position, float requestedScale = 0);
    void InicjacjaEfektu(Ref<VFXEffectAsset> effectAsset);
};

// Plays an effect of the library as a step of a feedback sequence.
class VFXManagerFeedback : public FeedbackStep {
public:
    enum class VFXPlayMode { PlaySimple = 0, PlayWithSize = 1, PlayWithColor = 2, PlayWithColorAndDirection = 3, PlayInDirection = 4 };

    Ref<VFXEffectAsset> VFXName;
    VFXPlayMode Mode = VFXPlayMode::PlaySimple;
    Ref<Object> TargetObjectForRot;   // its x axis is the direction
    float Size = 1;
    Color Color_;
    Vector3 Direction{1, 0, 0};

    void Play(Vector3 position, float intensity) override;
};

// Whether a point of a view is worth an effect: within the view and its margins. `effectScale` widens the world margin.
bool IsInsideVisualEmissionViewport(float x, float y, float halfHeight, float aspect, float viewportMargin, float worldMargin, float effectScale);
