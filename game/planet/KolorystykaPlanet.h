#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/render/Gradient.h"

class Object;
class SoundClip;

// A planet's colours: of its ground, of the dark, and of what stands behind it.
class KolorystykaPlanet : public Asset {
public:
    Color DarknesKolor;                         // where no light falls
    Color KolorPlanety, KolorPlanetyZtylu;      // tint the ground, and what is seen where it was dug away
    Color LeafColor{0, 0, 0, 0};                // of moss and leaves; clear: as they are drawn
    Color SoilColor{0, 0, 0, 0}, DeepSoilColor{0, 0, 0, 0};   // of the ground near the surface and below it; clear: as they are drawn
    Color KolorTlaWKamenrze{0, 0, 0};           // behind everything
    std::vector<Gradient> KoloryGradientowWTle; // of the sky
    std::vector<Color> KoloryPlackowWtle;       // of the sky's patches
    std::vector<Color> KoloroweSwiatla;         // of light sprites; the first one is the sun's, too
    std::string FarRidge;                       // picture of the farthest hills, read only where they are seen
    Color RidgeFoot{0.51f, 0.44f, 0.98f, 1};    // of its lowest hills, as drawn; those before them go on in it
    std::vector<Ref<Object>> FarSkies;          // templates: a sun and planets far away; the seed chooses one

    Ref<SoundClip> Hum;                         // of its air; none: wind

    bool OverrideBackgroundFogColor = false;
    Color CustomBackgroundFogColor{0.5f, 0.5f, 0.5f};
    Vector3 BackgroundFogAmounts{0.18f, 0.48f, 0.76f};   // of the three layers behind

    Color BackgroundFogColor() const { return OverrideBackgroundFogColor ? CustomBackgroundFogColor : KolorTlaWKamenrze; }
};
