#pragma once

#include "engine/object/Component.h"

class SoundClip;

// The hum of a place. The one of the place before fades out for it.
class PlaceHum : public Component {
public:
    Ref<SoundClip> clip;
    float volume = 0.6f;

    // The place that is there sounds like this from now on.
    static void Become(Ref<SoundClip> clip);

    void OnEnable();
    void OnDisable();
    void Update();
};
