/*
 * Keeps colours in two forms, floats for arithmetic and bytes for compact storage, with implicit
 * conversion both ways. The operators on the float form do not clamp, so sums and products may
 * leave 0 to 1; the limit is applied when a colour becomes bytes. The HSV functions work on the
 * float form and treat hue as a fraction of a full turn, not as degrees.
 */
#pragma once

#include <cstdint>

#include "engine/math/Math.h"

// A colour as stored and blended on screen (sRGB values), not premultiplied. Parts may exceed 1 for lights and tints.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

    // 0xRRGGBB
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        // Shifts bind tighter than `&`, so each term isolates one byte; bits above the lowest 24
        // are ignored. 0xFF8000 gives 1, about 0.502 and 0.
        return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
                static_cast<float>(rgb & 255) / 255, alpha};
    }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color&) const = default;

    static const Color White, Black, Clear, Red, Green, Blue, Yellow, Grey;
};

// Defined after the struct because Color is still incomplete inside its own body.
inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0},
    Color::Red{1, 0, 0, 1}, Color::Green{0, 1, 0, 1}, Color::Blue{0, 0, 1, 1}, Color::Yellow{1, 0.92f, 0.016f, 1},
    Color::Grey{0.5f, 0.5f, 0.5f, 1};

constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
// Alpha is scaled too; follow with WithAlpha to dim a colour without making it more transparent.
constexpr Color operator*(Color a, float s) { return {a.r * s, a.g * s, a.b * s, a.a * s}; }
constexpr Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
constexpr Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
inline Color Lerp(Color a, Color b, float t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

// Four bytes, as vertices and particles hold them.
struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    Color32(Color c)   // NOLINT: meant to convert
        : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}
    constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }   // NOLINT
    constexpr bool operator==(const Color32&) const = default;

private:
    // Clamping keeps the cast within a byte, and the added half turns truncation into rounding:
    // 0.5 becomes 128.
    static uint8_t Byte(float part) { return static_cast<uint8_t>(Clamp01(part) * 255 + 0.5f); }
};

Color HsvToRgb(float hue, float saturation, float value);   // each 0 to 1
void RgbToHsv(Color color, float& hue, float& saturation, float& value);
