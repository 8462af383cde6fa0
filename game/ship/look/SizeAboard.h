#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// On a figure. Aboard the captain's ship, where the whole ship is in view, people are drawn larger than their bodies are,
// and duck below the ceiling while they fly.
class SizeAboard : public Component {
public:
    float scale = 1.74f;
    float height = 4.2f;   // world units from feet to helmet, at that scale

    void OnCreate();
    void OnEnable();
    void LateUpdate();

private:
    Vector3 elsewhere;     // its scale there
    float feet = 0, lowered = 0, sinking = 0, barElsewhere = 0;
};
