#pragma once

#include <array>
#include <unordered_map>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/render/SortingLayer.h"
#include "game/planet/water/PlanetWaterSettings.h"

class Material;
class Mesh;
class MeshRenderer;
class Place_Manager;

// A row of points that swing: the surface of some water. Both ends stand still.
class PlanetWaterWaves {
public:
    explicit PlanetWaterWaves(int count = 33, float maximumHeight = 0.65f);
    std::vector<float> Heights;                       // above rest, world units
    void Splash(float fraction, float impulse);       // at a part of its width, 0 to 1
    void Step();                                      // 1/60 s

private:
    std::vector<float> speeds;
    float maximum;
};

// The water of a planet, from one end to the other: what falls in floats, splashes and makes waves.
class PlanetWater : public Component {
public:
    static void Generate(Place_Manager& place);       // of the planet that is visited; some have none
    void Initialize(const PlanetWaterSettings& configuration, float waterWidth, float waterDepth, SortingLayer sortingLayer, int sortingOrder, int seed);
    void Splash(Vector2 worldPosition, float verticalSpeed);
    static bool Covers(Vector2 place);                // the water of this planet, if there is any
    float SurfaceY() const { return object->Position().y; }

    void OnEnable();
    void OnDisable();
    void Update();
    void OnDestroy();

private:
    struct Contact {
        float Bottom = 0;                             // of the body, above the surface
        float Time = 0, LastSplash = -10;             // of the water's clock
    };
    void DetectImpacts();
    void PlaySplashFeedback(Vector2 position, float speed);
    void ShowSurface();
    void SeepInto(Cell dug);
    void ShowSeeping();

    // A hole that was just dug below the surface: the wet ground fills it from its bottom.
    struct Hole {
        Vector2 low, high;                            // its corners, world units
        float time = 100;                             // s since then
    };
    static constexpr size_t Holes = 6;                // at once; more are full as soon as they are dug

    static inline Ref<PlanetWater> latest;
    std::array<Hole, Holes> holes;
    PlanetWaterSettings settings;
    PlanetWaterWaves waves;
    Ref<Mesh> mesh;
    Ref<Material> material;
    Ref<MeshRenderer> meshRenderer;
    float width = 1, depth = 2, clock = 0, accumulator = 0, phase = 0, lastFeedback = -10;
    std::unordered_map<int, Contact> previous;        // by the body's id
};
