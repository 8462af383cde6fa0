#pragma once

#include "engine/object/Component.h"

// Shows the one of its pictures that fits how the player steers.
class ControlHint : public Component {
public:
    Ref<Object> keyboard, gamepad, screenJoystick, finger;
    bool whileSelected = false;   // only while the control around it is
    void OnEnable() { Update(); }
    void Update();
};
