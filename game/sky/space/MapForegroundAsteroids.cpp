/*
 * Draws rocks for three neighbouring map areas as flat quads on a plane that is carried along
 * right before the camera. LateUpdate gives each area one of three reusable zones, and each zone
 * has a mesh per depth whose corners are rewritten while its rocks are in view. A rock's place is
 * reckoned in world units around the area's middle, projected to the viewport and from there laid
 * on the plane. FindIcons has to run for an area before its bands are updated, since the rocks
 * fade where they would cover its icons.
 */
#include "game/sky/space/MapForegroundAsteroids.h"

#include <algorithm>
#include <cmath>

#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/UI_Space.h"
#include "game/sky/space/BacgroundScroller.h"
#include "game/sky/space/MapNebulaBackdrop.h"

DESCRIBE(MapForegroundAsteroids, map, asteroidMaterial, paletteSource, tint, driftSpeed)

namespace {

struct Rock {
    float x, y, size;   // parts of the view
};
// Places below 0 or above 1 lie outside the view's edge, so that the large rocks only reach in
// from there.
constexpr std::array<Rock, 10> Layout = {{{-0.025f, 0.18f, 0.48f}, {1.025f, 0.25f, 0.34f}, {0.99f, 1.025f, 0.24f}, {0.12f, 0.79f, 0.11f}, {0.16f, 0.32f, 0.065f},
                                          {0.285f, 0.2f, 0.055f}, {0.32f, 0.09f, 0.04f}, {0.63f, 0.045f, 0.105f}, {0.8f, 0.32f, 0.085f}, {0.91f, 0.72f, 0.045f}}};

struct Depth {
    std::vector<int> rocks;
    float parallax, softness, reconstruction;
};
// The numbers are indices into Layout, and each of its ten rocks belongs to just one band. A
// parallax of 1 would move a rock with the map: 0.65 lags behind it, 1.65 overtakes it.
const std::array<Depth, 3> Bands = {{{{4, 5, 6, 9}, 0.65f, 2.3f, 0}, {{3, 7, 8}, 1.05f, 2.9f, 1}, {{0, 1, 2}, 1.65f, 3.8f, 1}}};

}

// Called each frame, it builds the objects once and otherwise only makes sure that there is a
// camera. The reference height is taken at that first success and kept, so a later zoom changes
// how the rocks are projected, not how they are laid out.
bool MapForegroundAsteroids::Initialize() {
    if (!view) {
        const Ref<CameraRig> rig = map->MyFunctionSkr->CameraRig();
        view = rig ? rig->object->Get<Camera>() : nullptr;
    }
    if (!view) return false;
    if (renderRoot) return true;
    referenceHeight = 2 * view->ShownHalfHeight();
    renderRoot = Object::Create("Map Asteroid Parallax", object);
    for (size_t z = 0; z < zones.size(); ++z) {
        for (size_t b = 0; b < Bands.size(); ++b) {
            Band& band = zones[z].Bands[b];
            const auto count = static_cast<uint32_t>(Bands[b].rocks.size());
            band.Mesh = Mesh::Make("Map Asteroid Band");
            band.Mesh->vertices.resize(4 * count);
            for (uint32_t k = 0; k < count; ++k) {
                // Two triangles share the corners 0 and 2; the second rock gets 4, 5, 6 and 4, 6,
                // 7.
                for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) band.Mesh->triangles.push_back(4 * k + corner);
            }
            Ref<Object> holder = Object::Create("Asteroid Zone Slot " + std::to_string(z) + " Depth " + std::to_string(b), renderRoot);
            band.Renderer = holder->Add<MeshRenderer>();
            band.Renderer->mesh = band.Mesh;
            band.Renderer->material = asteroidMaterial;
            band.Renderer->lit = false;
            band.Renderer->sortingLayer = "Plan5";
            band.Renderer->order = static_cast<int>(b);
            // UpdateBand turns it on once a rock of the band is in view.
            band.Renderer->SetEnabled(false);
        }
    }
    return true;
}

void MapForegroundAsteroids::AssignZone(Zone& zone, int id) {
    zone.Id = id;
    // Without a palette, the first cloud's colour is taken at once instead of fading over from the
    // area that had this zone before.
    zone.HasPalette = false;
    zone.Palette = zone.TargetPalette = Color::White;
    for (size_t b = 0; b < Bands.size(); ++b) {
        for (size_t k = 0; k < Bands[b].rocks.size(); ++k) {
            // Neighbouring areas show other pictures in the same places. Area 4 and rock 9 give 13
            // % 6 = 1: the middle column of the upper row.
            const int picture = (id + Bands[b].rocks[k]) % 6;
            const float left = static_cast<float>(picture % 3) / 3, low = picture < 3 ? 0.5f : 0;
            Vertex* corners = &zone.Bands[b].Mesh->vertices[4 * k];
            // The order is low left, high left, high right, low right, the same as in Square in
            // UpdateBand; the two have to agree, or the pictures are twisted.
            corners[0].uv = {left, low};
            corners[1].uv = {left, low + 0.5f};
            corners[2].uv = {left + 1 / 3.0f, low + 0.5f};
            corners[3].uv = {left + 1 / 3.0f, low};
        }
    }
    RefreshPalette(zone);
}

void MapForegroundAsteroids::RefreshPalette(Zone& zone) const {
    if (!paletteSource) return;
    // Nearness is judged in the view, from the middle of the area and not from each rock, so that
    // all rocks of an area share one colour.
    const Vector2 middle = view->WorldToViewport(map->GenMapySwiata->CentralnaPozycjaObszaru(zone.Id)).XY();
    float nearest = Infinity;
    for (const Ref<Objekt_Bg>& piece : paletteSource->activeObjects) {
        Color palette;
        Vector3 position;
        const Ref<MapNebulaBackdrop> cloud = piece ? piece->object->Get<MapNebulaBackdrop>() : nullptr;
        if (!cloud || !cloud->TryGetAsteroidPalette(palette, position)) continue;
        const Vector3 seen = view->WorldToViewport(position);
        const float distance = (seen.XY() - middle).LengthSquared();
        if (seen.z <= 0 || distance >= nearest) continue;
        nearest = distance;
        zone.TargetPalette = palette;
    }
    // With no cloud in front of the camera the zone keeps the colour it had.
    if (nearest == Infinity) return;
    if (!std::exchange(zone.HasPalette, true)) zone.Palette = zone.TargetPalette;
}

void MapForegroundAsteroids::HideBands() {
    for (Zone& zone : zones) {
        for (Band& band : zone.Bands) {
            // There are no renderers before the first successful Initialize, and OnDisable may
            // come earlier.
            if (band.Renderer) band.Renderer->SetEnabled(false);
        }
    }
}

void MapForegroundAsteroids::LateUpdate() {
    using enum GameMenager::GameState;
    const bool shown = map && map->GenMapySwiata && asteroidMaterial &&
                       (map->CurrentGameState() == MapaLeveli || map->CurrentGameState() == MapaLeveliStartRozgrywki || map->CurrentGameState() == MapaLeveliPrzejscieDoNextStaga);
    // The order counts: Initialize reads the map, and the view is there only after it.
    if (!shown || !Initialize() || !view->ActiveAndEnabled()) return HideBands();

    // They are drawn on a plane right before the camera, so that nothing of the map gets between them.
    const Vector3 eye = view->object->Position();
    const float distance = view->nearDistance + 2, aspect = view->Aspect();
    // The height of the view at that distance; the field of view is in degrees, and 360 instead of
    // 180 halves the angle. 60 degrees at distance 3 give 3.46.
    const float uiHeight = 2 * distance * std::tan(view->fieldOfView * Pi / 360), referenceWidth = referenceHeight * aspect;
    renderRoot->SetPosition(view->ViewportToWorld({0.5f, 0.5f, distance}));
    renderRoot->SetRotation(view->object->Rotation());

    age += Time::RealDelta() * driftSpeed;
    const bool due = Time::RealNow() >= nextPaletteTime;
    if (due) nextPaletteTime = Time::RealNow() + 0.25;
    // The share of the way to go in this frame, independent of the frame rate: about 0.064 at 60
    // frames a second.
    const float eased = Clamp01(1 - std::exp(-4 * Time::RealDelta()));
    // Area 5 gives 4, 5 and 6; area 1 gives 1, 2 and 3, as none below 1 is asked for.
    const int first = std::max(map->GenMapySwiata->AreaAtWorldPosition(eye) - 1, 1);
    for (int id = first; id < first + 3; ++id) {
        // Three ids in a row always fall into different zones. Going from 4, 5, 6 to 5, 6, 7
        // reassigns only zone 1, from 4 to 7.
        Zone& zone = zones[static_cast<size_t>(id % 3)];
        if (zone.Id != id) AssignZone(zone, id);
        else if (due) RefreshPalette(zone);
        zone.Palette = Lerp(zone.Palette, zone.TargetPalette, eased);
        const Vector3 center = map->GenMapySwiata->CentralnaPozycjaObszaru(id);
        const View seen{eye - center, referenceWidth, uiHeight * aspect, uiHeight};
        // The test uses the slowest band: once that has slid 1.8 widths aside, the faster ones are
        // further still. At a width of 10 this is beyond 27.7 units.
        const bool away = referenceWidth * 1.8f < std::fabs(seen.cameraDelta.x) * Bands[0].parallax;
        if (!away) FindIcons(id);
        for (int depth = 0; depth < Depths; ++depth) {
            if (away) zone.Bands[static_cast<size_t>(depth)].Renderer->SetEnabled(false);
            else UpdateBand(zone, depth, seen);
        }
    }
}

void MapForegroundAsteroids::FindIcons(int area) {
    // Emptied first, so that an unknown area does not inherit the icons of the one before.
    icons.clear();
    const Gen_Mapy_Swiata::ObszarComp* shown = map->GenMapySwiata->Area(area);
    if (!shown) return;
    const auto keepClear = [this](const Ref<Object>& icon) {
        if (!icon || !icon->Active()) return;
        const Vector3 place = icon->Position(), edge = place + Vector3(0, 2 * std::fabs(icon->WorldScale().y), 0);   // pictures are 4 high
        const Vector3 seen = view->WorldToViewport(place);
        icons.emplace_back(seen.x, seen.y, view->WorldToViewport(edge).y - seen.y);
    };
    for (const auto& item : shown->Icons) keepClear(item.Icon);
    keepClear(map->GenMapySwiata->lander);
}

float MapForegroundAsteroids::Clearness(Vector2 place, float radius) const {
    constexpr float Margin = 0.05f;   // of the view's height, in which it comes out
    float clear = 1;
    for (Vector3 icon : icons) {
        // Sideways distances are turned into parts of the height, or the circles would be ovals. A
        // rock of radius 0.08 at 0.2 from an icon of radius 0.1 leaves 0.02, which gives 0.4.
        const Vector2 way((place.x - icon.x) * view->Aspect(), place.y - icon.y);
        clear = std::min(clear, Clamp01((way.Length() - icon.z - radius) / Margin));
    }
    return clear;
}

Vector3 MapForegroundAsteroids::ProjectCameraRelative(Vector3 relative) const { return view->WorldToViewport(view->object->Position() + relative); }

void MapForegroundAsteroids::UpdateBand(const Zone& zone, int depth, const View& seen) const {
    const Depth& layer = Bands[static_cast<size_t>(depth)];
    const Band& band = zone.Bands[static_cast<size_t>(depth)];
    const float aspect = view->Aspect();
    bool any = false;
    for (size_t k = 0; k < layer.rocks.size(); ++k) {
        const auto index = static_cast<size_t>(layer.rocks[k]);
        const float number = static_cast<float>(index), id = static_cast<float>(zone.Id);
        // Each rock and area starts at another angle, and rocks with higher numbers sway a little
        // faster, so that they do not move in step.
        const float angle = 1.7f * number + (0.007f * number + 0.09f) * age + 0.73f * id, s = std::sin(angle), c = std::cos(0.8f * angle);
        const Vector3 at(seen.referenceWidth * (Layout[index].x - 0.5f + 0.007f * s) - seen.cameraDelta.x * layer.parallax,
                         referenceHeight * (Layout[index].y - 0.5f + 0.009f * c) - seen.cameraDelta.y * layer.parallax,
                         -seen.cameraDelta.z);
        // On a narrow screen the large rocks would fill the view: at aspect 0.5 the limit is 0.14
        // of the height, while the largest asks for 0.48.
        const float size = std::min(Layout[index].size * referenceHeight, seen.referenceWidth * 0.28f);
        const Vector3 place = ProjectCameraRelative(at);
        // The height in the view is measured by projecting a second point. Half the diagonal of a
        // square is 0.707 of its side, so 0.72 covers it at any rotation.
        const float high = std::fabs(ProjectCameraRelative(at + view->object->Up() * size).y - place.y), reach = 0.72f * high;
        Vertex* corners = &band.Mesh->vertices[4 * k];
        const bool out = place.z <= view->nearDistance || place.x + reach / aspect < 0 || place.x - reach / aspect > 1 || place.y + reach < 0 || place.y - reach > 1;
        if (out) {
            // All corners in one point draw nothing, while the band's other rocks stay visible.
            for (int i = 0; i < 4; ++i) corners[i].position = {};
            continue;
        }
        any = true;
        const float half = high * seen.uiHeight / 2;
        const Vector2 middle((place.x - 0.5f) * seen.uiWidth, (place.y - 0.5f) * seen.uiHeight);
        // Even right over an icon a tenth of the rock remains.
        const Color32 clearness = Color(1, 1, 1, Lerp(0.1f, 1, Clearness(place.XY(), high * 0.4f)));
        constexpr std::array Square = {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)};
        for (size_t i = 0; i < 4; ++i) {
            corners[i].position = middle + Rotate(Square[i] * half, 7 * s + 47 * number + 29 * id);
            corners[i].color = clearness;
        }
    }
    band.Renderer->SetEnabled(any);
    if (!any) return;
    // This also passes on the picture corners that AssignZone wrote, as a band is not shown
    // without coming through here.
    band.Mesh->Changed();
    // The nearer, the darker: they frame the view and leave the light to the map.
    constexpr std::array Dark = {0.75f, 0.55f, 0.36f};
    const float shade = Dark[static_cast<size_t>(depth)];
    ShaderValues own = band.Renderer->Values();
    own.Set("_Color", Color(tint.r * shade, tint.g * shade, tint.b * shade, tint.a));
    own.Set("_PaletteColor", zone.Palette);
    own.Set("_PaletteBlend", zone.HasPalette ? 1.0f : 0.0f);
    own.Set("_Softness", layer.softness);
    own.Set("_SmoothReconstruction", layer.reconstruction);
    band.Renderer->SetValues(own);
}

void MapForegroundAsteroids::OnDestroy() {
    for (Zone& zone : zones) {
        for (Band& band : zone.Bands) Discard(band.Mesh);
    }
}
