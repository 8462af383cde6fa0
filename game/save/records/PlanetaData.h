#pragma once

#include <string_view>

#include "engine/data/Shared.h"
#include "engine/data/Text.h"
#include "game/common/goods/IleResourcow.h"

struct ComposeObiekt;
struct GridPlacement;

// An enemy outpost planned on a planet.
struct PlanetOutpostState {
    int X = 0, Y = 0;       // grid column of its left edge, grid row of the ground below it
    int Width = 0;          // cells
    int Variant = 0;        // which house template
    int WavesStarted = 0;   // enemy waves that the house has sent
    bool Destroyed = false;
};

// A visited planet. Saved games keep those of mining planets only.
struct PlanetaData {
    List<Shared<ComposeObiekt>> obiektyZespamowane;   // saved objects placed on it
    List<GridPlacement> gridData;                     // terrain, a placement for each cell; mining planets save PackedGrid instead
    List<Shared<PlanetOutpostState>> Outposts;        // absent until they were planned
    bool IsMiningPlanet = false;
    bool Destroyed = false;   // nothing is left to mine; it can no longer be visited
    int RemainingMineableCells = 0;
    Text PackedGrid;
    int GridX = 0, GridY = 0;                    // size in cells
    List<IleResourcow> ResourceMineraly;         // deposits still in the ground
    List<IleResourcow> ZasobyDoZespamowania;     // resources still to appear on the surface
    int IleWrogowZMieskiem = 0;                  // enemies with meat still due

    PlanetaData();
    PlanetaData(List<Shared<ComposeObiekt>> objects, List<GridPlacement> grid, int gridX, int gridY, List<IleResourcow> minerals);

    bool LeavesOut(std::string_view field) const { return IsMiningPlanet && field == "gridData"; }

    void OdejmijMineraly(Zasoby::ItemType itemType, int ile);   // takes minerals off and tells everybody
};
