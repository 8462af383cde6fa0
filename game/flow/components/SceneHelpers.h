#pragma once

#include "engine/object/Component.h"

// Keeps its own angle, whatever its parents do.
class noRot : public Component {
public:
    float RotOffsetZ = 0;   // degrees
    void LateUpdate();
};

// Plays a feedback sequence once, a frame after the scene has begun.
class OnEnableWlaczFeedbackPlayer : public Component {
public:
    Ref<Object> Target;   // carries the player
    void Start();
};
