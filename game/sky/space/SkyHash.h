#pragma once

#include <cstdint>

#include "engine/math/Math.h"

// What stands on an endless grid follows from its cell alone: who comes back finds the same.
namespace SkyHash {

constexpr uint32_t Mix(uint32_t v) {
    v ^= v >> 16;
    v *= 0x7FEB352Du;
    v ^= v >> 15;
    v *= 0x846CA68Bu;
    return v ^ v >> 16;
}
constexpr uint32_t OfCell(int x, int y, uint32_t kind) { return Mix(static_cast<uint32_t>(x) * 0x8DA6B343u ^ static_cast<uint32_t>(y) * 0xD8163841u ^ kind); }
constexpr float Random01(uint32_t v) { return static_cast<float>(v >> 8) / 16777216.0f; }

inline int FirstMultiple(int from, int stride) { return CeilToInt(static_cast<float>(from) / static_cast<float>(stride)) * stride; }

}
