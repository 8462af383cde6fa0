#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Picture;

// A corner of the screen through which the fight and the marks below it show.
class SeeThrough : public Component {
public:
    float opacity = 0.35f;   // while the captain, an enemy, a mark or a sign is there
    Ref<Picture> plate;      // only this one fades: what stands on it is read, unless it hides a sign or a rare find while nobody attacks
    void Update();

    // All in pixels.
    static bool HidesSomebody(const Rect& covered);   // the captain, his lander, an enemy, a mark or what has to be seen
    static bool HidesFinds(const Rect& covered);      // what he could pick up
};
