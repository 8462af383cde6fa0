#pragma once

#include <vector>

#include "engine/object/Ref.h"

class GeneratorPlanety;
class Mesh;
struct PlanetBackgroundLayerSettings;
struct PlanetBackgroundSettings;

// Heights of some ground, evenly spaced.
struct GroundProfile {
    std::vector<float> heights;       // world y
    float startX = 0, step = 1;       // world x of the first one, and between two
    float bottom = 0;                 // below everything

    float Span() const { return step * static_cast<float>(heights.size() - 1); }
    float Mean() const;
    float At(float x) const;

    // The planet's own surface. Throws while the planet isn't there yet.
    static GroundProfile Capture(const GeneratorPlanety& planet);
    // Other ground that resembles it.
    GroundProfile Variant(int seed, const PlanetBackgroundLayerSettings& layer) const;
    void MakeValley(const PlanetBackgroundSettings& settings, int seed);
    void Smooth(float reach = 1.5f);   // world units
    // Brings hills near the surface over which they are seen: the sky stays in view from a mountain as from a valley.
    void LeaveSky(const GroundProfile& surface, float above);   // above: world units, on average
};

// Hills in strata, with long flanks beyond both ends. Corners carry their shade, and in `extra.y` how far they lie from the
// ridge (below it: less than 0).
namespace PlanetBackgroundTerrainMesh {
Ref<Mesh> Build(const GroundProfile& ground, const PlanetBackgroundLayerSettings& layer, int seed, float sideExtension);
}

// A row of mountains from `left` to `right`.
namespace PlanetBackgroundMountains {
Ref<Mesh> Build(float left, float right, float floor, float horizon, float height, int seed, float density);
}
