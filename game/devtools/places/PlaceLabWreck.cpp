/*
 * Sets a dead pirate ship into the finished planet and lets the player dig into it. The routine
 * waits for terrain, builds the rooms from the planet's seed, prepares the walls, tilts and sinks
 * the ship, then clears ground from the rooms and dresses them. The order matters, since burying
 * reads the untouched ground and carving reads the ship's final pose. Afterwards the walls'
 * OnZabity event drives the rest: a hole in the drawn hull and, after a pickaxe hit, a bomb with a
 * follow-up blast.
 */
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/dressing/WlaczanieOzdobek.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/ship/walls/BoxLife.h"

namespace {

// An empty layer list counts as no ground; this is the state in which carving leaves a cell, which
// itself stays in the dictionary.
bool HasGround(const PlanetCell& cell) { return cell.warstwy && !cell.warstwy->empty(); }

// The hull around the rooms is drawn in one piece; a mask cuts a hole into it where a wall is gone.
void OpenHull(const BoxLife& wall) {
    constexpr float HullThickness = 3;
    const Ref<BoxCollider> box = wall.object->Get<BoxCollider>();
    const Ref<Object> hole = Object::Create("Hole", wall.object);
    // As wide as the wall's box, or 1 without one. The mask shows only on the pictures that
    // ConfigureMineableWreckWalls set to ShownOutside.
    hole->SetLocalScale({box ? box->Size().x : 1, HullThickness, 1});
    hole->Add<SpriteMask>()->sprite = Sprite::Load("ship/cell");
}

}

// A bare pirate ship, half buried and tilted as the seed decides.
Routine PlaceDebuggerController::SpawnPirateWreck() {
    if (!wreckDungeonPrefab || !wreckRoomSet) {
        Fail("Planeta gotowa, ale wrak nie ma przypisanego generatora lub zestawu pokoi.");
        co_return;
    }
    constexpr double Longest = 20;   // s of real time
    // Asked anew on each pass, and answers only for a Place_Manager in the scene "Planeta", so one
    // that belongs to another scene is not taken for the new planet.
    const auto planet = [] {
        const Ref<Place_Manager>& visit = Place_Manager::instance;
        return visit && visit->object->GetScene()->name == "Planeta" ? visit->generatorPlanety : nullptr;
    };
    // Waits a frame at a time until the planet exists and has cells. Real time is used, so a
    // paused or slowed game clock does not put off the 20 s limit.
    for (const double since = Time::RealNow(); !planet() || planet()->GridCellsDictionary.Empty(); co_await NextFrame()) {
        if (Time::RealNow() - since < Longest) continue;
        Fail("Planeta gotowa, ale wrak nie doczekał się na wygenerowany teren.");
        co_return;
    }
    // The copy stays inactive while its rooms, mode and seed are set, so that its components do
    // not start with the prefab's values.
    const Ref<Object> object = CopyInactive(wreckDungeonPrefab);
    object->name = "__DEBUG_WRAK_PIRACKI";
    object->SetPose({}, {});
    object->SetLocalScale(std::max(0.1f, wreckScale));
    const Ref<DungeonCrator> wreck = object->Get<DungeonCrator>();
    wreck->RoomListContener = wreckRoomSet;
    wreck->TrybMartwegoWraku = true;
    wreck->UzyjWybranegoPokojuNaStart = false;
    wreck->Seed = seed;
    if (Scene* scene = Scenes::Find("Planeta")) Scenes::Move(object, *scene);   // it goes with the planet
    object->SetActive(true);
    wreck->CreateDungeon();
    if (wreck->spawnedRooms.empty()) {
        Destroy(object);
        Fail("Nie udało się wygenerować pokoi wraku.");
        co_return;
    }
    mineableWreckWalls = ConfigureMineableWreckWalls(*wreck);
    // The ship must lie in its final pose before carving, which compares world positions of cells
    // with the rooms. The terrain found by the loop above is used here without a new null test
    // because no wait lies between; a co_await added before these lines would need one.
    BuryWreck(*wreck, *planet());
    spawnedDebugWreck = wreck;
    carvedWreckCells = carveWreckInteriors ? CarveTerrainInsideWreck(*planet(), wreck->spawnedRooms) : 0;
    if (carvedWreckCells > 0) co_await NextFrame();
    const Ref<WlaczanieOzdobek> dresser = object->Get<WlaczanieOzdobek>();
    const bool dressed = dresser && dresser->ActivateForSeed(wreck->spawnedRooms, wreck->Seed);

    Tell("Wrak gotowy: " + std::to_string(wreck->spawnedRooms.size()) + " pokoi, kąt " + FormatNumber(DeltaAngle(0, object->Angle()), "F1") + "°, zanurzenie " +
         std::to_string(RoundToInt(Clamp01(wreckBurial) * 100)) + "%, wycięte komórki: " + std::to_string(carvedWreckCells) + ", ściany do kopania: " +
         std::to_string(mineableWreckWalls) + " (HP " + std::to_string(wreckWallLife) + "), ozdoby: " + (dressed ? "sprawdzone." : "brak aktywatora."));
}

void PlaceDebuggerController::BuryWreck(DungeonCrator& wreck, GeneratorPlanety& planet) const {
    // The product is unsigned, so large or negative seeds wrap without signed overflow. Tilt, side
    // and offset are drawn in this order; changing the order would give known seeds another wreck.
    SeededRandom random(static_cast<int32_t>(static_cast<uint32_t>(seed) * 397u ^ 0x1FFFFu));
    // A sample of 0 gives 30 degrees, 0.5 gives 37.5 and 1 gives 45.
    const float tilt = 30 + 15 * Clamp01(static_cast<float>(random.Sample()));
    const bool left = random.Range(0, 2) == 0;
    const auto aside = static_cast<float>(random.Sample());
    wreck.object->SetAngle(left ? -tilt : tilt);

    // Measured after the tilt, since leaning changes how wide and high the ship stands.
    const Bounds bounds = wreck.GetShipBoundaries(0);
    const Ref<GridManager>& grid = GridManager::instance;
    const Bounds land = grid ? grid->GetBounds() : Bounds(planet.object->Position(), {100, 0, 0});
    // Width is half of the land's. The ship's half gets 2 units of margin but is held to 80% of
    // it, so the lower limit in the next clamp cannot pass the upper one.
    const float width = land.extents.x, half = std::min(bounds.extents.x + 2, 0.8f * width);
    // The seed shifts the wreck by up to a quarter of width: with width 100, from -25 to 25. A
    // ship with half 80 is then held to 20 on either side.
    const float x = Clamp(land.center.x + 2 * width * (aside - 0.5f) * 0.25f, land.center.x - width + half, land.center.x + width - half);
    // With the bottom at 10, a height of 20 and burial 0.4, the line is at 18. If the ground's top
    // is at 50, the ship moves up by 32.
    const float surface = bounds.Min().y + 2 * bounds.extents.y * Clamp01(wreckBurial);   // the line of it that comes to the ground's top
    wreck.object->SetPosition(wreck.object->Position() + Vector3(x - bounds.center.x, FindSurfaceY(planet, x) - surface));
}

// The top of the ground there, or of the nearest that there is.
float PlaceDebuggerController::FindSurfaceY(GeneratorPlanety& planet, float targetX) {
    const float size = std::max(0.01f, planet.GridCellSize);
    // Without any ground in the grid, the planet's own height is the answer.
    float nearest = Infinity, top = planet.object->Position().y;
    for (const auto& [position, cell] : planet.GridCellsDictionary) {
        if (!HasGround(*cell)) continue;
        const Vector3 at = cell->PozWSwiecie();
        const float away = std::max(0.0f, std::fabs(at.x - targetX) - 0.75f * size);   // none: in this column
        // Farther cells are passed over, a nearer one starts a new top, and equally near ones keep
        // the higher; 0.001 absorbs rounding. With size 1 and target 10, a cell at x 10.6 counts
        // as in the column, while one at 12 is 1.25 away. Column cells at heights 4 and 6 give
        // 6.5.
        if (away > nearest + 0.001f) continue;
        top = away < nearest - 0.001f ? at.y + size / 2 : std::max(top, at.y + size / 2);
        nearest = std::min(nearest, away);
    }
    return top;
}

int PlaceDebuggerController::CarveTerrainInsideWreck(GeneratorPlanety& planet, const std::vector<Ref<Room>>& rooms) const {
    if (!planet.Grid || rooms.empty()) return 0;
    std::vector<Cell> inside;
    for (const auto& [position, cell] : planet.GridCellsDictionary) {
        if (HasGround(*cell) && IsInsideAnyRoom(planet.Grid->CellCenter(position), rooms, wreckCarveInset)) inside.push_back(position);
    }
    // The cells were gathered first, so that neither these changes nor listeners to the event act
    // while the dictionary is being walked.
    for (Cell at : inside) {
        PlanetCell& cell = *planet.GridCellsDictionary.At(at);
        cell.warstwy->clear();
        cell.Resource = nullptr;
        cell.Life = 0;
        cell.Jakirodzaj = PlanetCell::Rodzaj::None;
        cell.NieMoznaKopac = false;
        for (const Ref<TilemapControl>& layer : {planet.TmapContrZiemia, planet.TmapContrKamien, planet.TmapContrKamienNieRozw}) {
            if (layer) layer->Forget(at);
        }
        for (const Ref<Tilemap>& behind : {planet.TileDrugiPlanCien, planet.TileDrugiPlan, planet.TileDrugiPlanMaska}) {
            if (behind) behind->SetTile(at, nullptr);
        }
        // Raised after the cell's data and tiles are cleared, so listeners find it already empty.
        Actions::CellIsDestroy.Raise(at);   // plants, moss and ways learn of it
    }
    if (inside.empty()) return 0;
    if (const Ref<Place_Manager>& visit = Place_Manager::instance; visit && visit->gridData) {
        const std::unordered_set<Cell> gone(inside.begin(), inside.end());
        // Placements on the removed cells go too, or the grid data would still list things where
        // the ground is gone.
        std::erase_if(*visit->gridData, [&](const GridPlacement& placement) { return gone.contains(placement.Position()); });
    }
    planet.UpdateLightsCollider();
    return static_cast<int>(inside.size());
}

bool PlaceDebuggerController::IsInsideAnyRoom(Vector3 point, const std::vector<Ref<Room>>& rooms, float insetWorld) {
    for (const Ref<Room>& room : rooms) {
        const Ref<SpriteRenderer>& boundary = room->RoomBoundry;
        if (!boundary || !boundary->sprite) continue;
        // Testing in the room's own space makes the box follow the ship's tilt. The inset is in
        // world units, so it is divided by the scale: 0.5 at scale 2 is 0.25 here. An inset larger
        // than the room's half size lets no point through.
        const Vector3 at = boundary->object->PointToLocal(point), scale = boundary->object->WorldScale();
        const Bounds area = boundary->LocalBounds();
        const float insetX = insetWorld / std::max(0.0001f, std::fabs(scale.x)), insetY = insetWorld / std::max(0.0001f, std::fabs(scale.y));
        if (std::fabs(at.x - area.center.x) <= area.extents.x - insetX && std::fabs(at.y - area.center.y) <= area.extents.y - insetY) return true;
    }
    return false;
}

// --- Digging into it

int PlaceDebuggerController::ConfigureMineableWreckWalls(DungeonCrator& wreck) {
    const int ground = Layers::Find("19_WallPlatform");
    if (ground < 0) return 0;
    for (const Ref<SpriteRenderer>& picture : wreck.object->GetAllBelow<SpriteRenderer>(true)) {
        if (picture->object->name.starts_with("Hull ")) picture->masking = Masking::ShownOutside;
    }
    int count = 0;
    for (const Ref<BoxLife>& wall : wreck.object->GetAllBelow<BoxLife>(true)) {
        // The collider is looked up once and kept, as EnsureWreckBombHole later measures from it.
        // Walls without one are neither changed nor counted.
        if (!wall->Col) wall->Col = wall->object->Get<Collider>();
        if (!wall->Col) continue;
        wall->LifeT = std::max(1, wreckWallLife);
        wall->object->layer = ground;
        wall->object->tag = "Resources";
        wall->OnZabity.Add(this, &PlaceDebuggerController::OnMineableWreckWallDestroyed);
        ++count;
    }
    return count;
}

void PlaceDebuggerController::OnMineableWreckWallDestroyed(Ref<BoxLife> wall) {
    // Walls of a wreck that is no longer the current one are ignored.
    if (!wall || !spawnedDebugWreck || !wall->object->IsBelow(*spawnedDebugWreck->object)) return;
    OpenHull(*wall);
    // The hull opens whatever broke the wall, but only the pickaxe goes on to the bomb; otherwise
    // each blast could set off another.
    if (!WasDestroyedByPlayerPickaxe(*wall)) return;
    const Ref<MyFunction> board = MyFunction::Shared();
    if (!board->BombaSkrawki || !Pools::Find("P")) {
        status = "Ściana została rozbita, ale system bomby nie jest dostępny.";
        return;
    }
    const float radius = std::max(0.5f, wreckBreachRadius), fuse = std::max(0.05f, wreckBreachTime);
    const Vector3 at = wall->Middle();
    board->SpamBombSkrawki(at, radius, fuse);
    StartRoutine(EnsureWreckBombHole(spawnedDebugWreck, at, radius, fuse));
    status = "Bomba wraku uruchomiona: promień " + FormatNumber(wreckBreachRadius, "F1") + ".";
}

bool PlaceDebuggerController::WasDestroyedByPlayerPickaxe(const BoxLife& wall) {
    const Ref<Object>& source = wall.LastDamageInfo.Obiekt;
    if (!source) return false;
    for (const Ref<PlayerStateMenager>& character : FindAll<PlayerStateMenager>()) {
        const Ref<Object>& tool = character->MineTrgiger;
        // The damage may name the tool, a part of it or something that carries it, so the
        // parentage is tried both ways.
        if (tool && (source->IsBelow(*tool) || tool->IsBelow(*source))) return true;
    }
    return false;
}

Routine PlaceDebuggerController::EnsureWreckBombHole(Ref<DungeonCrator> wreck, Vector2 point, float radius, float fuse) {
    co_await Seconds(fuse + 0.05f);
    // The wreck may have been removed or replaced during the fuse, and the blast belongs to the
    // one that was hit.
    if (!wreck || wreck != spawnedDebugWreck) co_return;
    for (const Ref<BoxLife>& wall : wreck->object->GetAllBelow<BoxLife>(true)) {
        // Distance runs to the nearest point of the collider, not its middle: with radius 2.5, a
        // long wall centred 4 away but reaching to 2 is still hit. Walls whose collider is off are
        // left alone.
        if (!wall || !wall->Col || !wall->Col->Enabled() || Distance(wall->Col->ClosestPoint(point), point) > radius) continue;
        // The wreck itself is named as the source, so walls broken here do not pass for pickaxe
        // work.
        DamageInfo blast(wreck->object, 1000, 0, DamageType::Rozerwanie);
        wall->TakeDamage(blast);
    }
}
