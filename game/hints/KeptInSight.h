#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "engine/object/Object.h"

// Something in the world that must be seen: messages and arrows keep off it, and so do buttons, which fade above it, if it
// `fadesButtons`.
class KeptInSight : public Component, public Listed<KeptInSight> {
public:
    float above = 0, size = 1;   // world units: from its foot to its middle, and from there to its edge
    bool fadesButtons = false;   // a sign that has to be read, or a rare find

    Vector3 Middle() const { return object->Position() + Vector3(0, above); }
    Rect Area() const;           // pixels
    static std::vector<Rect> Areas(bool all = true);   // else only of what fades buttons
};
