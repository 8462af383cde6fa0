#pragma once

#include <vector>

#include "engine/math/Math.h"

class ValueType;

// A smooth line through authored points. In content: [[time, value], ...] or [[time, value, slopeIn, slopeOut], ...];
// points without slopes are joined smoothly.
struct Curve {
    struct Key {
        float time = 0, value = 0, slopeIn = 0, slopeOut = 0;
    };
    enum class Wrap : uint8_t { Hold, Loop, PingPong };

    std::vector<Key> keys;   // by time
    Wrap wrap = Wrap::Hold;

    Curve() = default;
    Curve(std::initializer_list<Key> keys) : keys(keys) {}
    static Curve Constant(float value) { return {{0, value}}; }
    static Curve Line(float t0, float v0, float t1, float v1);
    static Curve Smooth(float t0, float v0, float t1, float v1);   // flat at both ends

    float At(float time) const;   // 0 without keys
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
    void Smoothen();              // slopes from the neighbours

    static const ValueType& OwnValue();
};

// The standard eases, and one gentle curve as the default everywhere.
enum class Ease : uint8_t {
    Default, Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack,
    InBounce, OutBounce, InOutBounce
};

// t from 0 to 1. `overshoot` shapes the back eases.
float Eased(Ease ease, float t, float overshoot = 1.70158f);
