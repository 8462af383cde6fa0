#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

class ValueType;

// A set of layers. In content: a number, a list of layer names, or { "allBut": [names] }.
struct LayerMask {
    uint32_t bits = 0;

    constexpr LayerMask() = default;
    constexpr LayerMask(uint32_t bits) : bits(bits) {}                     // NOLINT: meant to convert
    constexpr LayerMask(int bits) : bits(static_cast<uint32_t>(bits)) {}   // NOLINT: meant to convert
    static constexpr LayerMask Of(std::initializer_list<int> layers) {
        LayerMask mask;
        for (int layer : layers) mask.bits |= 1u << layer;
        return mask;
    }
    static constexpr LayerMask All() { return ~0u; }

    constexpr bool Has(int layer) const { return bits >> (layer & 31) & 1; }
    constexpr LayerMask With(int layer) const { return bits | 1u << layer; }
    constexpr LayerMask Without(int layer) const { return bits & ~(1u << layer); }
    constexpr bool operator==(const LayerMask&) const = default;

    static const ValueType& OwnValue();
};

// The 32 layers of objects: their names and which of them meet. Authored in content/data/Layers.json.
namespace Layers {

int Find(std::string_view name);   // -1: there is none; some layers have two names
std::string Name(int layer);       // empty: it has none
LayerMask Mask(std::initializer_list<std::string_view> names);

bool Meet(int a, int b);   // colliders on them touch each other
LayerMask MeetWith(int layer);

}
