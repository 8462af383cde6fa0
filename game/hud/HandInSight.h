#pragma once

#include <optional>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// A hand that points from below, or from the right where the screen ends too soon.
class HandInSight : public Component {
public:
    void LateUpdate();

private:
    std::optional<Vector2> usual;   // place of its picture
    float height = 0;               // pixels
};
