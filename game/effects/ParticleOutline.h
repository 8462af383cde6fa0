#pragma once

#include "engine/object/Component.h"

class ParticleSystem;

// On a particle system of its own: draws the particles of another one larger and behind them, so that all of them together
// have one outline. Its size, colour and sorting say how thick it is, of what colour, and how far behind.
class ParticleOutline : public Component {
public:
    using Needs = Types<ParticleSystem>;

    Ref<ParticleSystem> around;

    void LateUpdate();
};
