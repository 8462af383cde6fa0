#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Camera;
class EfektRozw;
class LightSprite;
class MySetColor;
class PirateLeechPart2D;
class SpriteRenderer;

// What is seen and heard while a leech drills: its head grows hot, a light swells at its mouth, the drill climbs. When the
// wall gives way it flashes once.
class PirateLeechBreachCharge2D : public Component {
public:
    Ref<MySetColor> chargeColor;                     // tints the head
    Ref<LightSprite> chargeLight;
    Ref<SpriteRenderer> glow;
    Ref<EfektRozw> chargeSound;                      // has the drill's loop
    Ref<EfektRozw> extraMetalBurst;                  // for each panel that flies off
    Color heatTint{1, 0.25f, 0.025f, 0.82f}, lightTint{1, 0.3f, 0.025f, 0.9f}, glowTint{1, 0.25f, 0.025f, 0.38f};
    float lightIntensity = 3.5f;
    Vector2 chargePitch{0.65f, 1.4f};                // at the beginning, at the end

    bool Charging = false, ChargeLoopPlaying = false;
    float LightWeight = 0;
    int ExtraMetalBursts = 0;

    void Initialize(Ref<PirateLeechPart2D> part);
    void Begin(float seconds);
    void SetProgress(float value);
    void SuspendColor();                             // a hit flashes; the tint begins anew after it
    void Complete();
    void Cancel();
    void PlayExtraMetal(const Ref<EfektRozw>& look, Vector2 point, Vector2 direction);   // with that effect's look, if any

    void LateUpdate();
    void OnDisable() { Cancel(); }

private:
    void Heat();
    void Sound();
    void SetLight(float weight);

    Ref<PirateLeechPart2D> head;
    Vector3 glowScale{1, 1, 1};
    Vector2 lightScale{1, 1};
    float duration = 1, progress = 0, nextAudioAt = 0, flashRemaining = 0;
    bool colorStarted = false, audioRequested = false;
};
