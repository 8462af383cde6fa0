#pragma once

// How fast the game runs. Slow motion moves its own pace; windows hold it back with a TimeHold each. They don't know of
// each other: the slowest counts, and when the last window closes the game goes on at its own pace. Behind windows
// that stay open it soon stands still: nothing may happen to whoever is away for an hour.
class TimeScale {
public:
    // Within a few frames of real time; holds until changed.
    static void MoveTo(float scale, float speed = 50);   // per second of real time
    static void Reset() { MoveTo(1); }
    static void SetNow(float scale);
    static bool Moving() { return moving; }
    static void Advance(float realSeconds);   // the engine's side

private:
    friend class TimeHold;
    static void Apply();
    static inline float own = 1, target = 1, speed = 50;
    static inline bool moving = false;
    static inline float held = 0;   // s of real time, at most until it stands still
};

// Holds the game back from Begin to End, or as long as it lives.
class TimeHold {
public:
    TimeHold() = default;
    TimeHold(const TimeHold&) = delete;
    TimeHold& operator=(const TimeHold&) = delete;
    ~TimeHold() { End(); }

    void Begin(float scale);
    void End();   // nothing when it had not begun

private:
    friend class TimeScale;
    float scale = 1;
};
