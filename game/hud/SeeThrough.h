#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Picture;

// A corner of the screen through which the fight and the marks below it show.
class SeeThrough : public Component {
public:
    float opacity = 0.35f;   // while the captain, an enemy, a mark or a sign is there
    Ref<Picture> plate;      // only this one fades: what stands on it is read, unless it hides a sign or a rare find while nobody attacks
    bool onlyWay = false;    // not for whom he meets: only for him and where he has to go
    void Update();

    // All in pixels.
    static bool HidesSomebody(const Rect& covered);   // the captain, his lander, an enemy, a mark or what has to be seen
    static bool HidesFinds(const Rect& covered);      // what he could pick up
};

// A sign that has to be read, or a rare find, also below a button: all that stands on it fades, too.
class SeenBelowButtons : public Component {
public:
    static inline std::vector<Ref<SeenBelowButtons>> shown;
    float above = 0, size = 1;   // world units: from its foot to its middle, and from there to its edge
    Vector3 Middle() const { return object->Position() + Vector3(0, above); }
    void OnEnable() { shown.push_back(this); }
    void OnDisable() { std::erase(shown, Ref<SeenBelowButtons>(this)); }
};
