#pragma once

#include "engine/object/Component.h"

// Something that hangs down from its parent, as lightning does from a cloud: it becomes as short as the way to the ground.
// What shots fly through doesn't stop it.
class EndsAtGround : public Component {
public:
    float length = 1;   // of the whole of it, in its parent's units; its place is its middle

    void OnCreate();
    void OnEnable() { Update(); }
    void Update();

private:
    float top = 0;      // in its parent's units
};
