#pragma once

// Windows that stop or slow the game. Several may do so at once and end in any order: the slowest counts, and the scale
// from before the first one returns with the last.
class TimeHolds {
public:
    static void Begin(const void* who, float scale);
    static void End(const void* who);
    static void Forget();   // another scene begins with a scale of its own
};
