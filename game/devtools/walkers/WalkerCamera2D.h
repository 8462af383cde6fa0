#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// The lab's camera: glides after its target.
class WalkerCamera2D : public Component {
public:
    Ref<Object> target;
    Vector3 offset{1.8f, 0.8f, -10};
    float smoothing = 5;   // 1/s

    void LateUpdate();
};
