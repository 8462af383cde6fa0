/*
 * Derives the colours behind a planet from one palette, mostly by keeping a hue and replacing
 * saturation or brightness. The functions hold no state and build on each other: the sky colour
 * feeds the city and fog colours and is the fallback for the horizon. The horizon, darkened,
 * becomes the foreland, and the evening gradient joins background, horizon and foreland. Palette
 * lists may be empty, so their elements are read only after a check, with another colour standing
 * in.
 */
#include "game/sky/space/PlanetAtmosphere.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "game/planet/KolorystykaPlanet.h"

namespace {

struct Hsv {
    float hue = 0, saturation = 0, value = 0;
    explicit Hsv(Color color) { RgbToHsv(color, hue, saturation, value); }
};

Color Start(const KolorystykaPlanet& palette, Color without) {
    return palette.KoloryGradientowWTle.empty() ? without : palette.KoloryGradientowWTle[0].At(0);
}

}

// Takes only the hue from the first patch, or from the first gradient when that patch is nearly
// grey. Saturation, brightness and alpha stay those of the palette's own background, so a bright
// patch can't lighten it.
Color PlanetAtmosphere::BackgroundColor(const KolorystykaPlanet& palette) {
    constexpr float Grey = 0.01f;   // saturation up to which a colour has no hue
    Color own = palette.KolorTlaWKamenrze;
    Hsv dark(own);
    // Black has no brightness to carry a hue, so no tint could show.
    if (dark.value == 0) return own;
    Hsv source(palette.KoloryPlackowWtle.empty() ? own : palette.KoloryPlackowWtle[0]);
    if (source.saturation <= Grey && !palette.KoloryGradientowWTle.empty()) source = Hsv(Start(palette, own));
    if (source.saturation <= Grey) return own;
    return HsvToRgb(source.hue, dark.saturation, dark.value).WithAlpha(own.a);
}

// The base colour's brightness is dropped in favour of `value`. Saturation is clamped after
// scaling, so factors above 1 are allowed: 0.6 times 2 gives 1, not 1.2.
Color PlanetAtmosphere::SkyColor(const KolorystykaPlanet& palette, float saturation, float value) {
    Hsv base(palette.KoloryPlackowWtle.empty() ? Start(palette, palette.KolorTlaWKamenrze) : palette.KoloryPlackowWtle[0]);
    return HsvToRgb(base.hue, Clamp01(base.saturation * saturation), Clamp01(value));
}

Color PlanetAtmosphere::CityColor(const KolorystykaPlanet& palette, float saturation, float layer) {
    // Farther layers are darker: 0 gives 0.52, 1 gives 0.42, 2 and beyond 0.32.
    return SkyColor(palette, saturation * 0.78f, 0.52f - 0.2f * Clamp01(layer * 0.5f));
}

Color PlanetAtmosphere::FogColor(const KolorystykaPlanet& palette, float saturation) {
    return Lerp(palette.BackgroundFogColor(), SkyColor(palette, saturation, 0.1f), 0.65f);
}

Color PlanetAtmosphere::HorizonColor(const KolorystykaPlanet& palette) {
    constexpr float BrightestWarm = 0.74f, BrightestCool = 0.62f;   // beyond it, evening turns into day
    if (palette.KoloroweSwiatla.empty() || palette.KoloryPlackowWtle.empty()) return SkyColor(palette, 0.8f, BrightestCool);
    // The share of white also keeps luma above zero for a black light, which the division below
    // relies on.
    Color light = Lerp(Lerp(palette.KoloroweSwiatla[0], palette.KoloryPlackowWtle.back(), 0.15f), Color(1, 1, 1), 0.14f);
    const float luma = 0.3f * light.r + 0.59f * light.g + 0.11f * light.b, most = light.r > light.b ? BrightestWarm : BrightestCool;
    // The factor is capped at 1, so this only darkens: a cool light of luma 0.8 is scaled by 0.62
    // / 0.8 = 0.775, a dim one stays as it is.
    return (light * std::min(most / luma, 1.0f)).WithAlpha(1);
}

Color PlanetAtmosphere::ForelandColor(const KolorystykaPlanet& palette) {
    return (HorizonColor(palette) * palette.RidgeFoot).WithAlpha(1);
}

Color PlanetAtmosphere::SunGlow(const KolorystykaPlanet& palette) {
    constexpr float Strength = 0.75f;
    const Color light = palette.KoloroweSwiatla.empty() ? Color(1, 1, 1) : palette.KoloroweSwiatla[0];
    return Lerp(light, Color(1, 0.9f, 0.6f), 0.35f).WithAlpha(Strength);
}

Gradient PlanetAtmosphere::Evening(const KolorystykaPlanet& palette) {
    constexpr Color Space{0.08f, 0.07f, 0.3f};
    // Even a black background gets some blue here: 0.68 of 0.3 is about 0.2.
    const Hsv night(Lerp(BackgroundColor(palette), Space, 0.68f));
    const Color horizon = HorizonColor(palette), dark = HsvToRgb(night.hue, std::min(night.saturation * 1.25f, 1.0f), night.value);
    const std::vector<Color>& patches = palette.KoloryPlackowWtle;
    const Color low = patches.size() > 1 ? patches[1] : dark, high = patches.empty() ? dark : patches[0];
    Gradient sky;
    // Each stop goes into both lists at the same height; the calls below run from 0 up to 1 to
    // keep them in order.
    auto add = [&sky](float height, Color color, float alpha) {
        sky.colors.push_back({color, height});
        sky.alphas.push_back({alpha, height});
    };
    const Color hills = ForelandColor(palette);
    add(0, dark, 0.95f);   // what lies below the hills is seen under small planets, and while he arrives
    add(0.34f, Lerp(hills * 0.6f, dark, 0.5f), 0.95f);
    add(0.42f, hills * 0.6f, 0.95f);
    add(0.59f, hills, 0.95f);
    add(0.64f, horizon, 0.95f);   // hidden behind the ridge
    add(0.67f, Lerp(horizon, low, 0.65f), 0.88f);
    add(0.76f, Lerp(high, dark, 0.5f), 0.75f);
    add(0.84f, dark, 0.8f);
    add(0.92f, dark * 0.7f, 0.8f);
    add(1, dark * 0.7f, 0.8f);
    return sky;
}

// Adds three soft streaks, each fading as a bell curve along and across a sloping, slightly wavy
// line. In the middle of the first, both distances are 0 and its colour counts with the full 0.42;
// one length along its line, exp(-1) leaves about 0.15.
Color PlanetAtmosphere::Veils(const KolorystykaPlanet& palette, Vector2 place) {
    struct Veil {
        Vector2 middle;
        float length, width, slope, strength;
        Color light;
    };
    const std::vector<Color>& patches = palette.KoloryPlackowWtle;
    if (patches.empty()) return Color::Clear;
    const Color leaves = palette.LeafColor.a > 0 ? palette.LeafColor : Color(0.18f, 0.71f, 0.69f);
    const Veil veils[] = {{{-0.55f, 0.72f}, 0.75f, 0.17f, 0.28f, 0.42f, patches[0]}, {{0.45f, 0.8f}, 0.7f, 0.11f, 0.22f, 0.36f, leaves}, {{0.35f, 0.5f}, 0.9f, 0.15f, 0.26f, 0.3f, patches.back()}};
    Color sum = Color::Clear;
    for (const Veil& veil : veils) {
        const Vector2 from = place - veil.middle;
        const float along = from.x / veil.length, across = (from.y - veil.slope * from.x - 0.05f * std::sin(from.x * 5)) / veil.width;
        sum = sum + veil.light * (veil.strength * std::exp(-along * along - across * across));
    }
    // The result is light to be added, so it carries no coverage of its own.
    return sum.WithAlpha(0);
}
