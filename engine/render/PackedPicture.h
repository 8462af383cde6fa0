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
};
