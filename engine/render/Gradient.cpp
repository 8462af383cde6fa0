/*
 * Evaluates gradients and converts them to and from JSON. Colours and alphas have key lists of
 * their own, which At looks up separately and joins into one colour. Writing merges the two lists
 * into one by sampling the gradient at every key time, and reading splits each entry into a colour
 * key and an alpha key again. Keys must be sorted by time, since the search stops at the first one
 * that isn't earlier.
 */
#include "engine/render/Gradient.h"

#include "engine/object/Describe.h"

namespace {

// Between which keys the time lies, and how far on the way.
template <class Key>
float Find(const std::vector<Key>& keys, float time, bool stepped, const Key*& a, const Key*& b) {
    // Needs at least one key. Beyond the last key both ends stay on it, and before the first both
    // are the first. With keys at 0 and 1, a time of 0.25 lies a quarter of the way; when stepped,
    // both ends are the key at 1.
    a = b = &keys.back();
    for (size_t i = 0; i < keys.size(); ++i) {
        if (time > keys[i].time) continue;
        b = &keys[i];
        a = i > 0 && !stepped ? &keys[i - 1] : b;
        break;
    }
    return InverseLerp(a->time, b->time, time);
}

class GradientValue : public ValueType {
public:
    GradientValue() : ValueType(typeid(Gradient), sizeof(Gradient), false) {}
    void Copy(void* to, const void* from) const override { *static_cast<Gradient*>(to) = *static_cast<const Gradient*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        const auto& gradient = *static_cast<const Gradient*>(value);
        // Colour and alpha keys may lie at different times: both lists' times are written.
        std::vector<float> times;
        for (const auto& key : gradient.colors) times.push_back(key.time);
        for (const auto& key : gradient.alphas) times.push_back(key.time);
        std::sort(times.begin(), times.end());
        // Colours at 0 and 1 with alphas at 0, 0.5 and 1 give three entries, not five.
        times.erase(std::unique(times.begin(), times.end()), times.end());
        if (gradient.stepped) {
            to.StartObject();
            to.Key("steps");
        }
        to.StartArray();
        for (float time : times) {
            to.StartArray();
            to.Value(time);
            Color color = gradient.At(time);
            ValueTypeOf<Color>().Write(to, &color);
            to.EndArray();
        }
        to.EndArray();
        if (gradient.stepped) to.EndObject();
    }
    void Read(const Json& from, void* value, Reading& reading) const override {
        auto& gradient = *static_cast<Gradient*>(value);
        auto color = [&](const Json& json) {
            Color read;
            ValueTypeOf<Color>().Read(json, &read, reading);
            return read;
        };
        if (from.IsObject()) {
            Read(from["steps"], value, reading);
            // Set last, because the inner Read replaces the whole gradient.
            gradient.stepped = true;
            return;
        }
        // A list whose first element isn't a list is left to the colour's own reader. An empty
        // list goes on below and gives a gradient without keys.
        if (!from.IsArray() || (from.Size() > 0 && !from.At(0).IsArray())) {
            gradient = Gradient(color(from));
            return;
        }
        gradient = {};
        for (Json key : from.Items()) {
            Color read = color(key.At(1));
            gradient.colors.push_back({read, key.At(0).AsFloat()});
            gradient.alphas.push_back({read.a, key.At(0).AsFloat()});
        }
    }
};

}

Color Gradient::At(float time) const {
    Color result;
    if (!colors.empty()) {
        const ColorKey *a, *b;
        float way = Find(colors, time, stepped, a, b);
        result = Lerp(a->color, b->color, way);
        // Stays opaque when there are no alpha keys.
        result.a = 1;
    }
    if (!alphas.empty()) {
        const AlphaKey *a, *b;
        float way = Find(alphas, time, stepped, a, b);
        result.a = Lerp(a->alpha, b->alpha, way);
    }
    return result;
}

const ValueType& Gradient::OwnValue() {
    static const GradientValue type;
    return type;
}
