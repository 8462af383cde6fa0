#pragma once

#include <vector>

#include "engine/object/Asset.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/sky/planet/PlanetBackgroundSettings.h"

class Shader;
struct GroundProfile;

// The far scenery of a family of planets: how it is made, and of which buildings.
class PlanetBackgroundCityPreset : public Asset {
public:
    PlanetBackgroundSettings Settings;
    Vector2 BuildingPlanetTintRange{0.2f, 0.5f};   // each planet gets a tint of its own
    bool ValleyFromPlanetShape = true;             // valleys lie in valleys
    std::vector<PlanetBackgroundBuilding> Buildings;
    Ref<Shader> BackgroundShader;

    PlanetBackgroundCityPreset() { Settings.Enabled = true; }
    PlanetBackgroundSettings CreateSettings(SO_SetPlanety::TypPlanety shape, int seed) const;   // of one planet
};

// Decides where a city's buildings stand.
class PlanetBackgroundCityGenerator {
public:
    static constexpr size_t Most = 256;   // in a layer

    struct Placement {
        int BuildingIndex = 0;
        float X = 0, GroundY = 0, Scale = 1;   // in the world
        float Left = 0, Right = 0;             // what it takes, with the room around it
    };
    // Of one layer, whose ground becomes level under them. They rather stand where nearer layers leave a view.
    static std::vector<Placement> Place(GroundProfile& ground, const std::vector<PlanetBackgroundBuilding>& buildings, const PlanetBackgroundLayerSettings& settings,
                                        float density, int seed, float sizeMultiplier, const std::vector<Placement>& previousLayers);
};
