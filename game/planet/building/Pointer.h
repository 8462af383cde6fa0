#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

struct Gesture;

// What the player drags about with one finger while he looks for a place to build; the view follows when he lets go. The
// stick that looks about moves it, too, and takes the view along.
class Pointer : public Component {
public:
    void OnEnable();
    void Update();
    void OnDisable();
    bool Held() const { return finger >= 0; }

private:
    void TouchStarted(const Gesture& touch);
    void TouchHeld(const Gesture& touch);
    void TouchEnded(const Gesture& touch);
    static Vector3 UnderFinger(const Gesture& touch);
    Vector3 fingerStart, start;   // on the plane of the world
    int finger = -1;              // that drags it
};
