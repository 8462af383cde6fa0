#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class Picture;

// A corner of the screen through which the fight and the marks below it show.
class SeeThrough : public Component {
public:
    float opacity = 0.35f;   // while the captain, an enemy, a mark or a sign is there
    Ref<Picture> plate;      // only this one fades: what stands on it is read all the time
    bool onlyWay = false;    // not for whom he meets: only for him and where he has to go
    void Update();

    // All in pixels.
    static bool HidesSomebody(const Rect& covered);   // the captain, his lander, an enemy, a mark or a sign
    static bool HidesSign(const Rect& covered);
    static bool HidesFinds(const Rect& covered);      // what he could pick up
};

// A sign in the ground that has to be read, also below a button.
class SeenBelowButtons : public Component {
public:
    static constexpr float BoardSize = 1.5f;   // world units from its middle
    static inline std::vector<Ref<Object>> shown;
    static Vector3 BoardOf(Object& sign) { return sign.Position() + Vector3(0, 4.1f); }
    void OnEnable() { shown.push_back(object); }
    void OnDisable() { std::erase(shown, Ref<Object>(object)); }
};
