/*
 * Turns a preset and a seed into the cells of a planet and draws them on several tilemaps. The
 * preset's radius, noises and colours are taken over first; Rysuj then clears the old planet, lets
 * Untouched work out which layers each cell has, and builds and draws the cells from that. The
 * cells live in GridCellsDictionary, and the tilemap layers hold the same ones under the same
 * positions. Digging later goes through UsunKomorke, which also brings the light blockers up to
 * date.
 */
#include "game/planet/making/GeneratorPlanety.h"

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/render/Lighting.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/Actions.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/planet/making/PlanetShape.h"
#include "game/planet/making/SO_TilesNoise.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(GeneratorPlanety, Grid, GridCellSize, TmapContrZiemia, TmapContrKamien, TmapContrKamienNieRozw, TileDrugiPlan, TileDrugiPlanMaska,
         TileDrugiPlanCien, SO_TilesNoiseKamienieNieRozwalalny, NaKoniecRysowania, NaKasowanieWszystkiego, UstawieniePlanety, RysujRandom,
         UsunWszystko, RefreshLightsCollider)

void GeneratorPlanety::InicujujUstawieniePlanety(int seed) {
    using Forced = PlanetGenerationDebugOverrides;
    // CreateHeights and the drawing functions use these noises, so this method has to run before
    // Rysuj.
    SO_TilesNoiseZiemi = UstawieniePlanety->SO_TilesNoiseZiemi;
    SO_TilesNoiseKamienie = UstawieniePlanety->SO_TilesNoiseKamienie;
    So_TileDrugiePlan = UstawieniePlanety->So_TileDrugiePlan;
    // The radius is kept twice: Untouched shapes the planet by the private one, so a later change
    // to Radious leaves the outline as the seed made it.
    Radious = radiusOfSeed = Forced::ForceRadius ? std::max(1, Forced::ForcedRadius) : UstawieniePlanety->GetSizePlanety(seed);
    Log::Message("Radious" + std::to_string(Radious));
    // A preset without colours for this seed leaves the present ones as they are.
    if (Ref<KolorystykaPlanet> colors = UstawieniePlanety->GetKolorystykaPlanet(seed)) {
        TmapContrZiemia->tilemap->color = colors->KolorPlanety;
        TileDrugiPlan->color = colors->KolorPlanetyZtylu;
        LightingManager::SetDarkness(colors->DarknesKolor);
        Actions::ZmianaKoloruZiemi.Raise(colors->KolorPlanety);
    }
}

void GeneratorPlanety::RysujZSeedem(int seed) {
    Seed = seed;
    Rysuj();
}

void GeneratorPlanety::RysujRandom() {
    int seed = Random::Range(0, 100000);
    // Both calls need the same seed, one for radius and colours, the other for the ground.
    InicujujUstawieniePlanety(seed);
    RysujZSeedem(seed);
}

void GeneratorPlanety::Rysuj() {
    using Forced = PlanetGenerationDebugOverrides;
    CleanDrawPlanet();
    SO_SetPlanety::TypPlanety wanted = Forced::ForceShape ? Forced::ForcedShape : UstawieniePlanety->GetTypPlanety(Seed);
    // May fall back to Okragla, which the comparison below detects and reports; drawing goes on
    // with the replacement.
    RestoreGeneratedShape(wanted);
    if (WygenerowanyTypPlanety != wanted) {
        Log::Warning("Typ planety " + NameOf(wanted) + " nie jest jeszcze zaimplementowany. Używam kształtu Okragla.", UstawieniePlanety.get());
    }
    // Has to come before the loops, because it also sets SizeGrid_X and SizeGrid_Y.
    std::vector<Layers> ground = Untouched();
    Vector3 corner = GridManager::instance->GetBottmLeftOfGridInWorldPoz();
    Cell first = Grid->WorldToCell(corner);
    for (int x = 0; x < SizeGrid_X; ++x) {
        for (int y = 0; y < SizeGrid_Y; ++y) {
            // Columns follow one another: with 60 rows, cell (2, 5) is entry 2 * 60 + 5 = 125.
            const Layers& layers = ground[static_cast<size_t>(x * SizeGrid_Y + y)];
            if (!layers.within) continue;
            Shared<PlanetCell> cell = New;
            // A cell knows its place in three ways: counted from the planet's corner, in world
            // units, and on the engine grid. With cells of 3 units, cell (2, 1) lies 6 right of
            // the corner and 3 above it. The last of the three is its key, so it must be set
            // before the cell is filed.
            cell->SetPozycjaNaGridzie2D({x, y});
            cell->SetPozWSwiecie(corner + Vector3(static_cast<float>(x), static_cast<float>(y)) * GridCellSize);
            cell->SetPozycjaNaGridzie(first + Cell(x, y));
            GridCellsDictionary[cell->PozycjaNaGridzie()] = cell;
            DrawCell(cell, layers);
        }
    }
    // An empty planet is reported, yet the steps below still run, so listeners hear that drawing
    // has ended.
    if (GridCellsDictionary.Empty()) {
        Log::Error("Generator planety usunął wszystkie komórki dla typu " + NameOf(wanted) + " i seedu " + std::to_string(Seed) + ".", this);
    }
    UpdateLightsCollider();
    NaKoniecRysowania.Raise();
}

void GeneratorPlanety::RestoreGeneratedShape(SO_SetPlanety::TypPlanety shape) {
    WygenerowanyTypPlanety = SO_SetPlanety::CzyTypJestZaimplementowany(shape) ? shape : SO_SetPlanety::TypPlanety::Okragla;
}

void GeneratorPlanety::UsunWszystko() {
    CleanDrawPlanet();
    Log::Message("UsunWszystko");
}

void GeneratorPlanety::CleanDrawPlanet() {
    for (const Ref<TilemapControl>& layer : {TmapContrZiemia, TmapContrKamien, TmapContrKamienNieRozw}) {
        if (!layer) continue;
        layer->tilemap->ClearAll();
        layer->CleanAll();
    }
    for (const Ref<Tilemap>& map : {TileDrugiPlanCien, TileDrugiPlan, TileDrugiPlanMaska}) {
        if (map) map->ClearAll();
    }
    GridCellsDictionary.Clear();
    // Raised last, so listeners find the maps and the dictionary already empty.
    NaKasowanieWszystkiego.Raise();
}

// --- Drawing a planet

// Saved seeds rely on each draw here and on the order of the cells.
std::vector<GeneratorPlanety::Layers> GeneratorPlanety::Untouched() {
    Ref<GridManager> place = GridManager::instance;
    // The size comes from the place, which must have been given it before a planet is drawn.
    SizeGrid_X = place->width;
    SizeGrid_Y = place->height;
    // Needs to be known before CreateHeights, which passes it to the three noises.
    OffsetRandom = static_cast<float>(SeededRandom(Seed).Range(-10000, 10000));
    CreateHeights();
    PlanetShape shape(WygenerowanyTypPlanety, Seed, {place->GetBounds(), SizeGrid_X, SizeGrid_Y, GridCellSize, radiusOfSeed});
    Vector3 corner = place->GetBottmLeftOfGridInWorldPoz();
    int lowest = Grid->WorldToCell(corner).y;
    std::vector<Layers> ground;
    ground.reserve(static_cast<size_t>(SizeGrid_X * SizeGrid_Y));
    for (int x = 0; x < SizeGrid_X; ++x) {
        for (int y = 0; y < SizeGrid_Y; ++y) {
            // Cells outside the shape get an entry too, as callers find a cell by its column and
            // row.
            Layers& layers = ground.emplace_back();
            bool inner = false;
            layers.within = shape.Has({x, y}, corner + Vector3(static_cast<float>(x), static_cast<float>(y)) * GridCellSize, inner);
            if (!layers.within) continue;
            // The back wall needs the shape to call the cell inner, whatever the noise says.
            layers.back = inner && So_TileDrugiePlan->IsAt({x, y});
            layers.earth = SO_TilesNoiseZiemi->IsAt({x, y});
            // Row 0 of the engine grid is rock wherever the shape has it. If the corner lies in
            // row 0, that is the planet's lowest row.
            layers.rock = lowest + y == 0 || SO_TilesNoiseKamienie->IsAt({x, y});
        }
    }
    return ground;
}

void GeneratorPlanety::CreateHeights() {
    for (const Ref<SO_TilesNoise>& layer : {SO_TilesNoiseZiemi, SO_TilesNoiseKamienie, So_TileDrugiePlan}) {
        layer->SetHeights(SizeGrid_X, SizeGrid_Y, OffsetRandom);
    }
}

void GeneratorPlanety::DrawCell(const Shared<PlanetCell>& cell, const Layers& layers) {
    cell->warstwy = New;
    // Each further layer overwrites kind and life, so a cell of earth and rock ends as rock with
    // life 10, while warstwy lists both. The back wall is added without this helper and leaves
    // kind and life alone.
    auto add = [&](PlanetCell::Rodzaj kind, int life) {
        cell->Jakirodzaj = kind;
        cell->Life = life;
        cell->warstwy->push_back(kind);
    };
    if (layers.back) {
        cell->warstwy->push_back(PlanetCell::Rodzaj::DrugiPlanZiemia);
        RysujDrugiPlan(cell);
    }
    if (layers.earth) {
        add(PlanetCell::Rodzaj::Ziemia, 2);
        RysujZiemie(cell);
    }
    if (layers.rock) {
        add(PlanetCell::Rodzaj::Kamien, 10);
        cell->NieMoznaKopac = true;
        RysujKamienie(cell);
    }
}

// --- Single cells

static void Draw(const Ref<TilemapControl>& layer, const Ref<SO_TilesNoise>& look, const Shared<PlanetCell>& cell) {
    Cell at = cell->PozycjaNaGridzie();
    layer->tilemap->SetTile(at, look->TilesZiemi);
    // The layer gets the very cell that GridCellsDictionary holds, so a change to it is seen
    // through both.
    layer->GridCellsDict[at] = cell;
}

void GeneratorPlanety::RysujZiemie(const Shared<PlanetCell>& cell) {
    Draw(TmapContrZiemia, SO_TilesNoiseZiemi, cell);
    // The shadow map repeats the earth tiles, and UsunKomorke has to clear it along with them.
    if (TileDrugiPlanCien) TileDrugiPlanCien->SetTile(cell->PozycjaNaGridzie(), SO_TilesNoiseZiemi->TilesZiemi);
}
void GeneratorPlanety::RysujKamienie(const Shared<PlanetCell>& cell) { Draw(TmapContrKamien, SO_TilesNoiseKamienie, cell); }
// DrawCell does not use this layer. Its tiles come from the noise set on the place, not from the
// preset.
void GeneratorPlanety::RysujKamienNieRozwalalny(const Shared<PlanetCell>& cell) {
    Draw(TmapContrKamienNieRozw, SO_TilesNoiseKamienieNieRozwalalny, cell);
}
void GeneratorPlanety::RysujDrugiPlan(const Shared<PlanetCell>& cell) {
    for (const Ref<Tilemap>& map : {TileDrugiPlan, TileDrugiPlanMaska}) {
        if (map) map->SetTile(cell->PozycjaNaGridzie(), So_TileDrugiePlan->TilesZiemi);
    }
}

void GeneratorPlanety::UsunKomorke(const PlanetCell& cell) {
    Cell at = cell.PozycjaNaGridzie();
    for (const Ref<TilemapControl>& layer : {TmapContrZiemia, TmapContrKamien, TmapContrKamienNieRozw}) {
        if (layer) layer->Forget(at);
    }
    if (TileDrugiPlanCien) TileDrugiPlanCien->SetTile(at, nullptr);
    // The cell stays in GridCellsDictionary, with nothing but its back wall left in the list.
    if (cell.warstwy) std::erase_if(*cell.warstwy, [](PlanetCell::Rodzaj kind) { return kind != PlanetCell::Rodzaj::DrugiPlanZiemia; });
    UpdateLightsCollider();
}

void GeneratorPlanety::UpdateLightsCollider() {
    constexpr float Pause = 0.2f;   // s
    if (Engine::IsPhone() && TmapContrZiemia->IsCollapsing()) {
        // A call that is already waiting is not put off again. Many cells falling within 0.2 s
        // share one rebuild, and a long collapse still gets one from time to time.
        if (!CallPending("RefreshLightsCollider")) CallLater("RefreshLightsCollider", Pause);
        return;
    }
    // Drops a waiting call, since the rebuild below already covers it.
    CancelCalls("RefreshLightsCollider");
    RefreshLightsCollider();
}

void GeneratorPlanety::RefreshLightsCollider() {
    for (const Ref<TilemapControl>& layer : {TmapContrZiemia, TmapContrKamien}) {
        // Layers without a blocker are passed over, but both layers themselves must be set.
        if (Ref<LightBlocker> blocker = layer->tilemap->object->Get<LightBlocker>()) blocker->Rebuild();
    }
}
