#pragma once

#include <array>
#include <cstdint>

#include "engine/math/Vector.h"

// Random numbers that a seed repeats on every device: what is generated from a saved seed draws from one of these, made
// afresh for each use. A draw is spent even when the range is empty.
class SeededRandom {
public:
    explicit SeededRandom(int32_t seed);

    int32_t Next();                          // 0 to 2147483646
    double Sample();                         // [0, 1)
    int Range(int low, int high);            // [low, high); low when both are equal
    float Range(float low, float high) { return low + static_cast<float>(Sample()) * (high - low); }

private:
    std::array<int32_t, 56> words{};
    int p = 0, q = 21;
};

// The one generator behind all chance in play. Its state runs on across callers.
class Random {
public:
    static void Seed(uint32_t seed);
    static uint32_t Bits();
    static float Value();                        // [0, 1]
    static int Range(int low, int high);         // [low, high); low when both are equal
    static float Range(float low, float high);   // [low, high]
    template <class List>
    static const auto& Of(const List& items) { return items[static_cast<size_t>(Range(0, static_cast<int>(items.size())))]; }   // one of at least one
    static Vector2 InUnitCircle();               // evenly in the disc
    static Vector3 InUnitSphere();

private:
    static inline uint64_t state = 0x853C49E6748FEA9Bull;
};
