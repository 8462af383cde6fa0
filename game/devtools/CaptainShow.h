#pragma once

#include "engine/object/Component.h"

class CameraRig;

// The camera follows the captain.
class CaptainShow : public Component {
public:
    Ref<Object> captain;
    Ref<CameraRig> camera;
    void Start();
};
