#include "game/sound/PlaceHum.h"

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "game/sound/AudioManager.h"

DESCRIBE(PlaceHum, clip, volume)

static Ref<PlaceHum> latest;   // two places are there for a moment when the scene changes

void PlaceHum::OnEnable() {
    latest = this;
    if (AudioManager::instance) AudioManager::instance->WlaczAmientSound(clip, volume);
}

void PlaceHum::Become(Ref<SoundClip> clip) {
    if (!latest) return;
    latest->clip = clip;
    if (AudioManager::instance) AudioManager::instance->WlaczAmientSound(clip, latest->volume);
}

void PlaceHum::OnDisable() {
    if (latest == this && AudioManager::instance) AudioManager::instance->WylaczAmbiensSound();
}

// The place before may have had the same hum, and taken it along.
void PlaceHum::Update() {
    const Ref<AudioManager>& sound = AudioManager::instance;
    if (latest == this && sound && !sound->AmbientSounds->Playing()) sound->PlayNewAmbientSound(clip, volume);
}
