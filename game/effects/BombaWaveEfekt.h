#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Component.h"

class ParticleSystem;
class SpriteRenderer;

// The shock wave of a bomb: a ring that grows and fades, then goes back to the pool "P". It hurts nobody.
class BombaWaveEfekt : public Component {
public:
    float StartSize = 0.1f, EndSize = 3;
    Color StartColor;
    Ref<SpriteRenderer> SpriteR;
    Ref<Object> Kontener;                                 // grows
    float time = 0;                                       // s
    std::vector<Ref<ParticleSystem>> PartToChangeSpeed;   // run as fast as the wave

    void StartEfekt(float StartSize, float EndSize, Color StartColor, float time);
};
