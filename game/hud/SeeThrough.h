#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"

// A corner of the screen through which the fight and the marks below it show.
class SeeThrough : public Component {
public:
    float opacity = 0.35f;   // while the captain, an enemy or a mark is there
    void Update();

    static bool HidesSomebody(const Rect& covered);   // pixels: the captain, an enemy or a mark
};
