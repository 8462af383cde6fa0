#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"

// Pixels as the build leaves them in build/content: six times faster to read than a PNG. The lowest row first.
struct PackedPicture {
    int width = 0, height = 0;
    std::vector<Color32> pixels;

    static constexpr const char* Ending = ".pixels";
    bool Read(const std::string& path);   // false when it is missing or damaged
    static bool ReadSize(const std::string& path, int& width, int& height);
};

// As the graphics card wants it: multiplied with its own alpha.
inline Color32 Premultiplied(Color32 c) {
    auto part = [&](uint8_t v) { return static_cast<uint8_t>((v * c.a + 127) / 255); };
    return {part(c.r), part(c.g), part(c.b), c.a};
}
