#pragma once

#include <cstdint>

// Something on the graphics card that can be painted on.
struct Target {
    uint32_t frame = 0, color = 0, masks = 0;
    int width = 0, height = 0;

    struct Kind {
        int samples = 0;      // a pixel; 0: `color` is a texture that others can read
        bool fine = false;    // values beyond 0 to 1
        bool masks = false;
    };
    void Make(int newWidth, int newHeight, Kind kind);   // keeps what is there when the size is the same
    void Make(int newWidth, int newHeight) { Make(newWidth, newHeight, Kind()); }
    void Bind() const;
};
