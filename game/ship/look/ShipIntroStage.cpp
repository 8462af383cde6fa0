/*
 * Builds a small scene around a ship model and keeps it moving. Initialize does the building once:
 * it scales and centers the model, makes the camera, then the scenery, and may take over the
 * game's lighting. From then on LateUpdate first sets the zoom, and Tick then lays out the scene
 * from that zoom and a running clock, so it follows the shape of the window. The lighting borrowed
 * from the shared manager is handed back when the stage is disabled or destroyed.
 */
#include "game/ship/look/ShipIntroStage.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/scenery/GradientMesh.h"
#include "game/ship/look/ShipIntroModel.h"
#include "game/sky/space/CameraStarfield.h"
#include "game/sky/space/PlanetNebula.h"

DESCRIBE(ShipIntroAtmosphere, Nebula, Asteroids, Particles, HullLit, GradientHalo, LightingProfile, ExampleShip)
DESCRIBE(ShipIntroStage, ToggleDistance)

namespace {

// Must stay below 32, as the camera turns it into a one-bit mask; 31 is the top bit, hence the
// unsigned 1 there.
constexpr int StageLayer = 31;
constexpr float FarShare = 0.24f, CloseShare = 0.78f;   // of the view that the ship fills

// A layer counts for one object alone, so the whole tree is walked. Parts added to the model later
// need this too, or the stage's camera leaves them out.
void SetLayer(Object& top) {
    top.layer = StageLayer;
    for (Object* child : top.Children()) SetLayer(*child);
}

struct CloudLook {
    Color shadow, body, core;
    Vector2 position, size;
    float turn;
    Color halo;
};
constexpr Color Space = Color::Hex(0x181145);   // never black
constexpr Color VioletShadow(0.12f, 0.06f, 0.28f), VioletBody(0.25f, 0.035f, 0.4f), VioletCore(0.75f, 0.23f, 0.65f);
constexpr Color VioletInner(0.32f, 0.1f, 0.55f);
// The third cloud is the first at 0.6 of its size: 2.7 becomes 1.62, and 2.3 becomes 1.38.
// Initialize makes three, so another row needs a higher count there.
const CloudLook Clouds[] = {
    {VioletShadow, VioletBody, VioletCore, {0.62f, 0.4f}, {2.7f, 2.3f}, 25, VioletInner},
    {{0.06f, 0.09f, 0.26f}, {0.025f, 0.23f, 0.32f}, {0.18f, 0.65f, 0.72f}, {-0.72f, -0.32f}, {2.7f, 2.3f}, -35, {0.05f, 0.3f, 0.42f}},
    {VioletShadow, VioletBody, VioletCore, {0.05f, -0.85f}, {1.62f, 1.38f}, 25, VioletInner},
};

}

// --- Building it

void ShipIntroStage::Initialize(const Ref<Object>& illustration, const Ref<ShipIntroAtmosphere>& atmosphere, bool lighting) {
    if (initialized || !illustration || !atmosphere) return;
    settings = atmosphere;
    model = illustration;
    model->SetParent(object, false);
    // Measured at scale 1, so the scale it came with has no say. A drawing 8 wide gets scale 4 and
    // ends up 32 wide; a width below 1 counts as 1, which avoids dividing by zero.
    model->SetLocalScale(1);
    constexpr float Width = 32;
    model->SetLocalScale(Width / std::max(ShipIntroModel::BoundsOf(model).Size().x, 1.0f));
    modelBounds = ShipIntroModel::BoundsOf(model);
    // The middle of the drawing, not its origin, goes to the stage's position.
    Vector3 away = object->Position() - modelBounds.center;
    model->SetPosition(model->Position() + away);
    modelBounds.center += away;
    modelCenter = model->LocalPosition();
    SetLayer(*model);
    for (const Ref<SpriteRenderer>& part : model->GetAllBelow<SpriteRenderer>(true)) {
        if (part->object->name == ShipIntroModel::FlamesName) flames.push_back(part->object);
    }

    // The camera comes first: framing writes to it, and stars and lighting are given it. Tick(0)
    // comes last, as it needs the finished scene, and puts everything in place without advancing
    // the clock.
    CreateCamera();
    SetFraming(true);
    for (int i = 0; i < 3; ++i) CreateCloud(i);
    worldBelow = CreateWorld("World below", "sky/limb", -18);
    worldBehind = CreateWorld("World behind", "sky/planet-pink", -19);   // the ship is small: it stands out before it
    CreateStars();
    CreateDust();
    for (int i = 0; i < 6; ++i) CreateRock(i);
    if (lighting) BindLighting();
    initialized = true;
    Tick(0);
}

Ref<Object> ShipIntroStage::Child(const std::string& name) {
    Ref<Object> child = Object::Create(name, object);
    child->layer = StageLayer;
    return child;
}

void ShipIntroStage::CreateCamera() {
    Ref<Object> eye = Object::Create("Intro camera", object);
    eye->SetLocalPosition({0, 0, -100});
    camera = eye->Add<Camera>();
    camera->kind = Camera::Kind::Orthographic;
    camera->nearDistance = 0.1f;
    camera->farDistance = 300;
    camera->background = Space;
    camera->depth = 100;
    camera->layers = LayerMask(1u << StageLayer);
}

void ShipIntroStage::CreateCloud(int i) {
    const CloudLook& look = Clouds[i];
    Ref<PlanetNebula> nebula = PlanetNebula::Create(object, object->Position(), 1, settings->Nebula, 1, i);
    nebula->object->layer = StageLayer;
    nebula->object->SetLocalEulerAngles({0, 0, look.turn});
    nebula->Look()->sortingLayer = "Default";
    // From back to front the orders are: halos from -60, clouds from -40, stars -20, worlds -19
    // and -18, far rocks -10, streaks 5, near rocks 10. The ship keeps the orders it came with.
    nebula->Look()->order = i - 40;
    nebula->SetValue("_ShadowColor", look.shadow);
    nebula->SetValue("_BodyColor", look.body);
    nebula->SetValue("_CoreColor", look.core);
    nebula->SetValue("_Softness", 0.8f + 0.5f * static_cast<float>(i));
    nebula->SetValue("_Brightness", 0.75f);
    nebula->SetValue("_Opacity", 0.85f);
    clouds.push_back({nebula->object, CreateHalo(i), look.position, look.size});
}

Ref<Object> ShipIntroStage::CreateHalo(int i) {
    const CloudLook& look = Clouds[i];
    Ref<Object> halo = Child("Nebula gradient halo " + std::to_string(i));
    // Inactive until its fields are set, so that it doesn't start up with default values.
    halo->SetActive(false);
    Ref<GradientMesh> patch = halo->Add<GradientMesh>();
    patch->gradientType = GradientMesh::GradientType::Radial;
    patch->sectorCount = 64;
    patch->useMaterial = settings->GradientHalo;
    patch->sortingLayer = "Default";
    patch->orderInLayer = i - 60;
    // Color and alpha both run out into Space, the camera's background, so the patch shows no rim.
    patch->gradient.colors = {{look.halo, 0}, {Lerp(look.halo, Space, 0.35f), 0.35f}, {Space, 0.75f}, {Space, 1}};
    patch->gradient.alphas = {{0.85f, 0}, {0.65f, 0.35f}, {0.28f, 0.75f}, {0, 1}};
    halo->SetActive(true);
    patch->BuildMesh();
    if (Ref<MeshRenderer> shown = halo->GetBelow<MeshRenderer>()) shown->lit = false;
    return halo;
}

Ref<Object> ShipIntroStage::CreateWorld(const std::string& name, const char* picture, int order) {
    Ref<Object> world = Child(name);
    const Ref<SpriteRenderer> look = world->Add<SpriteRenderer>();
    look->sprite = Sprite::Load(picture);
    look->order = order;
    look->lit = false;
    return world;
}

// Its particles are written by hand: it never moves them.
Ref<ParticleSystem> ShipIntroStage::NewParticles(const std::string& name, int limit, int order) {
    Ref<ParticleSystem> system = Child(name)->Add<ParticleSystem>();
    system->Stop(false, true);
    system->playWhenActivated = system->emission.on = system->shape.on = false;
    system->most = limit;
    system->realTime = true;
    system->material = settings->Particles;
    system->sortingLayer = "Default";
    system->order = order;
    system->lit = false;
    return system;
}

void ShipIntroStage::CreateStars() {
    Ref<ParticleSystem> look = NewParticles("Star appearance", 1, -20);
    look->sprites = {Sprite::Load("light/white")};
    starLayer = look->object;
    stars = starLayer->Add<CameraStarfield>();
    stars->Configure(look, camera, starLayer);
    stars->ConfigureScreenAppearance({3, 10}, 360, Color(0.65f, 0.78f, 1, 0.65f), Color(0.95f, 0.98f, 1, 1));
}

void ShipIntroStage::CreateDust() {
    // The limit matches the array in UpdateDust; more streaks need both raised. Speed 0 and the
    // pause keep the system from moving or ageing them.
    dust = NewParticles("Flight streaks — left", 64, 5);
    dust->space = ParticleSystem::Space::Local;
    dust->simulationSpeed = 0;
    dust->loop = false;
    dust->Play(false);
    dust->Pause(false);
}

void ShipIntroStage::CreateRock(int i) {
    bool far = i < 3;
    Ref<Object> rock = Child("Drifting asteroid " + std::to_string(i));
    Ref<Mesh> mesh = Mesh::Make("Intro asteroid atlas quad");
    // A unit square around its middle, so the object's scale is the rock's size. Rock 4 takes u
    // from 1/3 to 2/3 and v from 0 to 0.5.
    mesh->Quad({-0.5f, -0.5f, 1, 1}, {static_cast<float>(i % 3) / 3, far ? 0.5f : 0, 1.0f / 3, 0.5f});
    mesh->Changed();
    meshes.push_back(mesh);
    Ref<MeshRenderer> look = rock->Add<MeshRenderer>();
    look->mesh = mesh;
    look->material = settings->Asteroids;
    look->order = far ? -10 : 10;
    look->lit = false;
    ShaderValues own;
    own.Set("_Softness", far ? 1.8f : 3.3f);
    own.Set("_SmoothReconstruction", 1.0f);
    own.Set("_PaletteBlend", 0.6f);
    own.Set("_PaletteColor", i % 2 == 0 ? Color(0.35f, 0.28f, 0.65f) : Color(0.2f, 0.5f, 0.6f));
    own.Set("_Color", far ? Color(0.24f, 0.27f, 0.36f) : Color(0.34f, 0.36f, 0.5f));   // solid: the world behind doesn't shine through
    look->SetValues(own);
    // Only the fraction counts: rock 5 gives 1.085, so it begins at 0.085. Heights of 0.09 and
    // 0.91 keep the rocks off the ship in the far view.
    float start = 0.193f * static_cast<float>(i) + 0.12f;
    rocks.push_back({rock, {start - std::floor(start), i % 2 == 0 ? 0.09f : 0.91f}, far ? 0.018f : 0.065f, far ? 0.09f : 0.25f, 1.72f * static_cast<float>(i)});
}

// --- Light

void ShipIntroStage::BindLighting() {
    manager = LightingManager::Instance();
    if (!manager) return;
    // Kept before the next lines overwrite them, for RestoreLighting.
    originalCameras = manager->cameras;
    originalProfile = manager->profile;
    manager->profile = settings->LightingProfile;
    manager->cameras = {{camera, true}};
    for (const Ref<SpriteRenderer>& part : model->GetAllBelow<SpriteRenderer>(true)) {
        const std::string& name = part->object->name;
        bool engine = name.find("Engine") != std::string::npos || name.find("engine") != std::string::npos;
        part->lit = !engine;   // flames shine by themselves
        if (!engine) part->material = settings->HullLit;
    }
    // The ship reaches from -16 to 16 here, so the spill at -15 lies at its left end: the stern,
    // as the scenery drifts left.
    AddLight("Cool key", {-5, 8}, 32, Color(0.55f, 0.78f, 1, 0.9f));
    AddLight("Violet rim", {10, -5}, 24, Color(0.65f, 0.18f, 0.8f, 0.65f));
    AddLight("Engine spill", {-15, 0}, 12, Color(0.1f, 0.65f, 1, 0.75f));
}

void ShipIntroStage::AddLight(const std::string& name, Vector2 position, float size, Color color) {
    Ref<Object> place = Child(name);
    place->SetLocalPosition({position.x, position.y, 0});
    Ref<LightSprite> light = place->Add<LightSprite>();
    light->sprite = Sprite::Load("light/white");
    // The light's size is a factor on its sprite: with a picture 4 wide, a light of 32 gets 8.
    Vector2 own = light->sprite->Size();
    light->size = {size / own.x, size / own.y};
    light->color = color;
}

void ShipIntroStage::RestoreLighting() {
    if (manager) {
        manager->cameras = originalCameras;
        manager->profile = originalProfile;
    }
    // Makes a second call do nothing. Disabling and destroying both come here, and in between the
    // game may have set other lighting.
    manager = nullptr;
}

void ShipIntroStage::OnDestroy() {
    RestoreLighting();
    for (const Ref<Mesh>& mesh : meshes) Discard(mesh);
}

// --- In flight

void ShipIntroStage::LateUpdate() {
    if (!initialized) {
        Ref<ShipIntroAtmosphere> own = Assets::Find<ShipIntroAtmosphere>("ShipIntro/Atmosphere");
        if (own && own->ExampleShip) Initialize(Copy(own->ExampleShip), own, true);
        if (!initialized) return;
    }
    SetFraming(false);
    Tick(Time::RealDelta());
}

// The tighter of height and width decides. A flat ship 32 wide at 16:9 needs 16 / 1.78 = 9, and 9
// / 0.24 makes a half height of 37.5; close up it is about 11.5.
void ShipIntroStage::SetFraming(bool immediate) {
    float aspect = Screen::Aspect();
    farSize = std::max(modelBounds.extents.y, modelBounds.extents.x / aspect) / FarShare;
    float target = closeUp ? farSize * FarShare / CloseShare : farSize;
    // The exponential keeps the pace the same at any frame rate: at 60 frames a second, about 6.4
    // percent of the remaining way per frame.
    zoom = immediate ? target : Lerp(zoom, target, 1 - std::exp(-4 * Time::RealDelta()));
    camera->halfHeight = zoom;
}

void ShipIntroStage::Tick(float seconds) {
    clock += std::max(seconds, 0.0f);
    float high = camera->halfHeight, wide = high * Screen::Aspect();
    for (const Cloud& cloud : clouds) {
        // Places stretch with both sides of the view, but sizes follow its height alone, so a wide
        // window spreads the clouds without distorting them.
        Vector3 place(wide * cloud.position.x + 0.05f * wide * std::sin(-0.015f * clock), high * cloud.position.y, 30);
        cloud.nebula->SetLocalPosition(place);
        cloud.nebula->SetLocalScale({high * cloud.size.x, high * cloud.size.y, 1});
        cloud.halo->SetLocalPosition(place + Vector3(0, 0, 10));
        cloud.halo->SetLocalScale({1.6f * high * cloud.size.x, 1.6f * high * cloud.size.y, 1});
        cloud.halo->SetLocalRotation(cloud.nebula->LocalRotation());
    }
    worldBelow->SetLocalPosition({0, -0.8f * high, 25});
    worldBelow->SetLocalScale(0.13f * std::max(wide, high));
    worldBehind->SetLocalPosition({0.26f * std::min(wide, high), 0.2f * high - 0.01f * high * std::sin(0.02f * clock), 26});
    worldBehind->SetLocalScale(0.4f * std::min(wide, high));
    // Moved step by step, not derived from the clock, so a change of zoom alters its pace but
    // doesn't make it jump.
    starLayer->SetLocalPosition(starLayer->LocalPosition() - Vector3(0.007f * high * seconds, 0, 0));
    for (const Rock& rock : rocks) {
        // Falls from 1.4 to 0, which is from 1.4 to -1.4 half widths, so a rock wraps around
        // beyond the edge. A lap takes 21.5 s at speed 0.065 and 78 s at 0.018, which makes the
        // slow ones look farther away.
        float across = Repeat(rock.UV.x - clock * rock.Speed, 1.4f);
        rock.Transform->SetLocalPosition({wide * (2 * (across - 0.2f) - 1), high * (2 * rock.UV.y - 1) + 0.03f * high * std::sin(rock.Phase + 0.08f * clock), 0});
        rock.Transform->SetLocalScale(2 * high * rock.Diameter);
        rock.Transform->SetLocalEulerAngles({0, 0, 40 * rock.Phase + (rock.Phase == 0 ? clock : -clock)});
    }
    UpdateDust(wide, high);
    // Set from the resting place each time, so the sway doesn't add up.
    model->SetLocalPosition(modelCenter + Vector3(0, 0.12f * std::sin(0.65f * clock), 0));
    // Two rhythms that don't line up make the flicker irregular; the first axis stays between 0.86
    // and 1.14.
    for (const Ref<Object>& one : flames) one->SetLocalScale({1 + 0.09f * std::sin(23 * clock) + 0.05f * std::sin(41 * clock), 1 + 0.04f * std::sin(31 * clock), 1});
}

void ShipIntroStage::UpdateDust(float halfWidth, float halfHeight) {
    static Particle streaks[64];
    for (uint32_t j = 0; j < std::size(streaks); ++j) {
        // The same j gives the same hash every frame, so no streak needs stored state. For j = 0
        // the halves are 40503 and 31153, their xor is 59270, and start is 0.904.
        uint32_t hash = (j + 1) * 2654435761u;
        float start = static_cast<float>(hash >> 16 ^ (hash & 65535u)) / 65535;
        float across = Repeat(start - (0.045f + 0.012f * static_cast<float>(j % 3)) * clock, 1.2f) - 0.1f;
        Particle& streak = streaks[j];
        streak.position = {(2 * across - 1) * halfWidth, (2 * static_cast<float>(hash >> 16) / 65535 - 1) * halfHeight, 0};
        streak.size = {0.006f * halfHeight, 0.0007f * halfHeight};
        // Full strength begins a twelfth of the width inside the edge. Beyond the edge it is zero,
        // which hides the jump from -0.1 to 1.1.
        streak.color = Color(0.55f, 0.8f, 1, 0.35f * Clamp01(12 * std::min(across, 1 - across)));   // gone at the edges
        streak.lifetime = streak.remaining = 3600;
    }
    dust->SetParticles(streaks);
}
