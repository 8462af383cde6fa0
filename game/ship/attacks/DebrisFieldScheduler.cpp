/*
 * Decides when a wreckage field comes and where it may lie. After an attack either a hint about
 * wreckage already left is given, or a random delay runs, the ship has to be in view, and then
 * TrySpawn looks for a place. The search throws random positions into the scene, drops those too
 * near the ship or blocked, and prefers one the camera doesn't see. If none is free, no field
 * comes and nothing tries again until the next call.
 */
#include "game/ship/attacks/DebrisFieldScheduler.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/ObjectFile.h"
#include "game/common/Actions.h"
#include "game/save/DataCr.h"
#include "game/ship/attacks/DebrisField.h"
#include "game/ship/attacks/ShipAttackDebris.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"

DESCRIBE(DebrisFieldScheduler)

// --- When

Ref<DebrisFieldScheduler> DebrisFieldScheduler::GetOrCreate() { return instance ? instance : Object::Create("DebrisFieldScheduler")->Add<DebrisFieldScheduler>(); }

void DebrisFieldScheduler::OnCreate() {
    instance = this;
    Scenes::Keep(object);
    // The scheduler outlives the scenes, so its waiting routines have to be stopped when a game is
    // left.
    Actions::WyjscieZGamePlajuGry.Add(this, &DebrisFieldScheduler::Forget);
}

void DebrisFieldScheduler::OnDestroy() { Actions::WyjscieZGamePlajuGry.Remove(this, &DebrisFieldScheduler::Forget); }

void DebrisFieldScheduler::ScheduleAfterAttack() {
    // A newer attack replaces what was still waiting from the one before; the two never run side
    // by side.
    StopRoutines();
    if (ShipAttackDebris::ConsumeSpawnedDuringAttack()) StartRoutine(TellSoon());
    else StartRoutine(SpawnSoon());
}

Routine DebrisFieldScheduler::TellSoon() {
    co_await Seconds(4);   // first he reads that he has won
    ShipAttackDebris::TellHowToGetIt();
}

Routine DebrisFieldScheduler::SpawnSoon() {
    // Remembered before the first wait, so that a change of game during any of the waits shows in
    // the comparison below.
    const Ref<DataCr> game = DataCr::instance;
    co_await Seconds(Random::Range(10.0f, 20.0f));
    while (!MyShip_Manager::instance || !MyShip_Manager::instance->ScenKontener->Active()) co_await Seconds(1);
    if (game == DataCr::instance) DebrisFieldDebugSpawner::TrySpawn();   // else he has gone to the title and plays another one
}

// --- Where

bool DebrisFieldDebugSpawner::TrySpawn() {
    // Only one field at a time, including one that is still drifting away.
    if (DebrisFieldController::ActiveInstance) return false;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<MyShipPage>& page = MyShipPage::instance;
    Ref<Object> source = Templates::Find(PrefabPath);
    if (!ship || !page || !source) {
        Log::Warning("Pole szczątków nie zostało utworzone: brak Tilemapy GridStatku, MyShipPage albo prefabu.");
        return false;
    }
    constexpr int Around = 30, Attempts = 32;   // cells
    constexpr float Margin = 5;                 // units from the ship
    Bounds scene = page->BoundsOfScen;
    // A page without usable bounds leaves the ship's own tiles, widened by 30 cells, as the search
    // area.
    if (scene.extents.x <= 0 || scene.extents.y <= 0) scene = ship->MyShipSpamer->GetTilemapBoundsWithMargin(Around);
    Vector3 place;
    if (!DebrisFieldPlacement::TryFind(ship->MyShipSpamer->GetTilemapBoundsWithMargin(0), scene, DebrisFieldController::localFootprint, Margin,
                                       Layers::Mask({"8_wall_Tlo", "23-KolStatku", "13-Loot", "28-Enemy"}), Camera::Main(), Attempts, [](float low, float high) { return Random::Range(low, high); }, place)) {
        Log::Warning("Pole szczątków nie zostało utworzone: brak poprawnego miejsca po 32 próbach.");
        return false;
    }
    Copy(source, place, {}, ship->ScenKontener);   // or it would lie on the map
    return true;
}

bool DebrisFieldPlacement::TryFind(const Bounds& ship, const Bounds& scene, const Bounds& localFootprint, float shipMargin, LayerMask blocking, const Ref<Camera>& camera,
                                   int attempts, const std::function<float(float, float)>& random, Vector3& position) {
    constexpr float ViewMargin = 0.04f;
    constexpr int Most = 40;
    // Limits for the field's position that keep its whole footprint inside the scene. With a
    // footprint 18 wide, reaching from -9 to 9, and a scene from -50 to 50, x may lie between -41
    // and 41.
    const Vector3 low = scene.Min() - localFootprint.Min(), high = scene.Max() - localFootprint.Max();
    position = {};
    // An empty footprint or a scene smaller than the footprint leaves nothing to search. position
    // has been set to zero by then.
    if (localFootprint.extents.x <= 0 || localFootprint.extents.y <= 0 || low.x > high.x || low.y > high.y) return false;
    bool found = false;
    // However many attempts are asked for, there are at most 40.
    for (int i = 0; i < std::min(attempts, Most); ++i) {
        Vector3 place(random(low.x, high.x), random(low.y, high.y));
        Vector2 middle = (place + localFootprint.center).XY(), half = localFootprint.extents.XY();
        // The gap between both boxes on each axis, negative where they overlap. With the ship 10
        // and the field 9 to each side, a field 25 away has a gap of 25 - 9 - 10 = 6.
        Vector2 apart(std::fabs(middle.x - ship.center.x) - half.x - ship.extents.x, std::fabs(middle.y - ship.center.y) - half.y - ship.extents.y);
        // The larger gap decides, since distance along one axis is enough: 6 across passes a
        // margin of 5 even if the heights overlap.
        if (std::max(apart.x, apart.y) < shipMargin || Physics::OverlapBox(middle, half * 2, 0, blocking)) continue;
        bool outside = IsOutsideViewport({place + localFootprint.center, localFootprint.Size()}, camera, ViewMargin);
        // The first free place is kept as a fallback even if it is in view. A hidden one replaces
        // it and ends the search.
        if (outside || !found) position = place;
        found = true;
        if (outside) break;
    }
    return found;
}

bool DebrisFieldPlacement::IsOutsideViewport(const Bounds& bounds, const Ref<Camera>& camera, float margin) {
    // With no camera everything counts as unseen: the search takes its first free place, and a
    // departing field may go.
    if (!camera) return true;
    Vector3 low = camera->WorldToViewport(bounds.Min()), high = camera->WorldToViewport(bounds.Max());
    // The whole box must be past one edge. With a margin of 0.04 it counts as outside on the right
    // only when its left side lies beyond 1.04.
    return high.x < -margin || low.x > 1 + margin || high.y < -margin || low.y > 1 + margin;
}
