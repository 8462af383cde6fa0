#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Sprite;

// One of the silhouettes behind a planet: rolling ground, with a city on it if wanted.
struct PlanetBackgroundLayerSettings {
    std::string Name;
    bool Buildings = true;
    float Density = 0.9f;             // of its city, 0 to 1
    float Spacing = 0.7f;             // world units between buildings, at least
    float Parallax = 0;               // how far it moves with the ground; only where it doesn't follow the sky
    float BuildingScale = 1;
    int TerrainBands = 3;             // strata, 1 to 3
    float BandDepth = 2, TerrainShading = 0.45f;
    float HeightOffset = 0, Relief = 2.5f;   // world units: from the land around whoever looks; of its hills
    // Where a building may stand: how uneven the ground under it may be, and how far it may be levelled.
    float MaxHeightDifference = 3.6f, MaxSlope = 28 /* degrees */, MaxDeformation = 2, Shoulder = 0.7f;

    PlanetBackgroundLayerSettings() = default;
    PlanetBackgroundLayerSettings(const char* name, float parallax, float height, float scale) : Name(name), Parallax(parallax), BuildingScale(scale), HeightOffset(height) {}
};

// The far scenery of a planet. Layers count from the nearest.
struct PlanetBackgroundSettings {
    bool Enabled = false;             // it is shown
    float SideExtension = 120;        // world units of ground beyond the planet's ends
    bool ValleyEnabled = false;       // both ends rise
    float ValleyRise = 24, ValleyFloorWidth = 0.35f;
    bool MatchBackdropParallax = true;              // it moves between the sky and the ground
    Vector2 FallbackBackdropFollow{0.2f, 0.1f};     // of the sky, when there is none
    Vector3 MotionTowardsGameplay{0.8f, 0.5f, 0.2f};   // of each layer, 0 (like the sky) to 1 (like the ground)
    int LayerCount = 3;
    float Density = 1, FogStrength = 1;
    float BuildingSizeMultiplier = 2, BuildingPlanetTint = 0.35f, BuildingBrightness = 1.2f;
    Vector3 BuildingSoftness{0, 0.35f, 0.7f};       // of each layer
    float WindowBrightness = 1;
    Vector3 TerrainEdgeSoftness{0.6f, 0.9f, 1.2f};  // of each layer, world units
    bool DistantMountains = false;
    float MountainHeight = 24, MountainVerticalOffset = -6.2f, MountainDensity = 4;
    bool AnimateEntrance = true;                    // it rises into view
    float EntranceDistance = 14, EntranceDuration = 0.42f, EntranceLayerStagger = 0.055f;
    int SoloLayer = 0;                              // 1 to 3 shows that layer alone, to be looked at
    std::vector<PlanetBackgroundLayerSettings> Layers{
        {"Near Background", 0.08f, 1.5f, 3}, {"Mid Background", 0.045f, 5, 2.4f}, {"Far Background", 0.02f, 8, 1.9f}};
};

// A picture of a far building with its measures in the picture's own units.
struct PlanetBackgroundBuilding {
    Ref<::Sprite> Sprite;
    bool PackedCity = true;           // its windows are lit
    float BaseLeft = 0, BaseRight = 0, BaseY = 0;   // where it stands on the ground
    float VisualLeft = 0, VisualRight = 0;          // how far it is drawn
};
