#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

// Scalar maths with one result on every device. Angles are degrees unless a name says radians.

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegToRad = Pi / 180;
inline constexpr float RadToDeg = 180 / Pi;
inline constexpr float Infinity = std::numeric_limits<float>::infinity();

template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
    return value < low ? low : value > high ? high : value;
}
inline float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }

// Blends; t is clamped to 0..1 except in LerpUnclamped.
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
inline float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }
inline float SmoothStep(float a, float b, float t) {
    t = Clamp01(t);
    return a + (b - a) * (t * t * (3 - 2 * t));
}

// Nearest whole number; halves go to the even neighbour.
inline int RoundToInt(float value) { return static_cast<int>(std::nearbyint(value)); }
inline float Round(float value) { return std::nearbyint(value); }
inline int FloorToInt(float value) { return static_cast<int>(std::floor(value)); }
inline int CeilToInt(float value) { return static_cast<int>(std::ceil(value)); }

inline float Sign(float value) { return value < 0 ? -1.0f : 1.0f; }   // 1 for zero
inline float Repeat(float value, float length) {
    return Clamp(value - std::floor(value / length) * length, 0.0f, length);
}
inline float PingPong(float value, float length) {
    value = Repeat(value, length * 2);
    return length - std::fabs(value - length);
}

// About equal, as far as single precision can tell.
inline bool Approximately(float a, float b) {
    float larger = std::max(std::fabs(a), std::fabs(b));
    return std::fabs(b - a) < std::max(1e-6f * larger, 8 * std::numeric_limits<float>::denorm_min());
}

// Shortest way from one angle to another, in (-180, 180].
inline float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}
inline float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }

// Steps towards the target and lands exactly on it.
inline float MoveTowards(float current, float target, float step) {
    return std::fabs(target - current) <= step ? target : current + Sign(target - current) * step;
}
inline float MoveTowardsAngle(float current, float target, float step) {
    float delta = DeltaAngle(current, target);
    return -step < delta && delta < step ? target : MoveTowards(current, current + delta, step);
}

// Follows a target like a critically damped spring, reaching it in about `time` seconds. `velocity` is the caller's
// state from step to step. Never overshoots.
float SmoothDamp(float current, float target, float& velocity, float time, float dt, float maxSpeed = Infinity);
float SmoothDampAngle(float current, float target, float& velocity, float time, float dt, float maxSpeed = Infinity);

// Smooth gradient noise, about 0 to 1 with mean 0.5, the same on every device.
float PerlinNoise(float x, float y);
