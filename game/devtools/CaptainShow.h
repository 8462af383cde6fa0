#pragma once

#include <vector>

#include "engine/object/Component.h"

class CameraRig;

// The camera follows the captain, and arrows tell where something lies for him.
class CaptainShow : public Component {
public:
    Ref<Object> captain;
    Ref<CameraRig> camera;
    std::vector<Ref<Object>> finds;
    Ref<Object> arrow;   // template
    void Start();
};
