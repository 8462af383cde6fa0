#pragma once

#include "engine/object/Component.h"

class SoundMixer;

// Turns the player's volume settings into levels of the mixers.
class AudioMixerManager : public Component {
public:
    static inline Ref<AudioMixerManager> instance;   // the last one made

    Ref<SoundMixer> audioMixer1, audioMixer2;        // either may be missing
    float musicVolume = 1, sfxVolume = 1;            // as applied: 0.001 to 1

    void UpdateMusicVolume(float sfx, float Music);

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void Start();

private:
    void ApplySettings();
};
