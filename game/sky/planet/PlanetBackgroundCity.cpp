/*
 * Derives a planet's scenery settings from a preset and places buildings on the uneven ground of
 * one layer. Place tries the buildings in rounds of random order; for each, a Site tests spots
 * until one fits. A successful Take changes the ground's heights, so later buildings meet the
 * ground as earlier ones left it. All chance comes from the given seed through one generator, so
 * the order of the draws is part of the result.
 */
#include "game/sky/planet/PlanetBackgroundCity.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "game/sky/planet/PlanetBackgroundGround.h"

DESCRIBE(PlanetBackgroundLayerSettings, Name, Buildings, Density, Spacing, Parallax, BuildingScale, TerrainBands, BandDepth, TerrainShading, HeightOffset, Relief,
         MaxHeightDifference, MaxSlope, MaxDeformation, Shoulder)
DESCRIBE(PlanetBackgroundSettings, Enabled, SideExtension, ValleyEnabled, ValleyRise, ValleyFloorWidth, MatchBackdropParallax, FallbackBackdropFollow,
         MotionTowardsGameplay, LayerCount, Density, FogStrength, BuildingSizeMultiplier, BuildingPlanetTint, BuildingBrightness, BuildingSoftness, WindowBrightness,
         TerrainEdgeSoftness, DistantMountains, MountainHeight, MountainVerticalOffset, MountainDensity, AnimateEntrance, EntranceDistance, EntranceDuration,
         EntranceLayerStagger, SoloLayer, Layers)
DESCRIBE(PlanetBackgroundBuilding, Sprite, PackedCity, BaseLeft, BaseRight, BaseY, VisualLeft, VisualRight)
DESCRIBE(PlanetBackgroundCityPreset, Settings, BuildingPlanetTintRange, ValleyFromPlanetShape, Buildings, BackgroundShader)

PlanetBackgroundSettings PlanetBackgroundCityPreset::CreateSettings(SO_SetPlanety::TypPlanety shape, int seed) const {
    PlanetBackgroundSettings own = Settings;
    // The mixing is done unsigned, where overflow wraps around; in signed numbers it would be
    // undefined.
    SeededRandom random(static_cast<int32_t>(static_cast<uint32_t>(seed) * 397u ^ 0x51F15EEDu));
    const auto [low, high] = std::minmax(Clamp01(BuildingPlanetTintRange.x), Clamp01(BuildingPlanetTintRange.y));
    own.BuildingPlanetTint = low + (high - low) * static_cast<float>(random.Sample());
    // The planet's shape overrules the preset's own ValleyEnabled; with the flag off, that stays
    // as it is.
    if (ValleyFromPlanetShape) own.ValleyEnabled = shape == SO_SetPlanety::TypPlanety::LandscapeDolina;
    return own;
}

namespace {

using Placement = PlanetBackgroundCityGenerator::Placement;

void Shuffle(std::vector<int>& list, SeededRandom& random) {
    // Goes from the end and swaps each place with one from 0 to itself. Lists of none or one draw
    // no number.
    for (int k = static_cast<int>(list.size()) - 1; k > 0; --k) std::swap(list[static_cast<size_t>(k)], list[static_cast<size_t>(random.Range(0, k + 1))]);
}

float SmoothStep01(float t) { return SmoothStep(0, 1, t); }

// A building tries places on the ground of its layer.
struct Site {
    GroundProfile& ground;
    const PlanetBackgroundLayerSettings& settings;
    const PlanetBackgroundBuilding& building;
    float scale, gap, margin;

    // Levels the ground there; none when it doesn't fit.
    std::optional<Placement> Take(int spot, const std::vector<Placement>& taken) {
        std::vector<float>& heights = ground.heights;
        const int last = static_cast<int>(heights.size()) - 1;
        auto height = [&](int i) -> float& { return heights[static_cast<size_t>(i)]; };
        const float x = ground.startX + static_cast<float>(spot) * ground.step, room = margin + ground.step;
        const float left = x + scale * building.BaseLeft, right = x + scale * building.BaseRight;
        // The span covers the drawn building, and at least the margin and one step beside its
        // base. That keeps the levelled shoulders off the pads of its neighbours.
        const float spanLeft = std::min(x + scale * building.VisualLeft, left - room), spanRight = std::max(x + scale * building.VisualRight, right + room);
        if (spanLeft < ground.startX || spanRight > ground.startX + ground.Span()) return {};
        for (const Placement& other : taken) {
            if (spanLeft < other.Right + gap && spanRight > other.Left - gap) return {};
        }

        // Rounded outwards so the pad holds the whole base: with steps of 2 from 0, a base from 3
        // to 9 takes points 1 to 5.
        const int i0 = FloorToInt((left - ground.startX) / ground.step), i1 = std::min(CeilToInt((right - ground.startX) / ground.step), last);
        const auto [low, high] = std::minmax_element(heights.begin() + i0, heights.begin() + i1 + 1);
        // Halfway between the extremes, so no point of the pad moves more than half the
        // difference: heights of 10 to 14 level at 12 and move by 2 at most.
        const float difference = *high - *low, level = (*high + *low) / 2;
        // The slope limit as a height over the base: 10 wide at 30 degrees allows about 5.8.
        const float steepest = (right - left) * std::tan(Clamp(settings.MaxSlope, 0, 60) * Pi / 180);
        if (difference > settings.MaxHeightDifference || difference > steepest || difference / 2 > settings.MaxDeformation) return {};

        const int shoulder = CeilToInt(margin / ground.step), a0 = std::max(i0 - shoulder, 0), a1 = std::min(i1 + shoulder, last);
        auto moves = [&](int k) {   // how far the ground beside the pad gives way
            const auto between = [k](int from, int to) { return SmoothStep01(static_cast<float>(k - from) / static_cast<float>(to - from)); };
            // The share grows from 0 at a0 to 1 at i0 and falls back to 0 from i1 to a1, so the
            // ground runs into the pad without a step.
            return (k < i0 ? between(a0, i0) : 1 - between(i1, a1)) * (level - height(k));
        };
        // The whole shoulder is tested before any height changes, so a refused spot leaves the
        // ground as it was.
        for (int k = a0; k <= a1; ++k) {
            if ((k < i0 || k > i1) && std::fabs(moves(k)) > settings.MaxDeformation) return {};
        }
        for (int k = a0; k <= a1; ++k) {
            if (k < i0 || k > i1) height(k) += moves(k);
        }
        std::fill(heights.begin() + i0, heights.begin() + i1 + 1, level);
        // The building's index is only a placeholder here; Place fills it in.
        return Placement{0, x, level, scale, spanLeft, spanRight};
    }

    // Behind a nearer building it would hardly be seen.
    bool Hidden(int spot, const std::vector<Placement>& nearer) const {
        const float middle = ground.startX + static_cast<float>(spot) * ground.step + scale * (building.VisualLeft + building.VisualRight) / 2;
        const float width = scale * (building.VisualRight - building.VisualLeft);
        // Hidden means the middles are closer than 0.4 of the narrower width: for widths of 10 and
        // 20, less than 4 apart.
        return std::ranges::any_of(nearer, [&](const Placement& one) { return std::fabs(middle - (one.Left + one.Right) / 2) < 0.4f * std::min(width, one.Right - one.Left); });
    }
};

}

std::vector<Placement> PlanetBackgroundCityGenerator::Place(GroundProfile& ground, const std::vector<PlanetBackgroundBuilding>& buildings,
                                                            const PlanetBackgroundLayerSettings& settings, float density, int seed, float sizeMultiplier,
                                                            const std::vector<Placement>& previousLayers) {
    std::vector<Placement> placed;
    if (!settings.Buildings || density <= 0 || settings.Density <= 0) return placed;
    SeededRandom random(seed);
    std::vector<int> candidates;
    for (size_t i = 0; i < buildings.size(); ++i) {
        // A building without a picture or a base of some width can't be placed. If none is left,
        // the loop below doesn't start.
        if (buildings[i].Sprite && buildings[i].BaseLeft < buildings[i].BaseRight) candidates.push_back(static_cast<int>(i));
    }
    const float scale = std::max(sizeMultiplier, 0.1f) * std::max(settings.BuildingScale, 0.1f);
    // Thinner layers get wider gaps: a combined density of 1 adds nothing, 0.6 adds 4.
    const float gap = std::max(settings.Spacing, 0.0f) + (1 - Clamp01(settings.Density * density)) * 10;
    // Each round offers every candidate one place. It ends when a whole round places none, or at
    // the limit.
    for (bool added = !candidates.empty(); added && placed.size() < Most;) {
        added = false;
        Shuffle(candidates, random);
        for (int index : candidates) {
            if (placed.size() >= Most) break;
            const PlanetBackgroundBuilding& building = buildings[static_cast<size_t>(index)];
            // About a third of the base, kept between 2.5 and 6: a scaled base of 10 gives 3.5. It
            // is never less than one step of the ground or the layer's Shoulder.
            const float margin = std::max({ground.step, settings.Shoulder, Clamp(scale * (building.BaseRight - building.BaseLeft) * 0.35f, 2.5f, 6)});
            Site site{ground, settings, building, scale, gap, margin};
            std::vector<int> spots(ground.heights.size());
            std::iota(spots.begin(), spots.end(), 0);
            Shuffle(spots, random);
            // Hidden spots move to the back but stay allowed; the stable split keeps the random
            // order within both groups.
            if (!previousLayers.empty()) std::ranges::stable_partition(spots, [&](int spot) { return !site.Hidden(spot, previousLayers); });
            for (int spot : spots) {
                std::optional<Placement> taken = site.Take(spot, placed);
                if (!taken) continue;
                taken->BuildingIndex = index;
                placed.push_back(*taken);
                added = true;
                break;
            }
        }
    }
    return placed;
}
