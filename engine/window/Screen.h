#pragma once

#include <cstdint>

#include "engine/math/Rect.h"

// Which of its edges a phone holds up. LandscapeLeft: it was turned to the left, its right edge is up.
enum class ScreenOrientation : uint8_t { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// What the game is shown on. The window keeps it up to date before the frame callbacks; tests set it as they like.
class Screen {
public:
    static inline int width = 1280, height = 720;   // pixels
    static inline Rect safeArea{0, 0, 1280, 720};   // pixels, origin lower left: free of notches and round corners
    static inline float dotsPerInch = 0;            // 0: not known

    static inline ScreenOrientation orientation = ScreenOrientation::Portrait;   // always this where nobody can tell

    static Vector2 Size() { return {static_cast<float>(width), static_cast<float>(height)}; }
    static float Aspect() { return static_cast<float>(width) / static_cast<float>(height); }
    static Rect SafePart() {   // the safe area, 0 to 1 across the screen
        if (width < 1 || height < 1) return {0, 0, 1, 1};
        const Vector2 pixel(1 / static_cast<float>(width), 1 / static_cast<float>(height));
        return Rect::FromCorners(safeArea.Min() * pixel, safeArea.Max() * pixel);
    }
    static bool Upright() { return height > width; }
    static void SetSize(int newWidth, int newHeight) {
        width = newWidth;
        height = newHeight;
        safeArea = {0, 0, static_cast<float>(newWidth), static_cast<float>(newHeight)};
    }
};
