#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"

class MyFunction;

// A little cloud that likes the captain. It drifts above whoever comes near him, and lets lightning down.
class TameCloud : public Component, public Listed<TameCloud> {
public:
    Ref<::MyFunction> MyFunction;
    Ref<Object> Bolt;                 // what hurts; off but for a moment
    float Range = 11, Above = 4.6f;   // world units: from him to its target, from there up to it
    float Pause = 1.3f;               // s between two strokes

    void OnEnable();
    void Update();

private:
    Ref<Object> Target(Vector2 captain) const;
    float rest = 0;                   // s until it may strike
    float aside = 0;                  // world units: room for those that came before it
};
