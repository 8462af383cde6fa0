#pragma once

#include <vector>

#include "engine/audio/Mixing.h"
#include "engine/audio/SoundClip.h"
#include "engine/object/Component.h"

class MixerGroup;

// Something that sounds: flat, or from where its object stands.
class SoundSource : public Component {
public:
    Ref<SoundClip> clip;
    float volume = 1;                // 0 to 1
    float pitch = 1;                 // also its speed
    bool loop = false;
    int priority = 128;              // 0 is the most important, 256 the least
    float positional = 0;            // 0: flat, 1: louder and quieter by distance, left and right by place
    float minDistance = 1;           // in the plane; full volume up to here, from there on minDistance / distance
    float maxDistance = 500;         // ... until here
    Ref<MixerGroup> group;
    float reverbMix = 1;             // how much of it the reverb zone answers
    bool bypassReverb = false;
    bool playOnEnable = true;
    bool ignoresPause = false;       // plays on while everything else is paused

    void Play();                     // from the start, or on from where it was paused
    void Pause();
    void Resume();
    void Stop();
    void PlayOnce(Ref<SoundClip> clip, float volume = 1);   // over whatever it plays

    bool Playing() const { return waits || (voice && !paused); }
    float Time() const;              // seconds into its clip
    void SetTime(float seconds);

    void OnEnable();
    void OnDisable();

    // Tells the mixer how all of them sound now; once a frame.
    static void UpdateAll();

private:
    struct Extra {                   // sounds played over its own
        Mixing::VoiceId voice;
        float volume;
    };

    bool Begin();
    void Follow();
    VoiceSettings Settings(float ownVolume) const;

    Mixing::VoiceId voice = 0;
    std::vector<Extra> extras;
    std::vector<std::pair<Ref<SoundClip>, float>> waitingExtras;
    Ref<SoundClip> playing;          // what `voice` plays
    double startAt = 0;
    bool waits = false;              // for its clip to load
    bool paused = false;
    bool listed = false;
};
