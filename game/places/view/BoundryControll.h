#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Four walls that nobody sees: they keep the captain within a place.
class BoundryControll : public Component {
public:
    static inline Ref<BoundryControll> instance;
    std::vector<Ref<Object>> BoundrysControll;   // top, bottom, left, right

    void SetBoundry(Vector3 Center, float Top, float Bottom, float Left, float Right);
    void WylaczBoundry();
    static float Sky();   // as high as he gets; Infinity: there are no walls

    void OnCreate();
};
