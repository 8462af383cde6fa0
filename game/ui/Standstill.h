#pragma once

// What windows over a run have in common: the run stands nearly still and sounds far away, the captain can't be hurt, and
// no on-screen joystick is in the way.
class Standstill {
public:
    void Begin(float timeScale = 0.005f);
    void End();   // nothing when it had not begun

private:
    bool begun = false, wasImmortal = false;
};
