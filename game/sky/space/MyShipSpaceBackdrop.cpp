/*
 * Dresses the space around the player's ship with nebulae in place of flat clouds, rocks drifting
 * past in front and a field of dust. LateUpdate rescans clouds, camera and rock colours every 0.2
 * seconds; everything else runs each frame from one measurement of the view at this object's
 * depth. Movement comes from comparing the camera and the parent with the frame before. The rooms'
 * rectangles in the view are gathered before the rocks move, because these fade out near them, and
 * the rocks' colours come from the list of clouds.
 */
#include "game/sky/space/MyShipSpaceBackdrop.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/interiors/Room.h"
#include "game/scenery/Parallaxa.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/sky/space/BacgroundScroller.h"
#include "game/sky/space/PlanetNebula.h"
#include "game/sky/space/SkyHash.h"

DESCRIBE(MyShipSpaceBackdrop, nebulaMaterial, asteroidMaterial, nebulaBrightness, nebulaScale, foregroundParallax, asteroidScreenSize,
         showForegroundAsteroids, dustSpeed)

static float StartDelay(int index) { return 2.5f * static_cast<float>(index) + 2; }

// A local scale that gives the object this size in the world.
static Vector3 ScaleFor(float size, const Ref<Object>& parent) {
    // For size 6 under a parent scaled by 2 it gives 3. The lower limit avoids a division by zero,
    // and a mirrored parent counts like a plain one.
    const Vector3 factors = parent->WorldScale();
    return {size / std::max(std::fabs(factors.x), 0.001f), size / std::max(std::fabs(factors.y), 0.001f), 1};
}

void MyShipSpaceBackdrop::OnEnable() {
    scroller = object->Get<BacgroundScroller>();
    // The same seed each time, so the rocks repeat their sequence after every activation.
    random = SeededRandom(731);
    // The old positions are outdated by now: the first frame counts as no movement, and the dust
    // grid is measured anew.
    tracking = dustPositioned = false;
    nextScan = 0;
}

void MyShipSpaceBackdrop::OnDisable() {
    for (const Cloud& cloud : clouds) {
        // The list of clouds is kept; the first scan after the next activation hides the flat ones
        // again.
        if (cloud.Source) cloud.Source->SetEnabled(cloud.WasEnabled);
        if (cloud.Nebula) cloud.Nebula->object->SetActive(false);
    }
    for (Rock& rock : rocks) {
        if (rock.Renderer) rock.Renderer->SetEnabled(false);
        rock.Delay = 3;
    }
    if (dust) dust->object->SetActive(false);
    tracking = false;
}

void MyShipSpaceBackdrop::OnDestroy() {
    for (Rock& rock : rocks) Discard(rock.Mesh);
}

void MyShipSpaceBackdrop::LateUpdate() {
    if (Time::Now() >= nextScan) {
        nextScan = Time::Now() + 0.2;
        // Before the rocks' colours, which are looked up in this list.
        RefreshClouds();
        const Ref<Parallaxa_new> parallax = object->Get<Parallaxa_new>();
        if (parallax && parallax->Cam) view = parallax->Cam->Get<Camera>();
        if (!view) view = Camera::Main();
        RefreshAsteroidPalettes();
    }
    if (!view) return;
    const Vector3 eye = view->object->Position(), parent = object->Parent() ? object->Parent()->Position() : Vector3();
    const Vector3 cameraDelta = tracking ? eye - previousCamera : Vector3(), parentDelta = tracking ? parent - previousParent : Vector3();
    previousCamera = eye;
    previousParent = parent;
    tracking = true;

    // Measured along the camera's direction, and kept in front of the near plane even if this
    // object lies behind the camera.
    const float depth = std::max(view->nearDistance + 1, Dot(object->Position() - eye, view->object->Forward()));
    const Vector3 low = view->ViewportToWorld({0, 0, depth}), high = view->ViewportToWorld({1, 1, depth});
    const Sight sight{depth, std::fabs(high.x - low.x), std::fabs(high.y - low.y), low};
    UpdateDust(sight);
    UpdateShipBounds();
    // Squares are compared, so no root is needed. At a width of 20, steps of 15 by both camera and
    // parent give 450 against 400: a jump, though neither would be one alone.
    const bool jumped = cameraDelta.LengthSquared() + parentDelta.LengthSquared() > sight.width * sight.width;
    for (int i = 0; i < static_cast<int>(rocks.size()); ++i) UpdateRock(i, sight, cameraDelta, parentDelta, jumped);
}

// --- Clouds

void MyShipSpaceBackdrop::RefreshClouds() {
    if (!nebulaMaterial || !scroller) return;
    const std::vector<Ref<Objekt_Bg>>& live = scroller->activeObjects;
    // Entries that have lost a part go first, since the loop below uses source and nebula without
    // asking. A nebula left over is destroyed with its entry.
    std::erase_if(clouds, [](const Cloud& cloud) {
        const bool gone = !cloud.Segment || !cloud.Source || !cloud.Nebula;
        if (gone && cloud.Nebula) Destroy(cloud.Nebula->object);
        return gone;
    });
    for (const Cloud& cloud : clouds) {
        const bool shown = std::find(live.begin(), live.end(), cloud.Segment) != live.end();
        // A piece no longer in use gets its flat cloud back as it was found; one in use shows only
        // the nebula.
        cloud.Source->SetEnabled(!shown && cloud.WasEnabled);
        cloud.Nebula->object->SetActive(shown);
    }
    for (const Ref<Objekt_Bg>& segment : live) {
        // A piece without a fitting flat cloud never enters the list and is searched again at each
        // scan.
        const bool known = std::any_of(clouds.begin(), clouds.end(), [&](const Cloud& cloud) { return cloud.Segment == segment; });
        if (segment && !known) AddCloud(segment);
    }
}

void MyShipSpaceBackdrop::AddCloud(const Ref<Objekt_Bg>& segment) {
    for (const Ref<SpriteRenderer>& flat : segment->object->GetAllBelow<SpriteRenderer>(true)) {
        if (flat->object->name != "plazma" || !flat->sprite) continue;
        const Bounds bounds = flat->WorldBounds();
        const Ref<PlanetNebula> nebula = PlanetNebula::Create(flat->object, bounds.center, 1, nebulaMaterial, nebulaBrightness, 0);
        nebula->object->name = "MyShip Nebula";
        // The nebula is a child of the flat cloud, so that object's scale has to be divided out.
        // The longer side sets the size on both axes.
        nebula->object->SetLocalScale(ScaleFor(nebulaScale * std::max(bounds.Size().x, bounds.Size().y), flat->object));
        nebula->Look()->sortingLayer = flat->sortingLayer;
        nebula->Look()->order = flat->order;
        float hue, saturation, value;
        RgbToHsv(flat->color, hue, saturation, value);
        nebula->SetValue("_ShadowColor", HsvToRgb(hue, 0.9f * saturation, 0.025f));
        nebula->SetValue("_BodyColor", HsvToRgb(hue, 0.85f * saturation, 0.38f));
        // Even a pale cloud gets a coloured core: saturation 0.5 would give 0.35 and is raised to
        // 0.6.
        nebula->SetValue("_CoreColor", HsvToRgb(hue, std::max(0.7f * saturation, 0.6f), 0.68f));
        nebula->SetValue("_Brightness", nebulaBrightness);
        nebula->SetValue("_Opacity", 1.2f);
        nebula->SetValue("_Softness", 0.0f);
        const auto turn = static_cast<float>(clouds.size());   // another piece of the pattern for each
        nebula->SetValue("_Place", Color(0.21f + turn * 0.377f, 0.64f + turn * 0.213f, 0, 0));
        // The flat cloud's state has to be stored before the next line hides it. Only its renderer
        // goes off, as the nebula hangs below its object.
        clouds.push_back({segment, flat, nebula, flat->Enabled()});
        flat->SetEnabled(false);
        // One nebula for each piece, from the first fitting picture.
        return;
    }
}

// Takes hue and saturation from the nearest shown cloud, measured without depth, but at full
// brightness: how dark a rock is, UpdateRock decides. With no cloud it gives white and found is
// false.
Color MyShipSpaceBackdrop::ResolveAsteroidPalette(Vector3 position, bool& found) const {
    const Cloud* nearest = nullptr;
    float least = Infinity;
    for (const Cloud& cloud : clouds) {
        if (!cloud.Source || !cloud.Nebula || !cloud.Nebula->object->Active()) continue;
        const float distance = (cloud.Source->object->Position() - position).XY().LengthSquared();
        if (distance >= least) continue;
        least = distance;
        nearest = &cloud;
    }
    found = nearest != nullptr;
    if (!found) return Color::White;
    float hue, saturation, value;
    RgbToHsv(nearest->Source->color, hue, saturation, value);
    return HsvToRgb(hue, 0.85f * saturation, 1);
}

void MyShipSpaceBackdrop::RefreshAsteroidPalettes() {
    for (Rock& rock : rocks) {
        // Hidden rocks are passed over; Show looks up their colour when they appear.
        if (!rock.Renderer || !rock.Renderer->Enabled()) continue;
        bool found;
        rock.TargetPalette = ResolveAsteroidPalette(rock.Position, found);
        rock.TargetPaletteBlend = found ? 1 : 0;
    }
}

// --- The ship's rooms

void MyShipSpaceBackdrop::UpdateShipBounds() {
    // Emptied before the early return below, so that without a ship or captain no old rectangle
    // goes on hiding rocks.
    roomScreenBounds.clear();
    playerInsideShip = false;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!ship || !ship->SO_ShipRooms || !captain) return;
    const std::vector<Ref<Room>>& rooms = ship->SO_ShipRooms->AllRoomsStatku;
    auto there = [](const Ref<Room>& room) { return room && room->object->Active() && room->RoomBoundry; };
    const Vector2 place = captain->Position().XY();
    playerInsideShip = std::any_of(rooms.begin(), rooms.end(), [&](const Ref<Room>& room) { return there(room) && room->Contains(place); });
    auto keepClear = [this](Vector3 low, Vector3 high) { roomScreenBounds.push_back(Rect::FromCorners(view->WorldToViewport(low).XY(), view->WorldToViewport(high).XY())); };
    for (const Ref<Room>& room : rooms) {
        if (there(room)) keepClear(room->GetBounds().Min(), room->GetBounds().Max());
    }
    const Vector3 around(4, 3);   // he fights and collects out there, too
    // Outside, a box of 8 by 6 world units around him is kept free as well.
    if (!playerInsideShip) keepClear(captain->Position() - around, captain->Position() + around);
}

float MyShipSpaceBackdrop::ShipClearanceAlpha(Vector3 position, float diameter, float width, float height) const {
    const Vector3 seen = view->WorldToViewport(position);
    const float rx = diameter / (2 * width), ry = diameter / (2 * height);
    float alpha = 1;
    for (const Rect& room : roomScreenBounds) {
        // The larger of the two axis gaps counts, as being clear on one axis is enough; it is
        // negative where rock and room overlap. Up to 0.02 the rock is invisible, from 0.14 fully
        // visible, and 0.08 gives half.
        const float gap = std::max(std::max(room.x - seen.x, seen.x - room.Max().x) - rx, std::max(room.y - seen.y, seen.y - room.Max().y) - ry);
        alpha = std::min(alpha, Clamp01((gap - 0.02f) / 0.12f));
    }
    return alpha;
}

// --- Rocks

void MyShipSpaceBackdrop::MakeRock(int index) {
    Rock& rock = rocks[static_cast<size_t>(index)];
    // Index 4 takes the middle column of the lower row.
    const float left = static_cast<float>(index % 3) / 3, right = left + 1 / 3.0f, low = index < 3 ? 0.5f : 0;
    rock.Mesh = Mesh::Make("Asteroid Atlas Quad");
    rock.Mesh->Quad({-0.5f, -0.5f, 1, 1});
    // The quad is centred on zero, so the sign of a corner tells its side.
    for (Vertex& corner : rock.Mesh->vertices) corner.uv = {corner.position.x < 0 ? left : right, corner.position.y < 0 ? low : low + 0.5f};
    rock.Mesh->Changed();
    const Ref<Object> holder = Object::Create("Foreground Asteroid " + std::to_string(index + 1), object);
    holder->layer = object->layer;
    rock.Renderer = holder->Add<MeshRenderer>();
    rock.Renderer->mesh = rock.Mesh;
    rock.Renderer->material = asteroidMaterial;
    rock.Renderer->lit = false;
    rock.Renderer->sortingLayer = "Plan5";
    rock.Renderer->SetEnabled(false);
    rock.Delay = StartDelay(index);
}

void MyShipSpaceBackdrop::Show(int index, const Sight& sight) {
    Rock& rock = rocks[static_cast<size_t>(index)];
    constexpr std::array Sizes = {0.35f, 0.8f, 1.55f};
    const float size = Sizes[static_cast<size_t>(index % 3)] * (0.9f + 0.2f * static_cast<float>(random.Sample()));
    rock.Diameter = sight.height * asteroidScreenSize * size;
    // The sizes run from 0.35 * 0.9 = 0.315 to 1.55 * 1.1 = 1.705, which this maps to 0 to 1.
    rock.Nearness = Clamp01((size - 0.315f) / 1.39f);
    const float speed = 0.035f + 0.065f * rock.Nearness;
    rock.DriftSpeed = sight.width * speed;
    // Time enough to drift 1.8 widths of the view: about 51 seconds for the farthest, 18 for the
    // nearest.
    rock.Lifetime = 1.8f / speed;
    rock.Renderer->object->SetLocalScale(ScaleFor(rock.Diameter, object));
    // Odd rocks pass near the top, even ones near the bottom, which leaves the middle to the ship.
    const float y = index % 2 ? 0.94f : 0.04f + 0.15f * static_cast<float>(random.Sample());
    // It starts one diameter beyond the right edge and drifts in from there.
    rock.Position = view->ViewportToWorld({1, y, sight.depth}) + Vector3(rock.Diameter, 0, 0);
    rock.Age = 0;
    rock.CoverageAlpha = 1;
    bool found;
    // Set without a transition, since the rock has not been seen yet.
    rock.Palette = rock.TargetPalette = ResolveAsteroidPalette(rock.Position, found);
    rock.PaletteBlend = rock.TargetPaletteBlend = found ? 1 : 0;
    rock.Renderer->SetEnabled(true);
}

void MyShipSpaceBackdrop::UpdateRock(int index, const Sight& sight, Vector3 cameraDelta, Vector3 parentDelta, bool jumped) {
    Rock& rock = rocks[static_cast<size_t>(index)];
    if (!rock.Renderer && asteroidMaterial) MakeRock(index);
    if (!rock.Renderer) return;
    // After a jump the rocks would stand in the wrong place, so they vanish and start again with
    // staggered delays.
    if (jumped || !showForegroundAsteroids) {
        rock.Renderer->SetEnabled(false);
        rock.Delay = StartDelay(index);
        return;
    }
    const float dt = Time::Delta();
    if (!rock.Renderer->Enabled()) {
        rock.Delay -= dt;
        if (rock.Delay > 0) return;
        // On an upright screen they are half as wide as the view: one at a time above the ship and one below.
        for (size_t other = index % 2; sight.width < sight.height && other < rocks.size(); other += 2) {
            // Rocks whose index is odd share a height, and so do the even ones. While one of them
            // is out, this one asks again each frame, its delay having run out.
            if (rocks[other].Renderer && rocks[other].Renderer->Enabled()) return;
        }
        Show(index, sight);
    }
    // From 0.2 for the farthest to foregroundParallax for the nearest: 0.6 at nearness 0.5 gives
    // 0.4. As the rock moves against the camera, it crosses the view by 1.4 times the camera's
    // step.
    const float follows = 0.2f + (std::max(foregroundParallax, 0.2f) - 0.2f) * rock.Nearness;
    rock.Age += dt;
    rock.Position += parentDelta * (1.05f + 0.15f * rock.Nearness) - cameraDelta * follows;
    rock.Position.x -= rock.DriftSpeed * dt;
    rock.Position.y += sight.height * 0.006f * std::sin(rock.Age + static_cast<float>(index)) * dt;
    // Held on the plane on which the view was measured, whatever the camera and the parent did in
    // depth.
    rock.Position.z = sight.low.z;
    rock.Renderer->object->SetPosition(rock.Position);

    // Fades in over the first second and out over the last two: with a lifetime of 18 it is at
    // half at age 17.
    const float fade = std::min({rock.Age, 1.0f, std::max((rock.Lifetime - rock.Age) / 2, 0.0f)});
    const bool fight = MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek;
    // A full change takes a quarter of a second, so a rock does not blink when a room comes near.
    // During an attack on the ship all rocks fade out.
    rock.CoverageAlpha = MoveTowards(rock.CoverageAlpha, fight ? 0 : ShipClearanceAlpha(rock.Position, rock.Diameter, sight.width, sight.height), 4 * dt);
    rock.Palette = Lerp(rock.Palette, rock.TargetPalette, Clamp01(1 - std::exp(-5 * dt)));
    rock.PaletteBlend = MoveTowards(rock.PaletteBlend, rock.TargetPaletteBlend, 3 * dt);
    ShaderValues own = rock.Renderer->Values();
    const float shade = 0.5f - 0.15f * rock.Nearness;   // the light belongs to the ship; a bright rock looks as if it could be fetched
    own.Set("_Color", Color(0.8f * shade, 0.8f * shade, 0.85f * shade, fade * rock.CoverageAlpha));
    own.Set("_Softness", 2.8f + 0.8f * rock.Nearness);
    own.Set("_PaletteColor", rock.Palette);
    own.Set("_PaletteBlend", rock.PaletteBlend);
    rock.Renderer->SetValues(own);

    const Vector3 seen = view->WorldToViewport(rock.Position);
    // The margins have to be wide enough for a rock that starts beyond the right edge. One that is
    // too old or too far out rests for 6 to 12 seconds.
    if (rock.Age <= rock.Lifetime && seen.x >= -0.4f && seen.x <= 1.6f && seen.y >= -0.5f && seen.y <= 1.5f) return;
    rock.Renderer->SetEnabled(false);
    rock.Delay = 6 + 6 * static_cast<float>(random.Sample());
}

// --- Dust

// It looks like the stars of the scroller's first piece; without them there is none.
bool MyShipSpaceBackdrop::MakeDust() {
    // Made once; as long as the scroller has no model, it is tried again each frame.
    if (dust) return true;
    if (!scroller || scroller->Prefaby.empty() || !scroller->Prefaby.front()) return false;
    const std::vector<Ref<ParticleSystem>> models = scroller->Prefaby.front()->object->GetAllBelow<ParticleSystem>(true);
    if (models.empty()) return false;
    const Ref<Object> child = Object::Create("MyShip Flight Dust", object);
    child->layer = object->layer;
    dust = child->Add<ParticleSystem>();
    dust->Stop(false, true);
    dust->playWhenActivated = dust->loop = dust->emission.on = dust->shape.on = false;
    dust->space = ParticleSystem::Space::World;
    // The system only draws: UpdateDust sets every mote itself, so nothing may be emitted or moved
    // here.
    dust->simulationSpeed = 0;
    dust->most = DustCount;
    dust->TakeLookOf(*models.front());
    dust->lit = false;
    dust->sortingLayer = "TloSVG";
    dust->order = 10;
    return true;
}

void MyShipSpaceBackdrop::UpdateDust(const Sight& sight) {
    using namespace SkyHash;
    if (!MakeDust()) return;
    if (!dust->object->ActiveSelf()) dust->object->SetActive(true);
    if (!dust->IsPaused()) {
        dust->Play(false);
        dust->Pause(false);
    }
    const Vector3 layer = object->Position();
    if (!std::exchange(dustPositioned, true)) {
        dustWorldSpeed = sight.width;
        dustWorldSize = sight.height;
        // About 50 cells fill the view: 16 by 9 units give a cell of 1.69. It is measured only
        // once, because another cell size would reshuffle all motes at every zoom.
        dustCellSize = std::max(std::sqrt(sight.width * sight.height / 50.4f), 0.01f);
        dustOffset = {};
    } else {
        // The grid moves with this object, so the motes keep their cells while the camera travels.
        dustOffset += (layer - previousDustLayer).XY();
    }
    dustOffset.x -= dustSpeed * dustWorldSpeed * Time::Delta();
    previousDustLayer = layer;

    const Vector3 low = view->ViewportToWorld({-0.15f, -0.15f, sight.depth}), high = view->ViewportToWorld({1.15f, 1.15f, sight.depth});
    auto cell = [this](float at, float offset) { return FloorToInt((at - offset) / dustCellSize); };
    const int x0 = cell(low.x, dustOffset.x), x1 = cell(high.x, dustOffset.x), y0 = cell(low.y, dustOffset.y), y1 = cell(high.y, dustOffset.y);
    // Limits the work when the camera draws far back: 40 by 30 cells give 1200 / 256, whose root
    // 2.17 is rounded up, so every third cell on each axis is used.
    const int stride = std::max(CeilToInt(std::sqrt(static_cast<float>(x1 - x0 + 1) * static_cast<float>(y1 - y0 + 1) / 256)), 1);
    std::array<Particle, DustCount> motes;
    std::array<uint32_t, DustCount> priorities;
    size_t count = 0;
    for (int y = FirstMultiple(y0, stride); y <= y1; y += stride) {
        for (int x = FirstMultiple(x0, stride); x <= x1; x += stride) {
            // All that a mote is follows from its cell, so it looks the same when it comes back
            // into view. Mixing the hash with different constants gives separate values for place,
            // size and brightness.
            const uint32_t hash = OfCell(x, y, 0x2DB), priority = Mix(hash ^ 0x02E5BE93u);
            const float up = Random01(Mix(hash ^ 0x68BC21EBu));
            const Vector2 at = dustOffset + Vector2(static_cast<float>(x) + Random01(hash), static_cast<float>(y) + up) * dustCellSize;
            if (at.x < low.x || at.x > high.x || at.y < low.y || at.y > high.y) continue;
            size_t slot = count;
            if (count < motes.size()) {
                ++count;
            } else {
                // The array is full, so the mote with the highest priority gives way to a lower
                // one. What remains thus depends on the cells and not on the order in which they
                // are visited.
                slot = static_cast<size_t>(std::max_element(priorities.begin(), priorities.end()) - priorities.begin());
                if (priority >= priorities[slot]) continue;
            }
            // One in four, on average.
            const bool bright = (Mix(hash ^ 0x967A889Bu) & 3) == 0;
            // Drawing the camera back enlarges the motes along with the view; coming nearer than
            // at the start does not make them smaller.
            const float size = std::max(sight.height, dustWorldSize) * (0.00085f + 0.00115f * Random01(Mix(hash ^ 0xA511E9B3u))) * (bright ? 1.25f : 1);
            // Motes fade in over a tenth of the view from the widened border. That border lies
            // 0.15 outside, so they have their full strength before they can be seen.
            const float edge = Clamp01(10 * std::min({(at.x - low.x) / sight.width, (high.x - at.x) / sight.width, (at.y - low.y) / sight.height, (high.y - at.y) / sight.height}));
            priorities[slot] = priority;
            Particle& mote = motes[slot];
            mote.position = {at.x, at.y, low.z};
            mote.size = {size, size};
            mote.color = bright ? Color(0.85f, 0.9f, 1, (0.65f + 0.2f * up) * edge) : Color(0.65f, 0.75f, 0.95f, (0.18f + 0.12f * up) * edge);
            mote.lifetime = mote.remaining = 3600;
        }
    }
    dust->SetParticles({motes.data(), count});
}
