/*
 * Draws a cloud as one square whose look comes from shader values set on its own renderer. A cloud
 * is placed either over a gradient's mesh, where it fades in at once, or in a camera's view, where
 * it stays hidden until the camera rests and is then placed again and faded in. Settings such as
 * brightness and softness are only stored in fields; applying a palette sends them to the shader,
 * so it has to come after them. Opacity is the exception and takes effect immediately, on the halo
 * too.
 */
#include "game/sky/space/PlanetNebula.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/scenery/GradientMesh.h"

DESCRIBE(PlanetNebula, brightness, softness, saturationScale, opacity)

static const ShaderName Opacity("_Opacity"), Brightness("_Brightness"), Softness("_Softness"), Body("_BodyColor"), Core("_CoreColor"), Shadow("_ShadowColor"),
    Place("_Place"), Tint("_Color");
constexpr float EntryFadeDuration = 0.8f;   // s

// Numbers of its own for each cloud; products wrap.
static SeededRandom Chance(int seed, int index) {
    return SeededRandom(static_cast<int32_t>(static_cast<uint32_t>(seed) * 73856093u ^ static_cast<uint32_t>(index) * 19349663u));
}

Ref<PlanetNebula> PlanetNebula::Create(const Ref<Object>& parent, Vector3 position, float size, const Ref<Material>& material, float intensity, int index) {
    Ref<Object> cloud = Object::Create("Planet Nebula " + std::to_string(index), parent);
    if (parent) cloud->layer = parent->layer;
    cloud->SetPosition(position);
    cloud->SetLocalScale(std::max(size, 1.0f));
    // Turns each cloud by a further 137.5 degrees, so neighbours don't show the same pattern
    // upright: 0, 137.5, 275, then 412.5, which is 52.5.
    cloud->SetLocalRotation(Quaternion::AroundZ(static_cast<float>(index) * 137.5f));
    Ref<PlanetNebula> nebula = cloud->Add<PlanetNebula>();
    // Added after the nebula itself, so the field is set by hand here; the square needs it.
    nebula->meshRenderer = cloud->Add<MeshRenderer>();
    nebula->MakeSquare();
    nebula->meshRenderer->material = material;
    nebula->meshRenderer->sortingLayer = "Tlo";
    nebula->meshRenderer->order = index;
    nebula->meshRenderer->lit = false;
    nebula->brightness = Clamp(intensity, 0, 2);
    // Another piece of the pattern for each.
    nebula->SetValue(Place, Color(static_cast<float>(index) * 0.377f, static_cast<float>(index) * 0.213f, 0, 0));
    return nebula;
}

void PlanetNebula::OnCreate() {
    meshRenderer = object->Get<MeshRenderer>();
    // A mesh already set on the renderer is kept, and then there is nothing of its own to discard
    // later.
    if (meshRenderer && !meshRenderer->mesh) MakeSquare();
}

// The square has side 1 around the origin, so the object's scale is its width and it turns about
// its middle.
void PlanetNebula::MakeSquare() {
    ownedMesh = Mesh::Make("Planet Nebula Quad");
    ownedMesh->Quad({-0.5f, -0.5f, 1, 1});
    ownedMesh->Changed();
    meshRenderer->mesh = ownedMesh;
}

void PlanetNebula::OnDestroy() { Discard(ownedMesh); }

// Reads the renderer's values, changes one and writes them back, so that the others survive. Needs
// a renderer.
void PlanetNebula::SetValue(ShaderName name, Color value) {
    ShaderValues own = meshRenderer->Values();
    own.Set(name, value);
    meshRenderer->SetValues(own);
}

void PlanetNebula::SetValue(ShaderName name, float value) {
    ShaderValues own = meshRenderer->Values();
    own.Set(name, value);
    meshRenderer->SetValues(own);
}

// Centres the cloud on the mesh's bounds and sizes it by their shorter side: 22 by 33 at scale 1
// gives 22 / 2.2 = 10. The same seed and index give the same turn.
void PlanetNebula::ConfigureGradient(const GradientMesh& gradient, float scale, int seed, int index) {
    SeededRandom chance = Chance(seed, index);
    const Bounds& area = gradient.GetMesh()->bounds;
    object->SetLocalPosition(area.center);
    float size = Clamp(scale, 0.25f, 2) * std::min(area.Size().x, area.Size().y) / 2.2f;
    object->SetLocalScale({size, size, 1});
    object->SetLocalRotation(Quaternion::AroundZ(static_cast<float>(chance.Sample()) * 360));
    // Hidden before the routine starts, so it can't flash at its former opacity.
    SetOpacity(0);
    StartRoutine(FadeIn());
}

void PlanetNebula::ConfigureAtmosphere(float mipSoftness, float saturation) {
    softness = Clamp(mipSoftness, 0, 5);
    saturationScale = Clamp01(saturation);
}

// Runs on real time and eases at both ends: after 0.2 of 0.8 s opacity is about 0.16, after 0.4 s
// one half.
Routine PlanetNebula::FadeIn() {
    for (float elapsed = 0; elapsed < EntryFadeDuration; elapsed += Time::RealDelta()) {
        SetOpacity(SmoothStep(0, 1, elapsed / EntryFadeDuration));
        co_await NextFrame();
    }
    // The loop ends without reaching the full value, so it is set here.
    SetOpacity(1);
}

void PlanetNebula::SetOpacity(float value) {
    // Kept even without a renderer, since a palette or halo that comes later applies the stored
    // value.
    opacity = value;
    if (meshRenderer) SetValue(Opacity, value);
    if (!haloRenderer) return;
    ShaderValues halo = haloRenderer->Values();
    halo.Set(Tint, Color(1, 1, 1, value));
    haloRenderer->SetValues(halo);
}

void PlanetNebula::SetHaloRenderer(const Ref<MeshRenderer>& renderer) {
    haloRenderer = renderer;
    // Brings a halo that joins in the middle of a fade to the current opacity at once.
    SetOpacity(opacity);
}

void PlanetNebula::ApplyPalette(const Ref<KolorystykaPlanet>& palette, int index) {
    if (!palette || !meshRenderer) return;
    // Wraps the index round the list, which must not be empty: index 5 in a list of 3 picks entry
    // 2.
    auto pick = [index](const auto& list) { return list[static_cast<size_t>(index) % list.size()]; };
    bool patches = !palette->KoloryPlackowWtle.empty(), gradients = !palette->KoloryGradientowWTle.empty();
    Color base = patches ? pick(palette->KoloryPlackowWtle) : gradients ? pick(palette->KoloryGradientowWTle).At(0) : palette->KolorPlanety;
    Color accent = gradients ? pick(palette->KoloryGradientowWTle).At(0.4f) : base;
    float hue, saturation, value;
    RgbToHsv(base, hue, saturation, value);
    float bodySaturation = saturation * saturationScale;
    SetValue(Body, HsvToRgb(hue, bodySaturation, 0.55f));
    // The floor of 0.58 keeps the core coloured when the body is pale: saturation 0.5 at scale 0.8
    // makes a body of 0.4, 0.4 * 0.72 = 0.288 is raised to 0.58, and the core gets 0.464.
    SetValue(Core, HsvToRgb(hue, Clamp01(saturationScale * std::max(bodySaturation * 0.72f, 0.58f)), 0.88f));
    // Overwrites the base's hue and saturation, so body and core must be set before this.
    RgbToHsv(accent, hue, saturation, value);
    SetValue(Shadow, HsvToRgb(hue, saturation * saturationScale, 0.12f) * 0.45f);
    SetValue(Brightness, brightness);
    SetValue(Softness, softness);
    SetValue(Opacity, opacity);
}

// --- In the sky of a camera

void PlanetNebula::ConfigureSky(const Ref<Camera>& camera, float scale, int seed) {
    skyCamera = camera;
    skyScale = scale;
    SeededRandom chance = Chance(seed, 1);
    auto next = [&chance](float low, float high) { return LerpUnclamped(low, high, static_cast<float>(chance.Sample())); };
    // The order of these draws fixes which number goes where; changing it moves the clouds of
    // existing seeds.
    skyPosition.x = next(0.18f, 0.82f);
    skyPosition.y = next(0.45f, 0.78f);
    skySizeVariation = next(0.85f, 1.1f);
    object->SetLocalRotation(Quaternion::AroundZ(next(0, 360)));
    PositionInView();
    // Without a camera the cloud keeps its opacity and no routine starts.
    if (!skyCamera) return;
    SetOpacity(0);
    StartRoutine(AnchorAfterEntry());
}

void PlanetNebula::PositionInView() {
    if (!skyCamera) return;
    Vector3 eye = skyCamera->object->Position();
    // Keeps the cloud's present distance along the view, but at least one unit beyond the near
    // plane.
    float depth = std::max(skyCamera->nearDistance + 1, Dot(object->Position() - eye, skyCamera->object->Forward()));
    Vector3 view = skyCamera->ViewportToWorld({1, 1, depth}) - skyCamera->ViewportToWorld({0, 0, depth});
    float size = skySizeVariation * Clamp(skyScale, 0.25f, 2) * std::min(0.72f * view.x, 1.1f * view.y);
    // Caps what a large scale asks for. In a view of 16 by 9, scale 2 without variation asks for 2
    // * 9.9 = 19.8 and gets 11.25.
    size = std::min({size, 0.85f * view.x, 1.25f * view.y});
    object->SetPosition(skyCamera->ViewportToWorld({skyPosition.x, skyPosition.y, depth}));
    Vector3 around = object->Parent() ? object->Parent()->WorldScale() : Vector3(1, 1, 1);
    // Divides by the parent's scale so that the size holds in the world: 10 under a parent scaled
    // by 2 becomes 5. The lower bound avoids dividing by zero.
    object->SetLocalScale({size / std::max(std::fabs(around.x), 0.001f), size / std::max(std::fabs(around.y), 0.001f), 1});
}

// Takes its place when the camera has come to rest, at the latest after a moment.
Routine PlanetNebula::AnchorAfterEntry() {
    float elapsed = 0, still = 0;
    Vector3 last = skyCamera->object->Position();
    // Waits more than 0.75 s and until the camera has been still for over 0.2 s, but gives up
    // waiting at 2.5 s.
    while (elapsed < 2.5f && !(elapsed > 0.75f && still > 0.2f)) {
        co_await NextFrame();
        // The camera may go away during any wait, so it is tested before each use.
        if (!skyCamera) co_return;
        Vector3 now = skyCamera->object->Position();
        // Compares squared lengths: moves under about 0.03 units a frame count as still, a larger
        // one starts the count again.
        still = (now - last).LengthSquared() < 0.001f ? still + Time::RealDelta() : 0;
        last = now;
        elapsed += Time::RealDelta();
    }
    // The first placing was for where the camera stood at the start; this one uses its final view,
    // while the cloud is still invisible.
    PositionInView();
    StartRoutine(FadeIn());
}
