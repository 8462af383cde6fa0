/*
 * Compares the particle count with that of the frame before and plays the sound once when it has
 * grown, from 5 to 8 as from 5 to 6.
 */
#include "game/sound/PlaySoundOnParticleEmit.h"

#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/common/AudioEvent_.h"

DESCRIBE(PlaySoundOnParticleEmit, particleSystem, AudioTOPlay, SourceID, Vel)

void PlaySoundOnParticleEmit::OnCreate() {
    if (!particleSystem) particleSystem = object->Get<ParticleSystem>();
}

void PlaySoundOnParticleEmit::Update() {
    int count = particleSystem->Count();
    if (count > lastParticleCount) AudioTOPlay->Play(SourceID, Vel);
    lastParticleCount = count;
}
