#include "game/sky/space/PlanetAtmosphere.h"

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

Color PlanetAtmosphere::BackgroundColor(const KolorystykaPlanet& palette) {
    constexpr float Grey = 0.01f;   // saturation up to which a colour has no hue
    Color own = palette.KolorTlaWKamenrze;
    Hsv dark(own);
    if (dark.value == 0) return own;
    Hsv source(palette.KoloryPlackowWtle.empty() ? own : palette.KoloryPlackowWtle[0]);
    if (source.saturation <= Grey && !palette.KoloryGradientowWTle.empty()) source = Hsv(Start(palette, own));
    if (source.saturation <= Grey) return own;
    return HsvToRgb(source.hue, dark.saturation, dark.value).WithAlpha(own.a);
}

Color PlanetAtmosphere::SkyColor(const KolorystykaPlanet& palette, float saturation, float value) {
    Hsv base(palette.KoloryPlackowWtle.empty() ? Start(palette, palette.KolorTlaWKamenrze) : palette.KoloryPlackowWtle[0]);
    return HsvToRgb(base.hue, Clamp01(base.saturation * saturation), Clamp01(value));
}

Color PlanetAtmosphere::CityColor(const KolorystykaPlanet& palette, float saturation, float layer) {
    return SkyColor(palette, saturation * 0.78f, 0.52f - 0.2f * Clamp01(layer * 0.5f));
}

Color PlanetAtmosphere::FogColor(const KolorystykaPlanet& palette, float saturation) {
    return Lerp(palette.BackgroundFogColor(), SkyColor(palette, saturation, 0.1f), 0.65f);
}
