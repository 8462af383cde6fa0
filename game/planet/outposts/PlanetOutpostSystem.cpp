/*
 * Plans an enemy's houses on the visited planet, puts them up and limits the enemies they send.
 * Generate replaces an earlier system and calls Build, which plans only if the record holds no
 * houses, then copies a template for each one that still stands. The houses share their states
 * with the record, so what happens to them is found there at the next Build. While they live they
 * ask HasCapacity before sending and hand each enemy to Track, so one list serves them all.
 */
#include "game/planet/outposts/PlanetOutpostSystem.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_set>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/Actions.h"
#include "game/effects/EfektRozw.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/outposts/PlanetOutpostHouse.h"
#include "game/planet/outposts/PlanetOutpostPlacement.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/records/GridPlacement.h"
#include "game/save/records/PlanetaData.h"
#include "game/save/records/PlanetCell.h"

DESCRIBE(PlanetOutpostSettings, Houses, HouseCount, MinimumHouseCount, HouseWidth, MinimumSpacing, FoundationDepth, FallbackFoundationDepth, ActivationRange,
         WaveInterval, EnemiesPerWave, WavesPerHouse, MaximumLivingEnemies, DestroyEffect, TurretRange, ShotInterval, BulletDamage)
DESCRIBE(PlanetOutpostSystem)

void PlanetOutpostSystem::Generate(Place_Manager& place) {
    for (const Ref<PlanetOutpostSystem>& old : place.object->GetAllBelow<PlanetOutpostSystem>(true)) Destroy(Ref<Object>(old->object));
    const SO_SetPlanety& preset = *place.WybrSetPlanety;
    const bool finale = place.SetMiejscaSkr && place.SetMiejscaSkr->IsMechFinale;
    if (!preset.GenerujDomki || !preset.UstawieniaDomkow || preset.UstawieniaDomkow->Houses.empty()) return;
    // The finale skips the seed's choice, but not the preset's own switch and settings above.
    if (!finale && !preset.CzyGenerowacDomki(place.SeedPlanety)) return;
    Ref<PlanetOutpostSystem> system = Object::Create("Domki na planecie", place.object)->Add<PlanetOutpostSystem>();
    // Build reads both fields, so they are set first.
    system->Settings = preset.UstawieniaDomkow;
    system->Ground = place.generatorPlanety;
    system->Build(place);
}

void PlanetOutpostSystem::OnEnable() { Actions::WrogZabity.Add(this, &PlanetOutpostSystem::WrogZabity); }

void PlanetOutpostSystem::OnDisable() {
    Actions::WrogZabity.Remove(this, &PlanetOutpostSystem::WrogZabity);
    Pool* pool = Engine::Playing() ? Pools::Find("P") : nullptr;
    for (const Ref<Object>& enemy : alive) {
        // Enemies still active go back to the pool with the system; inactive ones are left alone.
        if (pool && enemy && enemy->Active()) pool->GiveBack(enemy);
    }
    alive.clear();
}

// --- Where they stand

bool PlanetOutpostSystem::Solid(Cell cell) const {
    return Ground->TmapContrZiemia->tilemap->HasTile(cell) || Ground->TmapContrKamien->tilemap->HasTile(cell) ||
           Ground->TmapContrKamienNieRozw->tilemap->HasTile(cell);
}

bool PlanetOutpostSystem::Supported(const PlanetOutpostState& state) const {
    // Only the top row counts, and one missing tile in it is enough to bring the house down.
    // FillFoundation therefore closes gaps in that row when the houses are planned.
    for (int x = state.X; x < state.X + state.Width; ++x) {
        if (!Solid({x, state.Y})) return false;
    }
    return true;
}

std::vector<Cell> PlanetOutpostSystem::TerrainCells() const {
    std::vector<Cell> cells;
    std::unordered_set<Cell> known;
    for (const Ref<TilemapControl>& layer : {Ground->TmapContrZiemia, Ground->TmapContrKamien, Ground->TmapContrKamienNieRozw}) {
        for (const auto& [position, cell] : layer->GridCellsDict) {
            // A position may occur in more than one layer; the set lets it through once.
            if (known.insert(position).second) cells.push_back(position);
        }
    }
    return cells;
}

static int Cells(float units, float cell) { return static_cast<int>(std::ceil(units / cell)); }

void PlanetOutpostSystem::Build(Place_Manager& place) {
    const float cell = Ground->GridCellSize;
    // One column more than the width needs, because PutUp measures from the middle of the first
    // column to that of the last: 8 units with cells of 2 give 5 columns, whose outer middles lie
    // 8 apart.
    const int width = std::max(2, Cells(Settings->HouseWidth, cell) + 1), height = Cells(Settings->HouseWidth, cell), gap = Cells(Settings->MinimumSpacing, cell);
    PlanetaData& record = *place.LoadedPlanetData;
    // A saved plan is used as it is, so houses keep their places; an empty one is planned again.
    if (!record.Outposts || record.Outposts->empty()) Plan(record, place.SeedPlanety ^ 78193, width, height, gap);
    // Comes after the filling of foundations and before PutUp, which measures the ground by rays
    // against colliders.
    Ground->UpdateLightsCollider();
    for (const Shared<PlanetOutpostState>& state : record.Outposts) {
        // Lost ground is final: the mark stays in the record even if the ground is filled again.
        if (state->Destroyed || !Supported(*state)) state->Destroyed = true;
        else PutUp(state, place.SeedPlanety);
    }
}

// With too few houses the ground may be filled up deeper, then it may be missing altogether.
void PlanetOutpostSystem::Plan(PlanetaData& record, int seed, int width, int height, int gap) {
    const std::vector<Cell> earth = TerrainCells();
    auto solid = [this](Cell cell) { return Solid(cell); };
    const int wanted = std::clamp(Settings->HouseCount, 1, 20), least = std::clamp(Settings->MinimumHouseCount, 0, wanted);
    PlanetOutpostPlacement::Wish wish{.width = width, .height = height, .depth = std::clamp(Settings->FoundationDepth, 0, 2), .gap = gap, .count = wanted,
                                      .variants = static_cast<int>(Settings->Houses.size()), .seed = seed};
    std::vector<Shared<PlanetOutpostState>> houses = PlanetOutpostPlacement::Plan(earth, solid, wish);
    int depth = wish.depth;
    // Keeps the new plan only if it has more houses, together with the depth it was made for,
    // since FillFoundation must reach as deep as the plan allowed.
    auto tryAgain = [&] {
        std::vector<Shared<PlanetOutpostState>> more = PlanetOutpostPlacement::Plan(earth, solid, wish);
        if (more.size() <= houses.size()) return;
        houses = std::move(more);
        depth = wish.depth;
    };
    // The first depth is at most 2, so the lower bound can't pass the upper, which clamp requires.
    wish.depth = std::clamp(Settings->FallbackFoundationDepth, depth, 6);
    if (static_cast<int>(houses.size()) < least) tryAgain();
    // The last attempt aims just for the minimum and asks only for free air, leaving the ground to
    // be filled in.
    wish.count = least;
    wish.everyColumnStands = false;
    if (static_cast<int>(houses.size()) < least) tryAgain();
    record.Outposts = New;
    *record.Outposts = std::move(houses);
    // Filled only after the choice, so all attempts judge the same untouched ground.
    for (const Shared<PlanetOutpostState>& house : record.Outposts) FillFoundation(*house, record, depth);
}

void PlanetOutpostSystem::FillFoundation(const PlanetOutpostState& state, PlanetaData& record, int depth) {
    std::vector<Cell> filled;
    for (int x = state.X; x < state.X + state.Width; ++x) {
        for (int down = 0; down <= depth; ++down) {
            const Cell at(x, state.Y - down);
            // A column is filled from the top down to the first solid cell. At Y 10 and depth 4 an
            // empty one gets the five cells 10 to 6.
            if (Solid(at)) break;
            // Looking up a missing cell adds an empty entry, which the next lines must fill.
            Shared<PlanetCell>& cell = Ground->GridCellsDictionary[at];
            if (!cell) {
                cell = New;
                cell->SetPozycjaNaGridzie(at);
                cell->SetPozycjaNaGridzie2D(at);
                cell->SetPozWSwiecie(Ground->Grid->CellToWorld(at));
            }
            // Asked before the new layer is added, as afterwards every cell would seem known. Only
            // cells that had no layer get a new entry in the record.
            const bool known = cell->warstwy && !cell->warstwy->empty();
            if (!cell->warstwy) cell->warstwy = New;
            cell->warstwy->push_back(PlanetCell::Rodzaj::Ziemia);
            cell->Life = 2;
            cell->Jakirodzaj = PlanetCell::Rodzaj::Ziemia;
            Ground->RysujZiemie(cell);
            filled.push_back(at);
            if (!known) record.gridData->push_back({at, PlacmentData({at}, 0, 0, cell)});
        }
    }
    if (const Ref<GroundLook> look = Ground->object->Get<GroundLook>()) look->Filled(filled);
}

void PlanetOutpostSystem::PutUp(const Shared<PlanetOutpostState>& state, int seed) {
    const float cell = Ground->GridCellSize;
    // A saved variant may exceed the templates that the settings hold now; it then takes the last.
    Ref<Object> source = Settings->Houses[static_cast<size_t>(std::clamp(state->Variant, 0, static_cast<int>(Settings->Houses.size()) - 1))];
    const float width = std::min(Settings->HouseWidth, cell * static_cast<float>(state->Width - 1));
    const Vector3 center = (Ground->Grid->CellCenter({state->X, state->Y}) + Ground->Grid->CellCenter({state->X + state->Width - 1, state->Y})) / 2;
    float height = 0;
    // Without flat ground nothing is put up, but the state isn't marked as destroyed, so the next
    // Build tries again.
    if (!source || !TryGroundHeight(center, width, height)) return;
    constexpr float Drawn = 6;   // world units that a house is wide at scale 1
    Ref<Object> house = Copy(source, {center.x, height - 0.06f, center.z}, {}, object);
    // A width of 8 gives a scale of 8 / 6, about 1.33.
    house->SetLocalScale(width / Drawn);
    house->Get<PlanetOutpostHouse>()->Initialize(this, state, seed);
}

bool PlanetOutpostSystem::TryGroundHeight(Vector3 center, float width, float& height) const {
    const float cell = Ground->GridCellSize;
    std::array<float, 9> samples{};
    for (size_t i = 0; i < samples.size(); ++i) {
        // Nine points from edge to edge: i of 0, 4 and 8 give -0.5, 0 and 0.5 of the width.
        const float x = center.x + (static_cast<float>(i) / 8 - 0.5f) * width;
        std::array<RayHit, 16> hits;
        const int count = Physics::Ray({x, center.y + 2 * cell}, {0, -1}, 4 * cell, ContactFilter(LayerMask(1u << Ground->TmapContrZiemia->object->layer), false), hits);
        // A point without ground stays infinite, and TrySurfaceHeight then refuses the whole
        // place.
        samples[i] = Infinity;
        for (int k = 0; k < count && samples[i] == Infinity; ++k) {
            const RayHit& hit = hits[static_cast<size_t>(k)];
            // Leaves out rays that begin inside a collider, walls and undersides, and colliders
            // that don't belong to the ground.
            if (hit.fraction > 0 && hit.normal.y > 0.01f && hit.collider->object->IsBelow(*Ground->object)) samples[i] = hit.point.y;
        }
    }
    return PlanetOutpostPlacement::TrySurfaceHeight(samples, center.y, cell, height);
}

// --- Whom they send

bool PlanetOutpostSystem::HasCapacity() {
    // Enemies that vanished or were switched off without a report of their death are dropped here,
    // or they would hold their places for good.
    std::erase_if(alive, [](const Ref<Object>& enemy) { return !enemy || !enemy->Active(); });
    return static_cast<int>(alive.size()) < std::max(1, Settings->MaximumLivingEnemies);
}

void PlanetOutpostSystem::Track(Ref<Object> enemy) {
    if (enemy) alive.push_back(enemy);
}

void PlanetOutpostSystem::PlayDestroyEffect(Vector3 position) const {
    if (Settings->DestroyEffect) Settings->DestroyEffect->RozwalTo(position);
}
