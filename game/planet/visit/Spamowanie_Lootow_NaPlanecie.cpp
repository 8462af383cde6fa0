/*
 * Puts copies of one prefab from pool "P" on the free cells along the top of a tilemap and hands
 * them back when switched off. Spamuj asks DostepnePozycje for the places and notes the copies in
 * Zespamowane, which OnDisable walks and empties. OnDisable also cancels a Spamuj still waiting.
 */
#include "game/planet/visit/Spamowanie_Lootow_NaPlanecie.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/tiles/Grid.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/MiningPlanet.h"

DESCRIBE(Spamowanie_Lootow_NaPlanecie, PrefabDoSpamowania, TilesWKtorymMaSieZespamowac, gaps, Spamuj)
DESCRIBE(FindSpamPozOnPlanet, generatorPlanety, SzukajPozycji)

std::vector<Cell> Spamowanie_Lootow_NaPlanecie::DostepnePozycje() const {
    const Map<Cell, Shared<PlanetCell>>& ground = TilesWKtorymMaSieZespamowac->GridCellsDict;
    std::vector<Cell> places;
    for (const auto& [at, cell] : ground) {
        const Cell above = at + Cell(0, 1);
        // With ground at height 3, cells 4 and 5 must both be absent from the map; then 4 is the
        // place.
        if (cell->warstwy && !cell->warstwy->empty() && !ground.Contains(above) && !ground.Contains(above + Cell(0, 1))) places.push_back(above);
    }
    return places;
}

void Spamowanie_Lootow_NaPlanecie::Spamuj() {
    if (MiningPlanet::SuppressCombatPickup(PrefabDoSpamowania)) return;
    for (const Cell& at : DostepnePozycje()) {
        if (gaps > 0 && Random::Value() < gaps) continue;
        // In the middle, or it would stick in a wall beside it.
        Zespamowane.push_back(Pools::Get("P").Take(PrefabDoSpamowania, MyGlobalGrid::Instance->grid->CellCenter(at)));
    }
}

void Spamowanie_Lootow_NaPlanecie::OnDisable() {
    CancelCalls("Spamuj");
    Pool& pool = Pools::Get("P");
    for (const Ref<Object>& one : Zespamowane) {
        // Copies that are gone, or that the pool doesn't report as given, are passed over.
        if (one && pool.Gave(one)) pool.GiveBack(one);
    }
    Zespamowane.clear();
}
