#pragma once

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"

class EfektRozw;

// Shakes something harder and harder, squeezes it, then lets it go.
class Launching_Efekt : public Component {
public:
    float initialIntensity = 1, intensityIncrease = 0.5f;   // world units, more each second
    Ref<Object> target;
    float ShakeDuration = 1;              // s
    Ref<Object> ObjektDoWlaczenia;        // switched on at the end
    Ref<EfektRozw> EfektNaWlaczenie;      // fired at the end
    float AnimToScale = 0.7f;             // squeezed to

    void StartLauching();
    void EndShake();
    void OnCreate();
    void OnEnable() { StartLauching(); }
    void OnDisable();

private:
    Routine Shake();
    Vector3 OryginalScale, originalPosition;
    float currentIntensity = 0;
    bool shaking = false;
    Tween tween;
};
