#pragma once

#include <vector>

#include "engine/data/Map.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/save/records/PlanetCell.h"

class Grid;
class Tilemap;
class TilemapControl;

// Makes a planet's ground from a preset and a seed: cells of earth, rock and back wall, drawn on the place's tilemaps.
//
//     generator->UstawieniePlanety = preset;
//     generator->InicujujUstawieniePlanety(seed);
//     generator->RysujZSeedem(seed);
//
// The ground of a saved planet is put back cell by cell with the Rysuj... functions.
class GeneratorPlanety : public Component {
public:
    static inline Ref<GeneratorPlanety> instance;   // of the planet that is visited

    // --- Of the place
    Ref<::Grid> Grid;                             // of all tilemaps below
    float GridCellSize = 3;                       // world units
    Ref<TilemapControl> TmapContrZiemia, TmapContrKamien, TmapContrKamienNieRozw;   // earth, rock, rock that nothing breaks
    Ref<Tilemap> TileDrugiPlan, TileDrugiPlanMaska;   // the back wall, and what it masks; the second may be none
    Ref<Tilemap> TileDrugiPlanCien;               // the earth's shadow on it; may be none
    Ref<SO_TilesNoise> SO_TilesNoiseKamienieNieRozwalalny;
    AuthoredEvent<> NaKoniecRysowania;            // a planet was drawn
    AuthoredEvent<> NaKasowanieWszystkiego;       // and was taken away

    // --- Of the planet
    Ref<SO_SetPlanety> UstawieniePlanety;
    int Seed = 0;
    int Radious = 0;                              // world units
    int SizeGrid_X = 0, SizeGrid_Y = 0;           // cells
    float OffsetRandom = 0;                       // shifts all its noise
    SO_SetPlanety::TypPlanety WygenerowanyTypPlanety = SO_SetPlanety::TypPlanety::Okragla;   // the shape it got
    Ref<SO_TilesNoise> SO_TilesNoiseZiemi, SO_TilesNoiseKamienie, So_TileDrugiePlan;
    Map<Cell, Shared<PlanetCell>> GridCellsDictionary;   // by place on the grid, in the order in which they were made

    void InicujujUstawieniePlanety(int seed);     // radius, tiles and colours
    void RysujZSeedem(int seed);
    void RysujRandom();
    void Rysuj();
    void RestoreGeneratedShape(SO_SetPlanety::TypPlanety shape);   // for a planet that is put back cell by cell
    void UsunWszystko();
    void CleanDrawPlanet();

    // --- Single cells
    void RysujZiemie(const Shared<PlanetCell>& cell);
    void RysujKamienie(const Shared<PlanetCell>& cell);
    void RysujKamienNieRozwalalny(const Shared<PlanetCell>& cell);
    void RysujDrugiPlan(const Shared<PlanetCell>& cell);
    void UsunKomorke(const PlanetCell& cell);     // out of all layers; its back wall stays and shows from now on
    void UpdateKomorke(Cell position, Shared<PlanetCell> cell) { GridCellsDictionary[position] = std::move(cell); }
    void UpdateLightsCollider();                  // light reaches what was opened, at once; on phones a collapse lets it wait
    void RefreshLightsCollider();

    // --- What the seed makes of each cell, whatever was dug since: by column, then row
    struct Layers {
        bool within = false;                      // the planet's shape has it
        bool back = false, earth = false, rock = false;
    };
    std::vector<Layers> Untouched();

    void OnCreate() { instance = this; }

private:
    void CreateHeights();
    void DrawCell(const Shared<PlanetCell>& cell, const Layers& layers);
    int radiusOfSeed = 0;
};
