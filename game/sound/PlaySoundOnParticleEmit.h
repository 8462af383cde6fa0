#pragma once

#include "engine/object/Component.h"

class AudioEvent_;
class ParticleSystem;

// A sound for each burst of particles.
class PlaySoundOnParticleEmit : public Component {
public:
    Ref<ParticleSystem> particleSystem;
    Ref<AudioEvent_> AudioTOPlay;
    int SourceID = 1;
    float Vel = 1;
    void OnCreate();
    void Update();

private:
    int lastParticleCount = 0;
};
