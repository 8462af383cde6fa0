#pragma once

#include <cstdint>

// The clocks. Game time stands still when the scale is 0; rules that name no clock use it.
class Time {
public:
    static float Now() { return static_cast<float>(now); }   // s of game time since the program started
    static double NowExact() { return now; }
    static float Delta() { return delta; }                   // length of this frame; in a physics step, of that step
    static double RealNow() { return realNow; }              // s since the program started, never scaled
    static float RealDelta() { return realDelta; }
    static int Frame() { return frame; }
    static bool InPhysicsStep() { return inStep; }
    static float LastStep() { return static_cast<float>(lastStep); }   // game time of the last physics step

    static float Scale() { return scale; }
    static void SetScale(float value) { scale = value < 0 ? 0 : value; }
    static float FixedStep() { return fixedStep; }   // s of game time a physics step lasts
    static void SetFixedStep(float seconds);
    static float LargestDelta() { return largestDelta; }   // s of game time; a longer frame counts as this long
    static void SetLargestDelta(float seconds) { largestDelta = seconds; }

    static constexpr float BaseFixedStep = 0.02f, BaseLargestDelta = 0.3333333f;

    // The device's clock: microseconds since 1970 in UTC. Nobody can set it back while the program runs, but tests.
    static int64_t UtcMicroseconds();
    static void SetUtcMicroseconds(int64_t value);   // from now on it advances with real time of the frames

private:
    friend class Engine;
    static void BeginFrame(float realSeconds);
    static bool BeginStep();   // false when no step is due
    static void EndSteps();

    static inline double now = 0, realNow = 0, lastStep = 0, frameNow = 0;
    static inline float delta = 0, realDelta = 0, frameDelta = 0, scale = 1;
    static inline float fixedStep = BaseFixedStep, largestDelta = BaseLargestDelta;
    static inline int frame = 0;
    static inline bool inStep = false;
    static inline int64_t utcOffset = 0;
    static inline bool utcSet = false;
};
