#pragma once

#include <string>
#include <string_view>
#include <vector>

class ValueType;

// One of the planes the world is drawn in, back to front, as content/data/SortingLayers.json lists them. Higher ones
// are nearer to the viewer; "Default" is 0.
struct SortingLayer {
    int number = 0;

    constexpr SortingLayer() = default;
    constexpr SortingLayer(int number) : number(number) {}        // NOLINT: meant to convert
    SortingLayer(std::string_view name);                          // NOLINT; an unknown name is logged and gives "Default"
    SortingLayer(const char* name) : SortingLayer(std::string_view(name)) {}   // NOLINT
    SortingLayer(const std::string& name) : SortingLayer(std::string_view(name)) {}   // NOLINT

    std::string Name() const;                     // empty when it is none
    bool Exists() const;
    static bool Exists(std::string_view name);
    static const std::vector<std::string>& All();   // back to front

    constexpr auto operator<=>(const SortingLayer&) const = default;
    static const ValueType& OwnValue();           // authored by name
};
