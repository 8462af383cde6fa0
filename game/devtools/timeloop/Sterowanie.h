#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

struct Gesture;

namespace PlayerSkrypt {

class Player;
class PlayerPhysics;
class Trajectory;

// Steers the hero by one finger. Drawn, it aims a jump while time nearly stands still; on a wall a short way up or down
// climbs or slides. A tap on the ground starts and stops him.
class Sterowanie : public Component {
public:
    Ref<Player> PlayerSkr;
    Ref<PlayerPhysics> PlayerPhysSkr;
    Ref<Trajectory> TrajectorySkr;     // on an object of its own, there while he aims
    float ForceJump = 20;              // the fastest he aims, units/s
    bool Celuje = false;               // a finger is down
    bool ReadyToJump = false;          // and was drawn away from where it came down

    void OnEnable();
    void OnDisable();

private:
    void OnTouchStarted(const Gesture& gesture);
    void OnTouchHeld(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    void EndAiming();
    void Skok();

    Vector2 RealStartPoz, drawn;       // pixels
};

}
