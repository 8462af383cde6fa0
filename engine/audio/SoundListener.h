#pragma once

#include "engine/object/Component.h"

// The ears of the player. The first enabled one counts.
class SoundListener : public Component {
public:
    static Ref<SoundListener> Current();   // there may be none

    void OnEnable();
    void OnDisable();
};
