#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"

class SoundSource;

// A sound as the game asks for it: clips, pitches and limits are the asset's affair. It plays on one of the audio
// service's four pools, flat or at a place in the world; `emitter` is what its voices are remembered under.
class AudioEvent_ : public Asset {
public:
    enum class LimitScope : int { Global = 0, Emitter = 1, Nearby = 2 };

    float CullDistance = 0;       // beyond it a positional play is refused; 0: the service's default
    int Priority = 128;           // 0 is the most important, 256 the least
    float MinInterval = 0;        // s of real time between two plays within the scope
    int MaxSimultaneous = 0;      // voices at once within the scope; 0: no limit
    LimitScope PlaybackLimitScope = LimitScope::Nearby;
    float LimitRadius = 10;

    virtual void PlayTest(Ref<SoundSource> source, float vel) = 0;   // on a source of the caller's own
    virtual void Play(int pool, float vel) = 0;
    virtual void PlayInPoz(Vector3 position, int pool, float vel) = 0;
    virtual void Play(int pool, float vel, Ref<Entity> emitter) { Play(pool, vel); }
    virtual void PlayInPoz(Vector3 position, int pool, float vel, Ref<Entity> emitter) { PlayInPoz(position, pool, vel); }

    // A sound with where and how loud it plays, as part of other components' settings.
    struct AudioEventComposet {
        Ref<AudioEvent_> AudioEvent;
        int Source = 1;
        float Vel = 1;
    };
};
