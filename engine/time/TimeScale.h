#pragma once

// Slows the game down and back up within a few frames of real time. Only while it moves does it write Time's scale:
// windows that set the scale themselves stay undisturbed.
class TimeScale {
public:
    static void MoveTo(float scale, float speed = 50);   // per second of real time; holds until changed
    static void Reset() { MoveTo(1); }
    static void SetNow(float scale);
    static bool Moving() { return moving; }
    static float Goal();                      // where it is going, or stands
    static void Advance(float realSeconds);   // the engine's side

private:
    static inline float target = 1, speed = 50;
    static inline bool moving = false;
};
