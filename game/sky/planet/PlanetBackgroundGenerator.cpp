/*
 * Builds the far scenery behind a planet as child objects and dresses it in the planet's colours.
 * Generate reads the planet's surface, clears earlier layers, shapes ground for one to three
 * layers, puts buildings on it, adds mountains if wanted, then hands over to ApplyPresentation and
 * PlayEntrance. ApplyPresentation can run again alone, as it changes visibility, pace and material
 * values but makes no objects. The palette, preset and backdrop kept by Generate feed the colour
 * and pace methods, so they must be set before those run. ClearLayers stops the entrance before it
 * empties the lists that the entrance walks through.
 */
#include "game/sky/planet/PlanetBackgroundGenerator.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <stdexcept>

#include "engine/camera/CameraRig.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/scenery/Parallaxa.h"
#include "game/sky/planet/PlanetBackgroundCity.h"
#include "game/sky/space/PlanetAtmosphere.h"

DESCRIBE(PlanetBackgroundGenerator)

constexpr int MountainsIndex = 3;
// PlanetBackgroundTerrainMesh divides its shades by the same 1.25 before storing them, so the two
// numbers must change together. A shade of 1.12 is stored as 0.896, and the ground material gets
// 1.25 as its brightness.
constexpr float ShadeRange = 1.25f;   // corner colours hold shades up to this, as parts of it

// An index other than 0 and 1 reads z, so callers must keep it within 0 to 2.
static float Of(Vector3 layers, int index) { return index == 0 ? layers.x : index == 1 ? layers.y : layers.z; }
// Seeds are mixed in unsigned numbers, where overflow wraps; the same sums in int would be
// undefined.
static int Wrapped(uint32_t seed) { return static_cast<int>(seed); }

// Hashes the exact bits, so even the smallest change of a height gives another fingerprint.
void PlanetBackgroundGenerator::AddHash(float value) { AddHash(std::bit_cast<uint32_t>(value)); }

// Reads x and y only, as both mesh builders leave z at 0. Red alone is enough for the colours,
// which are greys. The hash depends on order, so swapping the two loops changes each fingerprint
// made with colours.
void PlanetBackgroundGenerator::AddHash(const Mesh& mesh, bool withColors) {
    for (const Vertex& one : mesh.vertices) {
        AddHash(one.position.x);
        AddHash(one.position.y);
    }
    for (const Vertex& one : mesh.vertices) {
        if (withColors) AddHash(static_cast<uint32_t>(one.color.r));
    }
}

// --- Making it

void PlanetBackgroundGenerator::Generate(const Ref<GeneratorPlanety>& planet, const Ref<KolorystykaPlanet>& colors, int seed, const PlanetBackgroundSettings& settings,
                                         const std::vector<PlanetBackgroundBuilding>& buildings, const Ref<Shader>& shader, const Ref<MyFunction>& cameraService,
                                         const Ref<Parallaxa>& backdrop) {
    // Checked before anything is touched: a throw here, or from Capture below, leaves the earlier
    // scenery standing.
    if (!shader || !colors || !planet) throw std::invalid_argument("Background City: brak shadera, kolorystyki lub planety.");
    // The surface is read once and kept for later calls. If Capture throws, the profile stays
    // empty and the next call tries again.
    if (source.heights.empty()) source = GroundProfile::Capture(*planet);
    // The flag is set only once a rig is found, because the exchange is not reached without one. A
    // first call without a camera thus leaves the capture to a later call.
    if (Ref<::CameraRig> rig = cameraService ? cameraService->CameraRig() : nullptr; rig && !std::exchange(cameraOriginCaptured, true)) {
        constexpr float Eyes = 2;   // over the ground; while he lands the view may be anywhere
        cameraOrigin = rig->object->Position();
        // Needs the surface captured above. Ground at 10 gives an origin at 12, wherever the
        // camera is at that moment.
        cameraOrigin.y = source.At(cameraOrigin.x) + Eyes;
    }
    ClearLayers();
    palette = colors;
    atmospherePreset = planet->UstawieniePlanety;
    backdropReference = backdrop;
    GeneratedSeed = seed;
    BuildingCount = 0;
    hash = 2166136261u;
    // The switches are noted before ApplyPresentation first turns them off. Noting them again on a
    // later call would record the hidden state as the one to restore.
    if (originalRenderers.empty()) {
        for (const Ref<Tilemap>& map : {planet->TileDrugiPlan, planet->TileDrugiPlanCien}) {
            if (Ref<Renderer> drawn = map ? map->object->Get<Renderer>() : nullptr) originalRenderers.emplace_back(drawn, drawn->Enabled());
        }
    }

    // Each layer's seed is this base plus a multiple of a constant. Seed 0 gives 16777619 for the
    // first layer and 33555238 for the second.
    const uint32_t base = static_cast<uint32_t>(seed) * 486187739u + 16777619u;
    std::vector<PlanetBackgroundCityGenerator::Placement> placed;
    // At least one layer is made and at most three, since the per-layer values come from
    // three-part vectors. A shorter Layers list makes at() throw.
    for (int i = 0; i < std::clamp(settings.LayerCount, 1, 3); ++i) {
        const PlanetBackgroundLayerSettings& own = settings.Layers.at(static_cast<size_t>(i));
        const int layerSeed = Wrapped(base + static_cast<uint32_t>(i) * 16777619u);
        // The order matters: the valley and the first smoothing work on raw heights, and LeaveSky
        // then pulls the result to the real surface. LeaveSky compares sample by sample with the
        // source, which works because Variant copies its count and step.
        GroundProfile ground = source.Variant(layerSeed, own);
        ground.MakeValley(settings, layerSeed);
        ground.Smooth();
        ground.LeaveSky(source, own.HeightOffset);
        const auto city = PlanetBackgroundCityGenerator::Place(ground, buildings, own, settings.Density, layerSeed ^ 0x35A78F21, settings.BuildingSizeMultiplier, placed);
        // Placements pile up from the nearest layer outwards, so Place receives those of the
        // nearer layers when it works on a farther one.
        placed.insert(placed.end(), city.begin(), city.end());

        Layer layer = MakeLayer(own.Name, cameraService, GetLayerCameraFollow(settings, i));
        layer.Material = Material::Make(shader);
        layer.BuildingMaterial = Material::Make(shader);
        // All buildings of a layer share one material, so the first picture in the list decides
        // the keyword for all of them.
        if (!buildings.empty() && buildings.front().PackedCity) layer.BuildingMaterial->SetKeyword("PACKED_CITY", true);
        // The flanks are at least as long as the ground itself: a span of 200 with an extension of
        // 120 gives 200 on each side.
        layer.Mesh = PlanetBackgroundTerrainMesh::Build(ground, own, layerSeed, std::max(settings.SideExtension, ground.Span()));
        Ref<MeshRenderer> drawn = layer.Content->Add<MeshRenderer>();
        drawn->mesh = layer.Mesh;
        drawn->material = layer.Material;
        drawn->sortingLayer = "TloBudynkiTyl";
        // Layers get -10, -20 and -30 and their buildings one less, so a nearer ridge covers a
        // farther city. The mountains at -45 stay behind them all.
        drawn->order = -10 * i - 10;
        drawn->lit = false;
        for (const auto& one : city) {
            const PlanetBackgroundBuilding& building = buildings[static_cast<size_t>(one.BuildingIndex)];
            Ref<Object> house = Object::Create(building.Sprite->name, layer.Content);
            // Sinks the foot by the width of the ridge's soft edge and a little more, or it would
            // show through there. A softness of 0.6 gives 0.615.
            const float sunk = std::max(0.0f, Of(settings.TerrainEdgeSoftness, i)) + 0.015f;
            // BaseY is in the picture's units, so it is scaled first. Ground at 10, scale 2, BaseY
            // -1 and a sink of 0.615 put the house at 11.385.
            house->SetLocalPosition({one.X, one.GroundY - one.Scale * building.BaseY - sunk, 0});
            house->SetLocalScale(one.Scale);
            Ref<SpriteRenderer> picture = house->Add<SpriteRenderer>();
            picture->sprite = building.Sprite;
            picture->material = layer.BuildingMaterial;
            picture->sortingLayer = drawn->sortingLayer;
            picture->order = drawn->order - 1;   // behind the ridge, which hides its foot
            picture->lit = false;
            AddHash(static_cast<uint32_t>(one.BuildingIndex));
            for (float value : {one.X, one.GroundY, one.Scale}) AddHash(value);
        }
        AddHash(*layer.Mesh, true);
        BuildingCount += static_cast<int>(city.size());
        layers.push_back(layer);
    }
    if (settings.DistantMountains) BuildMountains(settings, shader, cameraService, seed);
    // Eight hex digits and the closing zero. Leading zeros are kept, so fingerprints have equal
    // length: 255 becomes 000000FF.
    char text[9];
    std::snprintf(text, sizeof text, "%08X", hash);
    Fingerprint = text;
    // The new materials have no colours until this call, which also hides the planet's own back
    // wall if the scenery is shown.
    ApplyPresentation(settings);
    PlayEntrance(settings);
}

// Two nested objects keep two motions apart: Parallaxa sits on the root, while the entrance shifts
// the content inside it. On one object they would write over each other's position.
PlanetBackgroundGenerator::Layer PlanetBackgroundGenerator::MakeLayer(const std::string& name, const Ref<MyFunction>& cameraService, Vector2 follow) {
    Layer layer;
    layer.Root = Object::Create(name, object);
    // Meshes and buildings are laid out in world coordinates, so the root has to start at the
    // world's origin.
    layer.Root->SetPosition({});
    layer.Content = Object::Create("Visuals", layer.Root);
    layer.Parallax = layer.Root->Add<Parallaxa>();
    layer.Parallax->MyFunctionSkr = cameraService;
    layer.Parallax->CameraPositionOrigin = cameraOrigin;
    layer.Parallax->ParallaxEffect = follow.x;
    layer.Parallax->ParlaaxEffectY = follow.y;
    return layer;
}

void PlanetBackgroundGenerator::BuildMountains(const PlanetBackgroundSettings& settings, const Ref<Shader>& shader, const Ref<MyFunction>& cameraService, int seed) {
    // The row reaches past both ends by at least the planet's span: with a span of 200 and an
    // extension of 120 it is 600 wide. The lift moves foot and horizon alike.
    const float width = source.Span(), beyond = std::max(settings.SideExtension, width), lift = settings.MountainVerticalOffset;
    Layer layer = MakeLayer("Distant Mountains", cameraService, GetLayerCameraFollow(settings, MountainsIndex));
    layer.Mesh = PlanetBackgroundMountains::Build(source.startX - beyond, source.startX + width + beyond, source.bottom - 20 + lift, source.Mean() + 6 + lift,
                                                  settings.MountainHeight, seed, settings.MountainDensity);
    layer.Material = Material::Make(shader);
    // Drawn by the root and not by the content, and kept in a list of its own, so the entrance
    // does not move the mountains.
    Ref<MeshRenderer> drawn = layer.Root->Add<MeshRenderer>();
    drawn->mesh = layer.Mesh;
    drawn->material = layer.Material;
    drawn->sortingLayer = "TloBudynkiTyl";
    drawn->order = -45;
    drawn->lit = false;
    // Colours are left out because they are the same for each mountain mesh; only the outline
    // varies.
    AddHash(*layer.Mesh, false);
    mountains.push_back(layer);
}

// --- Its pace

Vector2 PlanetBackgroundGenerator::GetLayerCameraFollow(const PlanetBackgroundSettings& settings, int index) const {
    // Without the sky's pace a layer follows the camera by what its own parallax leaves over: 0.08
    // gives 0.92, and the mountains get 0.995.
    if (!settings.MatchBackdropParallax) {
        const float follow = 1 - Clamp01(index == MountainsIndex ? 0.005f : settings.Layers.at(static_cast<size_t>(index)).Parallax);
        return {follow, follow};
    }
    Vector2 sky = settings.FallbackBackdropFollow;
    if (backdropReference) {
        // The backdrop's pace counts in its parent's scale, so it is turned into world terms here
        // and into this object's terms below. The fallback is used as it stands.
        const Ref<Object> around = backdropReference->object->Parent();
        const Vector3 scale = around ? around->WorldScale() : Vector3(1, 1, 1);
        sky = {backdropReference->ParallaxEffect * scale.x, backdropReference->ParlaaxEffectY * scale.y};
    }
    const float towards = index == MountainsIndex ? 0.05f : Of(settings.MotionTowardsGameplay, index);
    const Vector3 own = object->WorldScale();
    // A sky pace of 0.4 with a share of 0.5 and scale 1 gives 0.2. This object's scale must not be
    // 0 in x or y.
    return Vector2(sky.x / own.x, sky.y / own.y) * (1 - Clamp01(towards));
}

// --- Its colours

Color PlanetBackgroundGenerator::GetDistantSkyColor() const {
    Color sky = palette->BackgroundFogColor();
    if (atmospherePreset && atmospherePreset->GenerujMglawiceWTle) {
        sky = Lerp(PlanetAtmosphere::BackgroundColor(*palette), PlanetAtmosphere::SkyColor(*palette, atmospherePreset->NasycenieAtmosfery, 0.22f), 0.65f);
    }
    // A nearly black colour has no usable hue to brighten, so it is replaced before the conversion
    // below.
    if (std::max({sky.r, sky.g, sky.b}) < 0.01f) sky = PlanetAtmosphere::SkyColor(*palette, 1, 0.28f);
    float hue, saturation, value;
    RgbToHsv(sky, hue, saturation, value);
    // Lifts only the brightness and keeps the hue: a value of 0.1 becomes 0.28, while 0.5 stays.
    return HsvToRgb(hue, saturation, std::max(value, 0.28f));
}

void PlanetBackgroundGenerator::ConfigureMaterial(Material& material, float tint, float brightness, int index, const PlanetBackgroundSettings& settings) const {
    const bool misty = atmospherePreset && atmospherePreset->GenerujMglawiceWTle;
    // Without the atmosphere switched on the influence is 0, which leaves the tint and the mist as
    // the palette has them.
    const float influence = misty ? Clamp01(atmospherePreset->WplywAtmosferyNaMiasto) : 0, saturation = atmospherePreset ? atmospherePreset->NasycenieAtmosfery : 1;
    ShaderValues& values = material.values;
    values.Set("_PlanetTint", palette->KolorPlanetyZtylu);
    values.Set("_SkyTint", PlanetAtmosphere::CityColor(*palette, saturation, static_cast<float>(index)));
    values.Set("_SkyTintStrength", influence);
    values.Set("_HorizonColor", PlanetAtmosphere::HorizonColor(*palette));
    // The last patch colour counts; an empty list has no last one, so the planet's colour stands
    // in.
    values.Set("_PatchColor", palette->KoloryPlackowWtle.empty() ? palette->KolorPlanetyZtylu : palette->KoloryPlackowWtle.back());
    // The atmosphere closes part of the gap to full tint: 0.35 with an influence of 0.5 becomes
    // 0.675, and 1 stays 1.
    values.Set("_TintStrength", tint + (1 - tint) * influence);
    values.Set("_Brightness", brightness);
    values.Set("_Softness", Clamp(Of(settings.BuildingSoftness, index), 0, 3));
    values.Set("_WindowBrightness", settings.WindowBrightness);
    float fog = Clamp01(Of(palette->BackgroundFogAmounts, index) * settings.FogStrength);
    Color mist = Lerp(palette->BackgroundFogColor(), PlanetAtmosphere::FogColor(*palette, saturation), influence);
    // This goes by index, not by how many layers exist, so with two layers neither of them sinks.
    // A fog of 0.5 rises to 0.95.
    if (index == 2) {   // the farthest sinks into the sky
        mist = (GetDistantSkyColor() * 1.25f).WithAlpha(1);
        fog += (1 - fog) * 0.9f;
    }
    values.Set("_FogColor", mist);
    values.Set("_FogAmount", fog);
}

// With no layers made, both loops are idle and the planet's renderers return to their noted state.
// Mountains exist only if Generate made them, so switching them on here later shows nothing until
// it runs again.
void PlanetBackgroundGenerator::ApplyPresentation(const PlanetBackgroundSettings& settings) {
    const bool show = settings.Enabled && HasGenerated();
    auto follow = [&](Layer& layer, int index) {
        const Vector2 pace = GetLayerCameraFollow(settings, index);
        layer.Parallax->ParallaxEffect = pace.x;
        layer.Parallax->ParlaaxEffectY = pace.y;
    };
    for (int i = 0; i < static_cast<int>(layers.size()); ++i) {
        Layer& layer = layers[static_cast<size_t>(i)];
        // SoloLayer counts from 1 and 0 means all, whereas the index counts from 0.
        layer.Root->SetActive(show && (settings.SoloLayer == 0 || settings.SoloLayer == i + 1));
        follow(layer, i);
        ConfigureMaterial(*layer.Material, 1, ShadeRange, i, settings);
        // The buildings were sunk by this width when they were made; changing it here does not
        // move them.
        layer.Material->values.Set("_TerrainEdgeWidth", std::max(0.0f, Of(settings.TerrainEdgeSoftness, i)));
        ConfigureMaterial(*layer.BuildingMaterial, settings.BuildingPlanetTint, settings.BuildingBrightness, i, settings);
        layer.BuildingMaterial->values.Set("_Shadow", 0.75f);
    }
    for (Layer& row : mountains) {
        row.Root->SetActive(show && settings.DistantMountains && settings.SoloLayer == 0);
        follow(row, MountainsIndex);
        // Must come before the fog values below, which replace those it sets for index 2.
        ConfigureMaterial(*row.Material, 1, 1, 2, settings);
        // The mountains get a little more fog than the farthest layer: 0.4 becomes 0.5, and then
        // 0.95.
        const float fog = Clamp01(palette->BackgroundFogAmounts.z * settings.FogStrength + 0.1f);
        row.Material->values.Set("_FogAmount", fog + (1 - fog) * 0.9f);
        row.Material->values.Set("_FogColor", GetDistantSkyColor());
    }
    for (const auto& [drawn, wasOn] : originalRenderers) {
        // A renderer that was off at the start stays off even when the scenery is hidden. The
        // reference may have emptied since it was noted.
        if (drawn) drawn->SetEnabled(!show && wasOn);
    }
}

// --- It rises into view, the farthest first

void PlanetBackgroundGenerator::PlayEntrance(const PlanetBackgroundSettings& settings) {
    constexpr float Slower = 3;
    // Stopped before the reset, so that the old run can't shift the layers again. The reset also
    // serves the case where no entrance follows.
    entranceRoutine.Stop();
    for (const Layer& layer : layers) layer.Content->SetLocalPosition({});
    if (!settings.Enabled || !settings.AnimateEntrance || settings.EntranceDistance <= 0 || settings.EntranceDuration <= 0) return;
    // Length and delay are stretched alike, which keeps their proportion: 0.42 becomes 1.26 and
    // 0.055 becomes 0.165.
    entranceRoutine = StartRoutine(AnimateEntrance(settings.EntranceDistance, settings.EntranceDuration * Slower, settings.EntranceLayerStagger * Slower));
}

Routine PlanetBackgroundGenerator::AnimateEntrance(float distance, float duration, float stagger) {
    // The last layer starts at once and each nearer one a delay later. Three layers with 1.26 and
    // 0.165 take 1.59 in all.
    const float each = std::max(duration, 0.01f), wait = std::max(stagger, 0.0f), last = static_cast<float>(layers.size()) - 1;
    for (float elapsed = 0; elapsed < each + last * wait; elapsed += Time::RealDelta()) {
        for (size_t i = 0; i < layers.size(); ++i) {
            const float left = 1 - Clamp01((elapsed - wait * (last - static_cast<float>(i))) / each);
            // The cube makes the rise fast at first and gentle at the end: halfway through, a
            // distance of 14 has only 1.75 left.
            layers[i].Content->SetLocalPosition({0, -distance * left * left * left, 0});
        }
        co_await NextFrame();
    }
    // The loop ends without drawing the final moment, so a small remainder is removed here.
    for (const Layer& layer : layers) layer.Content->SetLocalPosition({});
}

// --- Its end

void PlanetBackgroundGenerator::Release(Layer& layer) {
    if (layer.Root) {
        layer.Root->SetActive(false);
        Destroy(layer.Root);
    }
    // Mesh and materials were made for this layer alone and are discarded apart from the object
    // that showed them.
    Discard(layer.Mesh);
    Discard(layer.Material);
    Discard(layer.BuildingMaterial);
}

void PlanetBackgroundGenerator::ClearLayers() {
    // The routine reads the layers on each frame, so it must end before they go.
    entranceRoutine.Stop();
    for (std::vector<Layer>* all : {&layers, &mountains}) {
        for (Layer& layer : *all) Release(layer);
        all->clear();
    }
}

void PlanetBackgroundGenerator::OnDestroy() {
    // Gives the planet its back wall back; ClearLayers alone leaves those renderers as they are.
    for (const auto& [drawn, wasOn] : originalRenderers) {
        if (drawn) drawn->SetEnabled(wasOn);
    }
    ClearLayers();
}
