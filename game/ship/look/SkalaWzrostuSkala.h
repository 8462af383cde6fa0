#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Shows how far something has grown by the size of its parts.
class SkalaWzrostuSkala : public Component {
public:
    Vector2 MinMaxSkala{0.1f, 1};       // size of a seed, and full-grown
    std::vector<Ref<Object>> Target;
    float TempSkala = 0;                // what is shown now, 0 to 1

    void SetAnim(float Skala);          // 0 at once, the rest in a moment, also while the game stands still
    void OnUpdate();
};
