#pragma once

#include "engine/object/Component.h"

class AudioEvent_;

// A crew member at work turns to the captain who comes by, and says hello.
class CrewGreeting : public Component {
public:
    float distance = 2.6f;
    float pause = 45;             // s until he does it again
    Ref<AudioEvent_> hello;

    void Update();

private:
    float next = 0;
};
