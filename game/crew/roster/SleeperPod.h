#pragma once

#include <string>

#include "engine/object/Component.h"

class AudioEvent_;
class Skeleton;

// A pod with a sleeper. Whoever wakes him wins a member for the crew, who flies aboard by himself. Each is found once.
class SleeperPod : public Component {
public:
    std::string room;              // where he will work
    std::string thanks;            // term
    Ref<Object> glass;
    Ref<Skeleton> sleeper;
    Ref<AudioEvent_> voice;

    void WakeUp();
    void Start();
};
