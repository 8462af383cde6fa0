/*
 * Provides two independent generators. SeededRandom expands its seed into a table, and each Next
 * replaces one word with the difference of two; Sample and Range scale that result. Random
 * advances a single 64-bit state in Bits, on which its other draws are built. Equal seeds repeat a
 * sequence only if the calls come in the same order, so an added draw shifts those after it.
 */
#include "engine/math/Random.h"

// A subtractive generator of 55 words in wrapping 32-bit arithmetic.
SeededRandom::SeededRandom(int32_t seed) {
    constexpr int32_t Top = 2147483647;
    auto minus = [](int32_t a, int32_t b) { return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b)); };
    // The smallest int has no positive counterpart, so abs would overflow. Seeds 5 and -5 give the
    // same sequence.
    int32_t size = seed == std::numeric_limits<int32_t>::min() ? Top : std::abs(seed);
    int32_t m = minus(161803398, size);
    words[55] = m;
    int32_t k = 1;
    for (size_t i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so this visits places 1 to 54 once each; 55 is already set
        // and 0 stays unused.
        size_t place = 21 * i % 55;
        words[place] = k;
        k = minus(m, k);
        if (k < 0) k += Top;
        m = words[place];
    }
    for (int round = 0; round < 4; ++round) {
        for (size_t i = 1; i < 56; ++i) {
            words[i] = minus(words[i], words[1 + (i + 30) % 55]);
            if (words[i] < 0) words[i] += Top;
        }
    }
}

int32_t SeededRandom::Next() {
    constexpr int32_t Top = 2147483647;
    p = p == 55 ? 1 : p + 1;
    q = q == 55 ? 1 : q + 1;
    int32_t state = words[static_cast<size_t>(p)] - words[static_cast<size_t>(q)];
    // Keeps the result below Top, so Sample stays below 1 and Range can't return `high`.
    if (state == Top) --state;
    if (state < 0) state += Top;
    return words[static_cast<size_t>(p)] = state;
}

double SeededRandom::Sample() { return Next() * (1.0 / 2147483647); }

int SeededRandom::Range(int low, int high) {
    return static_cast<int>(static_cast<int64_t>(Sample() * static_cast<double>(static_cast<int64_t>(high) - low)) + low);
}

void Random::Seed(uint32_t seed) {
    state = seed * 0x9E3779B97F4A7C15ull + 0x853C49E6748FEA9Bull;
    // Bits answers from the state before its step, so the first draw, too plainly tied to the
    // seed, is dropped.
    Bits();
}

uint32_t Random::Bits() {
    uint64_t old = state;
    state = old * 6364136223846793005ull + 1442695040888963407ull;
    auto mixed = static_cast<uint32_t>((old >> 18 ^ old) >> 27);
    auto turn = static_cast<uint32_t>(old >> 59);
    // Rotates right by `turn`; the mask avoids a shift by 32, which is undefined, when turn is 0.
    return mixed >> turn | mixed << (-turn & 31);
}

// 24 bits fit a float exactly, and both 0 and 1 can occur.
float Random::Value() { return static_cast<float>(Bits() >> 8) / 16777215.0f; }

int Random::Range(int low, int high) {
    if (low == high) return low;
    if (low > high) std::swap(low, high);
    uint64_t span = static_cast<uint64_t>(static_cast<int64_t>(high) - low);
    // The upper half of the product scales 32 bits to 0..span - 1, so the larger bound is
    // excluded: bits 0x80000000 with span 6 give 3.
    return static_cast<int>(low + static_cast<int64_t>(Bits() * span >> 32));
}

float Random::Range(float low, float high) { return low + (high - low) * Value(); }

// The square root spreads points evenly by area; without it they would crowd the centre.
Vector2 Random::InUnitCircle() { return Direction(Range(0.0f, 360.0f)) * std::sqrt(Value()); }

Vector3 Random::InUnitSphere() {
    float height = Range(-1.0f, 1.0f);
    Vector2 side = Direction(Range(0.0f, 360.0f)) * std::sqrt(1 - height * height);
    // Even heights give even cover of the sphere's surface, and the cube root does the same for
    // its volume.
    return Vector3(side.x, side.y, height) * std::cbrt(Value());
}
