#pragma once

#include <vector>

#include "game/common/AudioEvent_.h"
#include "game/sound/RoomAcousticsProfile.h"

class SoundClip;

struct RangedFloat {
    float minValue = 1, maxValue = 1;
    float Draw() const;   // both ends included
};

// A sound with variants: each play takes one of its clips and a pitch from its range.
class SimpleAudioEvent : public AudioEvent_ {
public:
    std::vector<Ref<SoundClip>> clips;
    RangedFloat pitch;
    float MinDistance = 20, MaxDistance = 500;
    RoomAcousticsSoundType AcousticsSoundType = RoomAcousticsSoundType::Auto;
    // Flat plays step through fixed pitches instead: collecting one thing after the other sounds like a scale.
    bool PiczujSchodkowo = false;
    float PiczujOd = 0.8f;     // the lowest step
    int IleStopni = 5;         // the highest step's number
    float OIlePiczuj = 0.1f;   // from one step to the next

    void PlayTest(Ref<SoundSource> source, float vel) override;
    void Play(int pool, float vel) override { Play(pool, vel, nullptr); }
    void PlayInPoz(Vector3 position, int pool, float vel) override { PlayInPoz(position, pool, vel, nullptr); }
    void Play(int pool, float vel, Ref<Entity> emitter) override;
    void PlayInPoz(Vector3 position, int pool, float vel, Ref<Entity> emitter) override;

    // The audio service's answer to a play that it admits. `sourceDepth` is the z at which distances count in the plane.
    void PlayAccepted(SoundSource& source, Ref<SoundClip> clip, Vector3 position, bool positional, float velocity, float sourceDepth);
    float Next2DPitch();

private:
    int PiczIndex = 0;
};
