#pragma once

#include <vector>

#include "engine/math/Color.h"

class ValueType;

// Colours along a way from 0 to 1. In content: [[0, "#ff8800"], [1, "#ff880000"]], or one colour; { "steps": [...] }
// doesn't blend.
struct Gradient {
    struct ColorKey {
        Color color;   // its alpha plays no part
        float time = 0;
    };
    struct AlphaKey {
        float alpha = 1, time = 0;
    };

    std::vector<ColorKey> colors;   // by time
    std::vector<AlphaKey> alphas;
    bool stepped = false;           // each key's colour holds up to it, without blending

    Gradient() = default;
    Gradient(Color one) : Gradient(one, one) {}   // NOLINT: meant to convert
    Gradient(Color from, Color to) : colors{{from, 0}, {to, 1}}, alphas{{from.a, 0}, {to.a, 1}} {}

    Color At(float time) const;     // white without keys

    static const ValueType& OwnValue();
};
