#include "game/sound/PlaceHum.h"

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "game/sound/AudioManager.h"

DESCRIBE(PlaceHum, clip, volume)

void PlaceHum::OnEnable() {
    if (AudioManager::instance) AudioManager::instance->WlaczAmientSound(clip, volume);
}

// Unless the next place has begun its own.
void PlaceHum::OnDisable() {
    const Ref<AudioManager>& sound = AudioManager::instance;
    if (sound && sound->AmbientSounds && sound->AmbientSounds->clip == clip) sound->WylaczAmbiensSound();
}
