/*
 * Makes a planet's water and keeps it moving. Generate lets the preset and the seed decide whether
 * there is any, measures the ground and adds an object, whose Initialize builds the mesh, the
 * material and, if wanted, the floating area. While it is seen, Update steps the waves in fixed
 * ticks, then looks for bodies that cross the surface, then writes the heights into the mesh.
 * Cells dug below the surface become holes that the material shows filling up. The waves and
 * impacts share the water's own clock, which stands still while it is out of sight.
 */
#include "game/planet/water/PlanetWater.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/BuoyancyArea.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/effects/MyPartikle.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(PlanetWaterSettings, AllowedShapes, Chance, LevelRange, SideMargin, DepthBelowTerrain, SurfaceSegments, OverrideSorting, SortingLayerId, OrderInLayer,
         ShallowColor, DeepColor, SurfaceColor, SurfaceThickness, IdleWaveHeight, MaximumWaveHeight, ImpactStrength, InteractionLayers, Buoyancy, Density,
         LinearDrag, AngularDrag, SplashSound, SplashVolume, SplashEffect)
DESCRIBE(PlanetWater)

static constexpr float Half = 1.5f, Fills = 1.4f;   // world units: of a cell; s that a hole takes

bool PlanetWaterSettings::TryChoose(int shape, int seed, float& level) const {
    level = 0;
    // By now level is 0, so a planet refused here or by chance still leaves the caller a defined
    // value.
    if (std::ranges::count(AllowedShapes, shape) == 0) return false;
    // The seed alone feeds the draws, so a planet gets the same answer on each visit. The product
    // is made unsigned because there overflow wraps, while signed overflow is undefined.
    SeededRandom random(static_cast<int32_t>(static_cast<uint32_t>(seed) * 397u ^ 162385u));
    if (random.Sample() >= static_cast<double>(Clamp01(Chance))) return false;
    const auto [low, high] = std::minmax(Clamp01(LevelRange.x), Clamp01(LevelRange.y));
    level = low + (high - low) * static_cast<float>(random.Sample());
    return true;
}

// --- Waves

PlanetWaterWaves::PlanetWaterWaves(int count, float maximumHeight)
    : Heights(static_cast<size_t>(std::clamp(count, 33, 193))), speeds(Heights.size()), maximum(Clamp(maximumHeight, 0.1f, 1.5f)) {}

// Neighbours pull with 32, rest with 14, and 4 slows the motion. A lone point at 0.1 with still,
// level neighbours gets (32 * -0.2 - 1.4) / 60 = -0.13 as its speed. The speeds are done before
// any height moves, so they are all worked out from heights of the same moment. Both loops leave
// out the end points, which therefore stay at 0.
void PlanetWaterWaves::Step() {
    for (size_t i = 1; i + 1 < Heights.size(); ++i) speeds[i] += (32 * (Heights[i - 1] + Heights[i + 1] - 2 * Heights[i]) - 14 * Heights[i] - 4 * speeds[i]) / 60;
    for (size_t i = 1; i + 1 < Heights.size(); ++i) Heights[i] = Clamp(Heights[i] + speeds[i] / 60, -maximum, maximum);
}

void PlanetWaterWaves::Splash(float fraction, float impulse) {
    // The nearest point takes the whole impulse, its neighbours a half and the next ones a third.
    // With 129 points, fraction 0.5 and impulse 3, point 64 gets 3, points 63 and 65 get 1.5, and
    // 62 and 66 get 1. The end points are left out, as Step never moves them.
    const int last = static_cast<int>(Heights.size()) - 1, centre = static_cast<int>(std::nearbyint(Clamp01(fraction) * static_cast<float>(last)));
    for (int i = std::max(centre - 2, 1); i <= std::min(centre + 2, last - 1); ++i) {
        float& speed = speeds[static_cast<size_t>(i)];
        speed = Clamp(speed + impulse / static_cast<float>(std::abs(i - centre) + 1), -6, 6);
    }
}

// --- Making it

void PlanetWater::Generate(Place_Manager& place) {
    // Earlier water goes before anything is decided, so it doesn't stay when this planet turns out
    // to have none.
    if (Ref<PlanetWater> former = place.object->GetBelow<PlanetWater>(true)) {
        former->object->SetActive(false);
        Destroy(former->object);
    }
    const Ref<SO_SetPlanety>& preset = place.WybrSetPlanety;
    const Ref<GeneratorPlanety>& planet = place.generatorPlanety;
    float level;
    if (!preset || !preset->GenerujWode || !planet || !preset->UstawieniaWody.TryChoose(static_cast<int>(planet->WygenerowanyTypPlanety), place.SeedPlanety, level)) return;
    const PlanetWaterSettings& settings = preset->UstawieniaWody;
    Bounds ground;
    bool any = false;
    for (const Ref<TilemapControl>& layer : {planet->TmapContrZiemia, planet->TmapContrKamien, planet->TmapContrKamienNieRozw}) {
        if (!layer) continue;
        for (const auto& [at, cell] : layer->GridCellsDict) {
            const Vector3 middle = layer->tilemap->CellCenter(at);
            // The first cell sets the box and later ones stretch it, so nothing but the middles of
            // cells counts.
            if (std::exchange(any, true)) ground.Include(middle);
            else ground = Bounds(middle, {});
        }
    }
    // No cells, or ground less than one unit high, means no water.
    if (!any || ground.Size().y < 1) return;
    Ref<Object> water = Object::Create("Woda proceduralna", place.object);
    // Ground from -40 to 60 with level 0.25 puts the surface at -15. With 50 below the terrain the
    // water is then 25 + 50 = 75 deep and ends at -90.
    const float bottom = ground.Min().y, surface = bottom + ground.Size().y * level;
    water->SetPosition({ground.center.x, surface, 0});
    const Ref<Renderer> earth = planet->TmapContrZiemia->object->Get<Renderer>();
    water->Add<PlanetWater>()->Initialize(settings, ground.Size().x + 2 * std::max(settings.SideMargin, 10.0f), surface - bottom + std::max(settings.DepthBelowTerrain, 5.0f),
                                          earth ? earth->sortingLayer : SortingLayer(), earth ? earth->order + 5 : 5, place.SeedPlanety);
}

void PlanetWater::Initialize(const PlanetWaterSettings& configuration, float waterWidth, float waterDepth, SortingLayer sortingLayer, int sortingOrder, int seed) {
    // Covers is static and asks whichever water was initialized last.
    latest = this;
    settings = configuration;
    width = std::max(waterWidth, 1.0f);
    depth = std::max(waterDepth, 2.0f);
    // The low ten bits of the seed give 0 to 102.3, so that idle waves differ between planets.
    phase = static_cast<float>(seed & 1023) * 0.1f;
    // One point more than segments: 33 to 193, the same range that the waves clamp to.
    waves = PlanetWaterWaves(std::clamp(settings.SurfaceSegments, 32, 192) + 1, settings.MaximumWaveHeight);
    const Ref<Shader> shader = Shader::Load("PlanetWaterMobile");
    // Without the shader it leaves before there is a mesh, and Update does nothing while the mesh
    // is null.
    if (!shader) {
        Log::Error("Missing PlanetWaterMobile shader", this);
        return Destroy(Ref<Object>(object));
    }
    material = Material::Make(shader);
    material->values.Set("_Shallow", settings.ShallowColor);
    material->values.Set("_Deep", settings.DeepColor);
    material->values.Set("_Surface", settings.SurfaceColor);
    material->values.Set("_Thickness", Clamp(settings.SurfaceThickness, 0.02f, 0.3f));

    mesh = Mesh::Make("Procedural water surface");
    const size_t count = waves.Heights.size();
    // Vertices come in pairs, the surface point at 2j and the one at the bottom at 2j + 1.
    // ShowSurface relies on this order. The second texture coordinate is the depth below the
    // surface.
    for (size_t j = 0; j < count; ++j) {
        const float x = (static_cast<float>(j) / static_cast<float>(count - 1) - 0.5f) * width;
        mesh->vertices.push_back({{x, 0, 0}, {x, 0}, {}, {}});
        mesh->vertices.push_back({{x, -depth, 0}, {x, depth}, {}, {}});
    }
    // Two triangles for each segment, both turning the same way: the first segment gives 0, 2, 1
    // and 1, 2, 3.
    for (uint32_t j = 0; j + 1 < count; ++j) mesh->triangles.insert(mesh->triangles.end(), {2 * j, 2 * j + 2, 2 * j + 1, 2 * j + 1, 2 * j + 2, 2 * j + 3});
    mesh->Changed(false);
    // Two units to spare above rest leave room for waves, which are clamped to 1.5 at most, and a
    // small idle swell.
    mesh->bounds = Bounds({0, -depth / 2, 0}, {width, depth + 4, 1});
    meshRenderer = object->Add<MeshRenderer>();
    meshRenderer->mesh = mesh;
    meshRenderer->material = material;
    meshRenderer->sortingLayer = settings.OverrideSorting ? settings.SortingLayerId : sortingLayer;
    meshRenderer->order = settings.OverrideSorting ? std::clamp(settings.OrderInLayer, -32768, 32766) : sortingOrder;
    // Without buoyancy nothing floats, but there are still splashes, since DetectImpacts asks
    // physics itself and needs no collider here.
    if (!settings.Buoyancy) return;
    Ref<BoxCollider> box = object->Add<BoxCollider>();
    box->SetTrigger(true);
    box->SetSize({width, depth});
    // Moved down by half its depth, so the box's upper edge lies on the surface at rest.
    box->SetOffset({0, -depth / 2});
    Ref<BuoyancyArea> floats = object->Add<BuoyancyArea>();
    floats->affects = settings.InteractionLayers;
    floats->density = std::max(settings.Density, 0.01f);
    floats->linearDrag = Clamp(settings.LinearDrag, 0, 5);
    floats->angularDrag = Clamp(settings.AngularDrag, 0, 5);
}

// Only the height counts, measured from the surface at rest; waves and the sideways position play
// no part.
bool PlanetWater::Covers(Vector2 place) {
    return latest && latest->ActiveAndEnabled() && place.y < latest->SurfaceY() && place.y > latest->SurfaceY() - latest->depth;
}

void PlanetWater::OnDestroy() {
    // Initialize made both for this water alone, so they go with it.
    Discard(mesh);
    Discard(material);
}

// --- Holes below its surface

void PlanetWater::OnEnable() { Actions::CellIsDestroy.Add(this, &PlanetWater::SeepInto); }
void PlanetWater::OnDisable() { Actions::CellIsDestroy.Remove(this, &PlanetWater::SeepInto); }

// Chooses how full a newly dug cell starts. It begins empty between solid sides, at the level of a
// neighbouring hole that is still filling, or full beside other open space, in which case no hole
// is noted.
void PlanetWater::SeepInto(Cell dug) {
    const Ref<GeneratorPlanety>& planet = GeneratorPlanety::instance;
    if (!planet || !planet->TmapContrZiemia) return;
    const Vector2 middle = planet->TmapContrZiemia->tilemap->CellCenter(dug).XY(), half(Half, Half);
    // Even the cell's bottom lies above the surface, so no water reaches it.
    if (middle.y - Half > SurfaceY()) return;
    const auto open = [&](Cell at) {
        return std::ranges::none_of(std::array{planet->TmapContrZiemia, planet->TmapContrKamien, planet->TmapContrKamienNieRozw}, [at](const Ref<TilemapControl>& layer) { return layer && layer->GridCellsDict.Contains(at); });
    };
    if (open(dug + Cell(0, 1)) && middle.y + Half < SurfaceY()) return;   // it falls in from above
    float time = 0;
    for (int side : {-1, 1}) {
        if (!open(dug + Cell(side, 0))) continue;
        const Vector2 beside = middle + Vector2(2 * Half * static_cast<float>(side), 0);
        // Cells are 3 units wide, so a hole whose middle is within 1.5 of the neighbour's middle
        // is that neighbour.
        const auto joined = std::ranges::find_if(holes, [beside](const Hole& hole) { return Distance((hole.low + hole.high) / 2, beside) < Half; });
        // The fuller side wins. Beside a hole dug 0.7 s ago and a solid wall, this one starts half
        // full.
        time = std::max(time, joined == holes.end() ? Fills : joined->time);   // as high as there
    }
    // Unused holes start at time 100, so they are taken first. When all six are filling, the one
    // dug longest ago gives way.
    if (time < Fills) *std::ranges::max_element(holes, {}, &Hole::time) = {middle - half, middle + half, time};
}

void PlanetWater::ShowSeeping() {
    static const std::array<ShaderName, Holes> Names{"_Hole1", "_Hole2", "_Hole3", "_Hole4", "_Hole5", "_Hole6"};
    for (size_t i = 0; i < Holes; ++i) {
        Hole& hole = holes[i];
        // Tested before time is added, so a hole that passes Fills has its zero vector written at
        // least once, even after a long frame. Unused ones are never written.
        if (hole.time > Fills + 1) continue;
        hole.time += Time::Delta();
        // A hole from -30 to -27 stands at -28.5 after 0.7 s.
        const float level = Lerp(hole.low.y, hole.high.y, Clamp01(hole.time / Fills));
        material->values.Set(Names[i], hole.time < Fills ? Vector4{hole.low.x, hole.high.x, level, hole.high.y} : Vector4{});
    }
}

// --- Each frame in which it is seen

void PlanetWater::Update() {
    constexpr float Tick = 1 / 30.0f;
    if (!mesh || !meshRenderer->Visible()) {
        // Time out of sight isn't saved up, so the waves don't rush to catch up when it is seen
        // again.
        accumulator = 0;
        return;
    }
    ShowSeeping();
    // A slow frame counts as 0.1 s at most. One of 0.05 s gives a single tick and carries about
    // 0.017 s over.
    accumulator += std::min(Time::Delta(), 0.1f);
    const int ticks = std::min(static_cast<int>(accumulator / Tick), 3);
    // Holes fill each visible frame, but impacts wait for a tick: they compare positions over the
    // clock, which hasn't moved yet.
    if (ticks == 0) return;
    accumulator -= static_cast<float>(ticks) * Tick;
    for (int i = 0; i < ticks; ++i) {
        // Twice, because a tick is 1/30 s and a step 1/60 s.
        waves.Step();
        waves.Step();
        clock += Tick;
    }
    DetectImpacts();
    ShowSurface();
}

void PlanetWater::ShowSurface() {
    for (size_t j = 0; j < waves.Heights.size(); ++j) {
        Vertex &top = mesh->vertices[2 * j], &bottom = mesh->vertices[2 * j + 1];
        const float x = top.position.x;
        // The idle swell is added only to what is drawn. Kept in Heights, it would feed back into
        // the next Step.
        top.position.y = waves.Heights[j] + settings.IdleWaveHeight * (std::sin(phase + 0.36f * x + 1.3f * clock) + 0.4f * std::sin(0.71f * x - clock + phase));
        // The bottom stays put while the top moves, so the depth there changes: 75 deep under a
        // crest of 0.3 makes 75.3.
        bottom.uv.y = top.position.y + depth;
    }
    mesh->Changed(false);
}

void PlanetWater::DetectImpacts() {
    constexpr size_t MostBodies = 128;
    std::array<Ref<Collider>, 64> found;
    std::set<int> seen;
    // The box reaches 4 units above and below the surface, so bodies are usually known before they
    // touch it.
    const int count = Physics::OverlapBox(object->Position().XY(), {width, 8}, 0, ContactFilter(settings.InteractionLayers, false), found);
    for (int i = 0; i < count; ++i) {
        const Ref<Collider>& collider = found[static_cast<size_t>(i)];
        const Ref<Body> body = collider->GetBody();
        // A body with several colliders counts once, by the one found first.
        if (!body || body->Kind() == BodyKind::Static || !seen.insert(body.Id()).second) continue;
        const auto known = previous.find(body.Id());
        const bool tracked = known != previous.end();
        // When the table is full, known bodies are still followed and new ones wait until entries
        // expire.
        if (!tracked && previous.size() >= MostBodies) continue;
        Contact now{collider->GetBounds().Min().y - SurfaceY(), clock, tracked ? known->second.LastSplash : -10};
        float speed = body->Velocity().y;
        // A body moved without a velocity gets its speed from its path: from 0.2 to -0.3 in one
        // tick is -15.
        if (std::fabs(speed) < 0.1f && tracked) speed = (now.Bottom - known->second.Bottom) / std::max(clock - known->second.Time, 0.001f);
        // A known body splashes when its bottom changes sides, going in or coming out. One seen
        // for the first time must be falling and be no more than 2 units under, so that things
        // resting deep down make no splash.
        const bool crosses = tracked ? (known->second.Bottom > 0) != (now.Bottom > 0) : now.Bottom <= 0 && now.Bottom > -2 && speed < -0.5f;
        if (crosses && clock - now.LastSplash > 0.2f && std::fabs(speed) > 0.5f) {
            const Vector2 at(collider->GetBounds().center.x, SurfaceY());
            Splash(at, speed);
            PlaySplashFeedback(at, speed);
            now.LastSplash = clock;
        }
        previous[body.Id()] = now;
    }
    // Bodies out of the box for over 0.25 s are forgotten, which frees their place and makes them
    // new when they return.
    std::erase_if(previous, [this](const auto& one) { return clock - one.second.Time > 0.25f; });
}

void PlanetWater::Splash(Vector2 worldPosition, float verticalSpeed) {
    const float x = worldPosition.x - object->Position().x;
    // In water 360 wide, a hit 90 right of the middle is at 0.75. Falling bodies have negative
    // speed and so push the surface down.
    if (std::fabs(x) <= width / 2) waves.Splash(x / width + 0.5f, Clamp(settings.ImpactStrength * verticalSpeed, -5, 5));
}

void PlanetWater::PlaySplashFeedback(Vector2 position, float speed) {
    // One limit for all bodies: many landing together make their waves but share one sound and
    // effect.
    if (clock - lastFeedback < 0.1f) return;
    lastFeedback = clock;
    // Speed 4 gives 0.5 + 0.3 = 0.8 of SplashVolume; from 5.6 on it is full.
    if (settings.SplashSound) settings.SplashSound->PlayInPoz(position, 1, Clamp01(std::fabs(speed) * 0.125f + 0.3f) * settings.SplashVolume);
    if (!settings.SplashEffect || !MyPartikle::instance) return;
    const Ref<ParticleSystem> splash = MyPartikle::instance->SpamujWTymMiejscuBezZmainyKoloru(settings.SplashEffect, position + Vector2(0, 0.05f));
    if (!splash) return;
    for (const Ref<ParticleSystem>& drops : splash->object->GetAllBelow<ParticleSystem>(true)) {   // it jumps out of the water, behind the same ground
        drops->sortingLayer = meshRenderer->sortingLayer;
        drops->order = meshRenderer->order + 1;
    }
}
