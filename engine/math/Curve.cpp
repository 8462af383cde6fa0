/*
 * Evaluates keyed curves and easing functions, and carries curves to and from JSON. Curve::At
 * first folds the time into the key range according to the wrap mode, then blends the two
 * surrounding keys as a cubic that depends on their slopes. Those slopes come from the content
 * itself or from Smoothen, which CurveValue calls after reading keys without them. Eased is
 * separate from the curves: it works out a family and a direction from the enum's order and
 * mirrors one formula for the rest.
 */
#include "engine/math/Curve.h"

#include "engine/object/Describe.h"

// With both slopes equal to the slope between the points, the cubic in At reduces to a straight
// line. Times that coincide or run backwards get slope 0 instead of a division by zero.
Curve Curve::Line(float t0, float v0, float t1, float v1) {
    float slope = t1 > t0 ? (v1 - v0) / (t1 - t0) : 0;
    return {{t0, v0, slope, slope}, {t1, v1, slope, slope}};
}

Curve Curve::Smooth(float t0, float v0, float t1, float v1) { return {{t0, v0, 0, 0}, {t1, v1, 0, 0}}; }

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    float first = keys.front().time, length = keys.back().time - first;
    // Wrapping counts from the first key, not from zero: with keys from 2 to 5, time 6 becomes 2 +
    // Repeat(4, 3) = 3. A curve without length skips it, since Repeat divides by the length.
    if (length > 0 && wrap == Wrap::Loop) time = first + Repeat(time - first, length);
    if (length > 0 && wrap == Wrap::PingPong) time = first + ::PingPong(time - first, length);
    if (time <= first) return keys.front().value;
    for (size_t i = 1; i < keys.size(); ++i) {
        const Key &a = keys[i - 1], &b = keys[i];
        // Moving on at equality means the span below is above zero even when keys share a time;
        // such a pair acts as a jump to the later value. This relies on the keys being sorted.
        if (time >= b.time) continue;
        float span = b.time - a.time, t = (time - a.time) / span;
        // An infinite slope holds the earlier value until the next key's time. It has to leave
        // before the polynomial, where infinity would spoil the sum.
        if (std::isinf(a.slopeOut) || std::isinf(b.slopeIn)) return a.value;   // a step
        // Cubic Hermite weights. Slopes are per unit of time, so they are multiplied by the span;
        // halfway, the values weigh 0.5 each and the slopes 0.125 and -0.125.
        float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.slopeOut + (3 * t2 - 2 * t3) * b.value +
               (t3 - t2) * span * b.slopeIn;
    }
    return keys.back().value;
}

// An end key stands in for its missing neighbour, so it takes the slope of its only segment; a
// lone key gets 0. For (0, 0), (1, 2), (4, 3) the middle slope is 3 / 4.
void Curve::Smoothen() {
    for (size_t i = 0; i < keys.size(); ++i) {
        const Key& before = keys[i > 0 ? i - 1 : i];
        const Key& after = keys[i + 1 < keys.size() ? i + 1 : i];
        float span = after.time - before.time;
        keys[i].slopeIn = keys[i].slopeOut = span > 0 ? (after.value - before.value) / span : 0;
    }
}

namespace {

float Bounce(float t) {
    // Four parabolas that meet at height 1. The comma shifts t before the right-hand side uses it.
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
    return t -= 2.625f / d, n * t * t + 0.984375f;
}

// Each family as its "in" half; the others are made from it.
float EaseIn(Ease family, float t, float overshoot) {
    switch (family) {
        case Ease::InSine: return 1 - std::cos(t * Pi / 2);
        case Ease::InQuad: return t * t;
        case Ease::InCubic: return t * t * t;
        case Ease::InQuart: return t * t * t * t;
        case Ease::InQuint: return t * t * t * t * t;
        // The power is still about 0.001 at t = 0, so the start is set to exactly 0.
        case Ease::InExpo: return t <= 0 ? 0 : std::pow(2.0f, 10 * (t - 1));
        case Ease::InCirc: return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
        case Ease::InElastic: return t <= 0 || t >= 1 ? t : -std::pow(2.0f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
        case Ease::InBack: return t * t * ((overshoot + 1) * t - overshoot);
        // InBounce lands here: Bounce is an "out" shape, so it is mirrored into an "in" one.
        default: return 1 - Bounce(1 - t);
    }
}

// [time, value] or [time, value, slopeIn, slopeOut]; a lone number is a constant.
class CurveValue : public ValueType {
public:
    CurveValue() : ValueType(typeid(Curve), sizeof(Curve), false) {}
    void Copy(void* to, const void* from) const override { *static_cast<Curve*>(to) = *static_cast<const Curve*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        to.StartArray();
        for (const Curve::Key& key : static_cast<const Curve*>(value)->keys) {
            to.StartArray();
            // All four parts are written, so reading them back keeps the slopes and doesn't smooth
            // again.
            for (float part : {key.time, key.value, key.slopeIn, key.slopeOut}) to.Value(part);
            to.EndArray();
        }
        to.EndArray();
    }
    void Read(const Json& from, void* value, Reading&) const override {
        auto& curve = *static_cast<Curve*>(value);
        curve = {};
        if (!from.IsArray()) {
            curve = Curve::Constant(from.AsFloat());
            return;
        }
        bool smooth = true;
        for (Json key : from.Items()) {
            curve.keys.push_back({key.At(0).AsFloat(), key.At(1).AsFloat()});
            // One key with slopes turns smoothing off for the whole curve; in [[0, 0, 1, 1], [1,
            // 1]] the second key stays flat.
            if (key.Size() < 4) continue;
            smooth = false;
            curve.keys.back().slopeIn = key.At(2).AsFloat();
            curve.keys.back().slopeOut = key.At(3).AsFloat();
        }
        if (smooth) curve.Smoothen();
    }
};

}

const ValueType& Curve::OwnValue() {
    static const CurveValue type;
    return type;
}

float Eased(Ease ease, float t, float overshoot) {
    t = Clamp01(t);
    if (ease == Ease::Linear) return t;
    if (ease == Ease::Default) ease = Ease::OutQuad;
    // Behind Linear they stand in threes: in, out, both.
    int place = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    // Rounding down to a multiple of three finds the family's "in" member. InOutCubic has place 8:
    // 8 / 3 * 3 = 6 leads to InCubic, and 8 % 3 = 2 selects both halves. New families must
    // therefore be added to the enum as complete threes in this order.
    auto family = static_cast<Ease>(static_cast<int>(Ease::InSine) + place / 3 * 3);
    switch (place % 3) {
        case 0: return EaseIn(family, t, overshoot);
        case 1: return 1 - EaseIn(family, 1 - t, overshoot);
        default:
            // Each half runs the "in" shape at double speed and half height, the second one
            // mirrored, so they meet at 0.5.
            return t < 0.5f ? EaseIn(family, 2 * t, overshoot * 1.525f) / 2 : 1 - EaseIn(family, 2 - 2 * t, overshoot * 1.525f) / 2;
    }
}

DESCRIBE_ENUM(Ease, Default, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
              InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
              InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce)
