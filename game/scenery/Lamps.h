#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class SpriteRenderer;

// Lamps painted on a sprite glow and flicker: each is an overlay on a rectangle of its pixels, wherever slicing, tiling
// and flipping put that rectangle.
class SpriteEmissionController2D : public Component {
public:
    struct Lamp {
        Ref<SpriteRenderer> overlay;
        Rect pixelRect;                 // from the sprite's lower left corner
        bool weaponWarning = false;     // switched by the game alone

        float remaining = 0;            // s of the period
        float brightness = 0;           // 0 to 1, shown
        bool on = false;                // wanted
        int flickerTransitions = 0;     // left of a burst
    };
    static constexpr int Order = 200;

    Ref<SpriteRenderer> source;
    Vector2 referenceSpritePixels;      // size of the picture the rectangles were measured on; 0: this one's
    std::vector<Lamp> lamps;
    Vector2 offSeconds{0.15f, 0.65f}, onSeconds{2, 6}, flickerSeconds{0.05f, 0.12f};   // from, to
    float flickerChance = 0.3f;         // that a lit period ends in a burst
    float fadeSeconds = 0.04f;          // from dark to bright

    void SetWeaponWarning(int index, bool on);
    void PreviewAll(bool on);
    void AlignAll();
    void Tick(float delta);
    void Apply(Lamp& lamp, float brightness);
    float Next(Vector2 range);
    static float Map(float value, float native, float target, float near, float far);

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    uint32_t Step();
    float Chance();
    uint32_t randomState = 1;
};

// Fades a sprite to another alpha after each pause.
class RandomBlikingLights : public Component {
public:
    Ref<SpriteRenderer> spriteRenderer;
    bool randomMode = true;             // off: between two fixed alphas
    float minBlinkInterval = 0.1f, maxBlinkInterval = 1, minAlpha = 0.2f, maxAlpha = 1;
    float fixedBlinkInterval = 0.5f, fixedAlpha = 0.5f;
    float transitionDuration = 0.5f;    // s

    void OnCreate();
    void OnEnable();

private:
    Routine Blink();
    float originalAlpha = 1;
};
