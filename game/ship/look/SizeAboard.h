#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// On a figure. Aboard the captain's ship, where the whole ship is in view, people are drawn larger than their bodies are.
// There and on pirate ships they duck below the ceiling while they fly, and keep clear of walls.
class SizeAboard : public Component {
public:
    float scale = 1.74f;
    float height = 4.2f;   // world units from feet to helmet, at that scale

    void OnCreate();
    void OnEnable();
    void LateUpdate();

private:
    Vector3 elsewhere;     // its scale there
    float feet = 0, barElsewhere = 0;
    Vector2 aside, drift;  // from where its body is, and how fast that changes
    bool amongPirates = false;
};
