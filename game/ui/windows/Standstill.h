#pragma once

#include "engine/time/TimeScale.h"

// Some window holds the game: keys and clicks aren't meant for what lies behind it.
bool BehindAWindow();

// What windows over a run have in common: the run stands nearly still and sounds far away, the captain can't be hurt, and
// no on-screen joystick is in the way. Several may be open and close in any order: with the last one all is as before.
class Standstill {
public:
    ~Standstill() { End(); }
    void Begin(float timeScale = 0.005f);
    void End();   // nothing when it had not begun

private:
    TimeHold hold;
    bool begun = false;
};
