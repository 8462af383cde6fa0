/*
 * Holds a planet's saved record: the description names its fields for the save, the constructors
 * fill its lists, and mined minerals are taken off here, with an event raised for listeners.
 */
#include "game/save/records/PlanetaData.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/save/records/ComposeObiekt.h"
#include "game/save/records/GridPlacement.h"

DESCRIBE(PlanetOutpostState, X, Y, Width, Variant, WavesStarted, Destroyed)
DESCRIBE(PlanetaData, obiektyZespamowane, gridData, Outposts, IsMiningPlanet, Destroyed, RemainingMineableCells, PackedGrid, GridX,
         GridY, ResourceMineraly, ZasobyDoZespamowania, IleWrogowZMieskiem)

PlanetaData::PlanetaData() : obiektyZespamowane(New), gridData(New) {}

PlanetaData::PlanetaData(List<Shared<ComposeObiekt>> objects, List<GridPlacement> grid, int gridX, int gridY, List<IleResourcow> minerals)
    : obiektyZespamowane(std::move(objects)), gridData(std::move(grid)), GridX(gridX), GridY(gridY), ResourceMineraly(std::move(minerals)) {}

void PlanetaData::OdejmijMineraly(Zasoby::ItemType itemType, int ile) {
    Log::Message("OdejmijMineraly");
    if (!ResourceMineraly) return;
    // Only the first deposit of the type pays, even if the list holds another. Without a match
    // nothing changes and no event is raised.
    for (IleResourcow& deposit : ResourceMineraly) {
        if (deposit.Typ != itemType) continue;
        deposit.Ilosc -= ile;
        Actions::OdjecieMineralowZPlanety.Raise();
        return;
    }
}
