#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"
#include "engine/physics/Layers.h"
#include "engine/render/SortingLayer.h"

class AudioEvent_;
class Object;

// Which planets of a preset have water, and how it is.
struct PlanetWaterSettings {
    std::vector<int> AllowedShapes{6, 9};             // SO_SetPlanety::TypPlanety: irregular asteroids and valleys
    float Chance = 1;                                 // 0 to 1
    Vector2 LevelRange{0.18f, 0.32f};                 // parts of the terrain's height
    float SideMargin = 80, DepthBelowTerrain = 50;    // world units
    int SurfaceSegments = 128;
    bool OverrideSorting = false;                     // else it is drawn before the earth
    SortingLayer SortingLayerId;
    int OrderInLayer = 5;
    Color ShallowColor{0.08f, 0.7f, 0.8f, 0.28f}, DeepColor{0.015f, 0.12f, 0.27f, 0.6f}, SurfaceColor{0.45f, 1, 1, 0.9f};
    float SurfaceThickness = 0.09f, IdleWaveHeight = 0.06f, MaximumWaveHeight = 0.65f, ImpactStrength = 0.15f;
    LayerMask InteractionLayers = LayerMask::All();
    bool Buoyancy = true;
    float Density = 2, LinearDrag = 1, AngularDrag = 0.5f;
    Ref<AudioEvent_> SplashSound;
    float SplashVolume = 0.6f;
    Ref<Object> SplashEffect;                         // template of particles

    bool TryChoose(int shape, int seed, float& level) const;   // false: this planet has none; level: 0 to 1
};
