/*
 * Finds a species in the library, by the name that a saved bed holds or by the seed that was
 * brought.
 */
#include "game/planet/garden/WlasciwosciRosliny.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"

DESCRIBE(WlasciwosciRosliny, NazwaRosliny, JakiegoNasionkaPotrzebuje, IleWodyPotrzeb_OverLifeT, CzasWzrostuInSek_OverLifeT, JakCzestoPodlewac_OverLifeT, IleRazyMozeOwocowac, PrefabRosliny)
DESCRIBE(Bili_Roslin, AllPlants)

Ref<WlasciwosciRosliny> Bili_Roslin::GetRosline(const std::string& Nazwa) const {
    // The name must match exactly; of two with the same name the first in the list counts.
    const auto found = std::ranges::find_if(AllPlants, [&](const auto& plant) { return plant->NazwaRosliny == Nazwa; });
    if (found != AllPlants.end()) return *found;
    Log::Error("Nie znaleziono rosliny o nazwie: " + Nazwa);
    // Callers must expect this: Grzadka then treats a saved bed as free.
    return nullptr;
}

Ref<WlasciwosciRosliny> Bili_Roslin::GetByType(Zasoby::ItemType type) const {
    // Should two species share a seed, only the first in the list ever grows from it here.
    const auto found = std::ranges::find_if(AllPlants, [type](const auto& plant) { return plant->JakiegoNasionkaPotrzebuje == type; });
    return found != AllPlants.end() ? *found : nullptr;
}
