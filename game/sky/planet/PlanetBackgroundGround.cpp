/*
 * Shapes rows of evenly spaced heights and turns them into meshes of hills and mountains. Capture
 * samples the planet's cells; Variant derives new ground from that, and MakeValley, Smooth and
 * LeaveSky then change it in place, keeping the number of samples and the step. The terrain
 * builder adds flanks and strata to such a profile, while the mountain builder needs only limits
 * and a seed. Randomness comes from the seeds given, so adding or reordering draws changes the
 * scenery that a seed gives.
 */
#include "game/sky/planet/PlanetBackgroundGround.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numeric>
#include <stdexcept>

#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/render/Mesh.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/sky/planet/PlanetBackgroundSettings.h"

static float Draw(SeededRandom& random) { return static_cast<float>(random.Sample()); }
// Gives one value from a generator of its own, so its callers don't disturb each other's draws.
static float FirstDraw(int seed) {
    SeededRandom random(seed);
    return Draw(random);
}
static float SmoothStep01(float t) { return SmoothStep(0, 1, t); }

// Needs at least one sample, as it divides by their number.
float GroundProfile::Mean() const { return std::accumulate(heights.begin(), heights.end(), 0.0f) / static_cast<float>(heights.size()); }

// Takes the sample at or before x without blending, and the end samples beyond the ends. With a
// start of 0 and a step of 0.25, x = 1.1 reads sample 4.
float GroundProfile::At(float x) const { return heights[static_cast<size_t>(Clamp((x - startX) / step, 0, static_cast<float>(heights.size() - 1)))]; }

GroundProfile GroundProfile::Capture(const GeneratorPlanety& planet) {
    const float cell = std::max(planet.GridCellSize, 0.1f);
    // The map sorts columns from left to right, which the walk over segments below relies on.
    // Cells belong to one column only if their x is exactly equal.
    std::map<float, float> tops;   // by column
    float lowest = Infinity;
    for (const auto& [place, one] : planet.GridCellsDictionary) {
        if (!one || !one->warstwy || one->warstwy->empty()) continue;
        const Vector3 at = one->PozWSwiecie();
        // The first cell of a column sets its top, half a cell over the cell's position; later
        // ones can only raise it.
        auto [column, fresh] = tops.try_emplace(at.x, at.y + cell / 2);
        if (!fresh) column->second = std::max(column->second, at.y + cell / 2);
        lowest = std::min(lowest, at.y - cell / 2);
    }
    // Two columns are the least that make a segment to blend along.
    if (tops.size() < 2) throw std::runtime_error("Background City: teren nie jest jeszcze gotowy.");

    const std::vector<std::pair<float, float>> columns(tops.begin(), tops.end());
    // With cells of 1 and columns from 0 to 100 the margin is 4 and the width 108.
    const float margin = std::max(2 * cell, 4.0f), width = columns.back().first - columns.front().first + 2 * margin;
    GroundProfile ground;
    // Four samples per unit: a width of 108 gives 433 of them, 0.25 apart. From about 1024 units
    // on, the limit of 4096 holds and the step grows instead.
    ground.heights.resize(static_cast<size_t>(std::clamp(CeilToInt(width * 4) + 1, 3, 4096)));
    ground.startX = columns.front().first - margin;
    ground.step = width / static_cast<float>(ground.heights.size() - 1);
    ground.bottom = lowest - 12;
    // Moves only forward, since x grows too, and stops at the last pair so that the column after
    // it exists.
    size_t segment = 0;
    for (size_t i = 0; i < ground.heights.size(); ++i) {
        const float x = ground.startX + ground.step * static_cast<float>(i);
        while (segment + 2 < columns.size() && x > columns[segment + 1].first) ++segment;
        const auto& [x0, y0] = columns[segment];
        const auto& [x1, y1] = columns[segment + 1];
        ground.heights[i] = Lerp(y0, y1, (x - x0) / (x1 - x0));
    }
    return ground;
}

GroundProfile GroundProfile::Variant(int seed, const PlanetBackgroundLayerSettings& layer) const {
    SeededRandom random(seed);
    // The draws run in the order written, across the next lines as well; a new one belongs after
    // them if old seeds should keep their ground.
    const float noise = Draw(random) * 1000, frequency = Lerp(0.055f, 0.12f, Draw(random)), span = Span();
    const float shift = Lerp(-0.22f, 0.22f, Draw(random)) * span, stretch = Lerp(0.7f, 1.35f, Draw(random));
    // A negative stretch reads the surface mirrored.
    const float way = random.Range(0, 2) == 0 ? -stretch : stretch;
    // On wide ground the relief follows the span: 100 units give 6.5 even if the layer asks for
    // 2.5.
    const float mean = Mean(), relief = std::max(layer.Relief, span * 0.065f), last = static_cast<float>(heights.size() - 1);
    GroundProfile made = *this;
    for (size_t i = 0; i < heights.size(); ++i) {
        const float d = step * static_cast<float>(i), wobble = PerlinNoise(d / std::max(span, 1.0f) * 3, noise + 211);
        // Where on the old surface this sample looks, stretched around the middle, shifted and
        // bent by noise. With a span of 100, d = 30, way -1, shift 10 and wobble 0.5 it looks at
        // 80. Past the ends it repeats the end height.
        const float source = Clamp((span * 0.5f + way * (d - span * 0.5f) + shift + span * (wobble - 0.5f) * 0.3f) / step, 0, last);
        const auto lower = static_cast<size_t>(source);
        const float own = Lerp(heights[lower], heights[std::min(lower + 1, heights.size() - 1)], source - static_cast<float>(lower));
        const float low = PerlinNoise(frequency * d, noise), high = PerlinNoise(frequency * d * 2.7f, noise + 73);
        // Keeps 60% of the surface's departure from its mean, so a peak 10 above it counts as 6,
        // then adds the offset and two sizes of noise.
        made.heights[i] = mean + (own - mean) * 0.6f + layer.HeightOffset + relief * ((low - 0.5f) * 2 + (high - 0.5f) * 0.5f);
    }
    return made;
}

// The floor keeps its ground; beyond it the land climbs, a little wavy on the way.
void GroundProfile::MakeValley(const PlanetBackgroundSettings& settings, int seed) {
    // A single sample would divide by zero below.
    if (!settings.ValleyEnabled || heights.size() < 2) return;
    SeededRandom random(seed ^ 0x0573BC21);
    const float centre = Lerp(-0.12f, 0.12f, Draw(random));
    // The limits keep the floor below the whole half, so that the division by 1 - floor holds. A
    // width of 0.35 can reach 0.455.
    auto floorOf = [&](float chance) { return Clamp(settings.ValleyFloorWidth * Lerp(0.7f, 1.3f, chance), 0.05f, 0.8f); };
    const float leftFloor = floorOf(Draw(random)), rightFloor = floorOf(Draw(random));
    const float leftRise = Lerp(1, 1.3f, Draw(random)), rightRise = Lerp(1, 1.3f, Draw(random)), noise = Draw(random) * 1000;
    // Taken before the loop, which overwrites the heights it is measured from.
    const float top = *std::ranges::max_element(heights), rise = std::max(settings.ValleyRise, 0.0f);
    for (size_t i = 0; i < heights.size(); ++i) {
        const float u = 2 * static_cast<float>(i) / static_cast<float>(heights.size() - 1) - 1;
        const bool left = u < centre;
        // Each side is measured on its own scale, 0 at the centre and 1 at the end, though the
        // centre is off the middle: for a centre of 0.1 the left end gives 1.1 / 1.1.
        const float distance = left ? (centre - u) / (1 + centre) : (u - centre) / (1 - centre), floor = left ? leftFloor : rightFloor;
        // 0 across the floor, 1 at the end. A floor of 0.35 and a distance of 0.675 give 0.5.
        const float way = Clamp01((distance - floor) / (1 - floor));
        // The sine fades the wave out at the floor's edge and at the outer end, so neither gets a
        // step.
        const float wave = std::sin(way * Pi) * (PerlinNoise(u * 2.8f + 4, noise) - 0.5f) * 2;
        // Blends towards a height over the highest point and doesn't just add to the ground. At
        // the end, a height of 5 with a top of 12 and a rise of 24 becomes 36 or more.
        heights[i] += SmoothStep01(way + 0.28f * wave) * (top + rise * (left ? leftRise : rightRise) - heights[i]) + 0.2f * rise * wave;
    }
}

void GroundProfile::Smooth(float reach) {
    const int count = static_cast<int>(heights.size());
    if (step <= 0 || count < 3) return;
    // A reach of 1.5 with a step of 0.25 gives 6 samples to each side, with weights from 1 up to 7
    // and back, 49 in all.
    const int radius = std::min(std::max(CeilToInt(reach / step), 1), count - 1);
    // Averages must read the old heights; reading ones already smoothed would drag the ground
    // sideways.
    const std::vector<float> before = heights;
    for (int i = 0; i < count; ++i) {
        float sum = 0, weights = 0;
        for (int k = -radius; k <= radius; ++k) {
            const float weight = static_cast<float>(radius - std::abs(k) + 1);
            // Beyond the ends the end sample repeats, so the weights stay the same there.
            sum += weight * before[static_cast<size_t>(std::clamp(i + k, 0, count - 1))];
            weights += weight;
        }
        heights[static_cast<size_t>(i)] = sum / weights;
    }
}

void GroundProfile::LeaveSky(const GroundProfile& surface, float above) {
    constexpr float View = 14, Deepest = 3;     // world units: to each side of whoever looks; below him, or nobody on a peak would see hills
    constexpr float Highest = 2.2f, Gentle = 6; // of hills; over which they lose their height
    // Land will be the level that hills are set on; lowland is this ground without its hills. Both
    // profiles need the same number of samples, as one index serves both.
    GroundProfile land = surface, lowland = *this;
    const auto reach = static_cast<ptrdiff_t>(View / step), count = static_cast<ptrdiff_t>(heights.size());
    for (ptrdiff_t i = 0; i < count; ++i) {   // the lowest place in view counts: there he may stand
        const auto begin = surface.heights.begin();
        const float lowest = *std::min_element(begin + std::max<ptrdiff_t>(i - reach, 0), begin + std::min(i + reach + 1, count));
        // On a peak of 40 over land at 10 this gives 37; where the lowest in view is 38, it gives
        // 38.
        land.heights[static_cast<size_t>(i)] = std::max(lowest, begin[i] - Deepest);
    }
    // The lowest in view changes by jumps, which this evens out.
    land.Smooth(View);
    lowland.Smooth(View);
    // Only the departure from the smoothed ground survives, so an offset added by Variant cancels
    // out and has to come in again as `above`. A hill of 6 becomes about 1.7, and none exceeds
    // 2.2.
    for (size_t i = 0; i < heights.size(); ++i) heights[i] = land.heights[i] + above + Highest * std::tanh((heights[i] - lowland.heights[i]) / Gentle);
    constexpr float Steepest = 0.22f;   // beside a cliff they would stand like curtains
    const float climb = Steepest * step;
    // The first pass limits climbs to the right, the second climbs to the left. Both only lower:
    // with a step of 0.25, a 20 beside a 10 becomes 10.055.
    for (size_t i = 1; i < heights.size(); ++i) heights[i] = std::min(heights[i], heights[i - 1] + climb);
    for (size_t i = heights.size() - 1; i > 0; --i) heights[i - 1] = std::min(heights[i - 1], heights[i] + climb);
    // Rounds the corners that the two passes leave.
    Smooth(3);
}

// --- Meshes

static Color32 Grey(float level, float alpha = 1) { return Color(level, level, level, alpha); }

Ref<Mesh> PlanetBackgroundTerrainMesh::Build(const GroundProfile& ground, const PlanetBackgroundLayerSettings& layer, int seed, float sideExtension) {
    constexpr int Flank = 64;   // samples on each side
    // The ridge holds left flank, profile and right flank in a row, so the profile starts at
    // `first`. Without an extension there are no flanks.
    const int inner = static_cast<int>(ground.heights.size()), first = sideExtension > 0 ? Flank : 0, count = inner + 2 * first;
    const float endX = ground.startX + ground.Span();
    std::vector<Vector2> ridge(static_cast<size_t>(count));
    auto at = [&](int i) -> Vector2& { return ridge[static_cast<size_t>(i)]; };
    for (int i = 0; i < inner; ++i) at(first + i) = {ground.startX + ground.step * static_cast<float>(i), ground.heights[static_cast<size_t>(i)]};
    const float noise = FirstDraw(seed ^ 0x06513BAF) * 500;
    for (int k = 1; k <= first; ++k) {
        // The hills grow from nothing over the first 10 units, so a flank joins the profile
        // without a step. An extension of 120 puts its samples 1.875 apart.
        const float away = static_cast<float>(k) * sideExtension / Flank, hills = SmoothStep01(away / 10) * layer.Relief;
        at(first - k) = {ground.startX - away, ground.heights.front() + hills * (PerlinNoise(away * 0.045f, noise) - 0.5f)};
        at(first + inner - 1 + k) = {endX + away, ground.heights.back() + hills * (PerlinNoise(away * 0.045f, noise + 137) - 0.5f)};
    }

    // Strata: their borders from the ridge down, column by column.
    const int bands = std::clamp(layer.TerrainBands, 1, 3);
    const float wave = FirstDraw(seed ^ 0x018AB742) * 500;
    std::vector<std::array<float, 4>> borders(ridge.size());
    for (size_t i = 0; i < ridge.size(); ++i) {
        // Stays under the ridge even where the ground lies below the bottom, so no column turns
        // over.
        const float top = ridge[i].y, low = std::min(top - 0.1f, ground.bottom);
        float sum = 0;
        borders[i][0] = top;
        for (int k = 1; k < bands; ++k) {
            // A layer's depth varies from about 0.65 to 1.35 of the wanted one: 2 gives 1.3 to
            // 2.7. The sum only grows, which keeps the borders in order.
            sum += (PerlinNoise((ridge[i].x - ground.startX) * 0.23f, wave + 17 * static_cast<float>(k)) * 0.7f + 0.65f) * std::max(layer.BandDepth, 0.1f);
            // The limit of 0.9 leaves room for the lowest band on shallow ground. From 20 down to
            // 0, a sum of 3 puts the border at 17.
            borders[i][static_cast<size_t>(k)] = Lerp(top, low, std::min(sum / std::max(top - ground.bottom, 0.1f), 0.9f));
        }
        borders[i][static_cast<size_t>(bands)] = low;
    }
    auto slope = [&](int i) {   // flanks don't shade the ends of what lies between them
        const bool inside = i >= first && i < first + inner;
        const int least = inside ? first : 0, most = inside ? first + inner - 1 : count - 1;
        const Vector2 a = at(std::clamp(i - 1, least, most)), b = at(std::clamp(i + 1, least, most));
        // Divides by the real distance, since flank samples and profile samples are spaced
        // differently.
        return (b.y - a.y) / std::max(b.x - a.x, 0.01f);
    };

    Ref<Mesh> mesh = Mesh::Make("Background terrain");
    for (int band = 0; band < bands; ++band) {
        // Bands darken downwards: three of them with a shading of 0.45 get 1.12, 0.895 and 0.67. A
        // single band would divide by zero, so it takes 1.
        const float shade = layer.TerrainBands >= 2 ? 1.12f - static_cast<float>(band) / static_cast<float>(bands - 1) * Clamp01(layer.TerrainShading) : 1;
        for (int column = 0; column + 1 < count; ++column) {
            // Neighbouring pieces share no corners, because the same point carries a different
            // shade in each band.
            const auto corner = static_cast<uint32_t>(mesh->vertices.size());
            for (int c : {column, column + 1}) {
                const auto& heights = borders[static_cast<size_t>(c)];
                // Ground rising to the right is lighter and falling ground darker, by 0.12 at
                // most. The lowest edge leaves the slope out.
                const float upper = std::max(shade + Clamp(slope(c) * 0.08f, -0.12f, 0.12f), 0.18f), lower = std::max((band == bands - 1 ? shade : upper) - 0.09f, 0.15f);
                for (int edge : {0, 1}) {
                    const float y = heights[static_cast<size_t>(band + edge)];
                    mesh->vertices.push_back({{at(c).x, y, 0}, {at(c).x, y}, Grey(std::min(edge ? lower : upper, 1.25f) / 1.25f), {shade, y - heights[0]}});
                }
            }
            // Corners run upper left, lower left, upper right, lower right; this order turns both
            // triangles the same way.
            for (uint32_t k : {0u, 2u, 1u, 2u, 3u, 1u}) mesh->triangles.push_back(corner + k);
        }
    }
    mesh->Changed();
    return mesh;
}

Ref<Mesh> PlanetBackgroundMountains::Build(float left, float right, float floor, float horizon, float height, int seed, float density) {
    constexpr int Columns = 256;
    const float noise = FirstDraw(seed ^ 0x041AC713) * 1000, often = Clamp(density, 1, 6);
    Ref<Mesh> mesh = Mesh::Make("Background distant mountains");
    for (int i = 0; i <= Columns; ++i) {
        const float x = Lerp(left, right, static_cast<float>(i) / Columns);
        // Both noises at 0.5 give 0.825 of the height over the horizon, 19.8 for 24. The ridge
        // stays at least 2 above the foot.
        const float y = std::max((PerlinNoise(often * x * 0.028f, noise) * 0.85f + 0.3f + PerlinNoise(often * x * 0.063f, noise + 31) * 0.2f) * height + horizon, floor + 2);
        // Three corners per column: the alpha goes from 0 to 1 across one unit around the ridge,
        // and the body below stays opaque and darkens to the foot.
        mesh->vertices.push_back({{x, y + 0.5f, 0}, {}, Grey(1, 0), {}});
        mesh->vertices.push_back({{x, y - 0.5f, 0}, {}, Grey(1), {}});
        mesh->vertices.push_back({{x, floor, 0}, {}, Grey(0.65f), {}});
    }
    for (uint32_t i = 0; i < Columns; ++i) {
        for (uint32_t row : {0u, 1u}) {
            // The next column's corners lie 3 further on. Column 2 with row 1 starts at 7 and
            // joins 7, 10, 8 and 8, 10, 11.
            const uint32_t c = 3 * i + row;
            mesh->triangles.insert(mesh->triangles.end(), {c, c + 3, c + 1, c + 1, c + 3, c + 4});
        }
    }
    mesh->Changed();
    return mesh;
}
