/*
 * Translates between resource types and their names, and tells seeds from the rest. NameOf and
 * TryParse share one table indexed by the type's number.
 */
#include "game/common/goods/Zasoby.h"

#include "engine/object/Describe.h"

DESCRIBE(Zasoby)
DESCRIBE_ENUM(Zasoby::ItemType, Empty, MetalJunk, Wood, Ruda, Gems, Water, Coins, SpaceOwoc1, Fuel, KomoraHiber, Citizens,
              NasionaRosliny1, NasionaRosliny2, NasionaRosliny3, None, Mieso, Burger, Gold, Zupa, Uranium, Weapon,
              BuildingTokens, Potato, NasionaRosliny4, LifeShot, SpaceOwoc2, SpaceOwoc3, SpaceOwoc4)
DESCRIBE_ENUM(Zasoby::ZasobyType, Currency, Item, Population)

namespace {

// The order must follow the numbers of ItemType. A missing name at the end would still compile and
// leave an empty entry.
const std::string Names[Zasoby::ItemTypeCount] = {
    "Empty", "MetalJunk", "Wood", "Ruda", "Gems", "Water", "Coins", "SpaceOwoc1", "Fuel", "KomoraHiber", "Citizens",
    "NasionaRosliny1", "NasionaRosliny2", "NasionaRosliny3", "None", "Mieso", "Burger", "Gold", "Zupa", "Uranium", "Weapon",
    "BuildingTokens", "Potato", "NasionaRosliny4", "LifeShot", "SpaceOwoc2", "SpaceOwoc3", "SpaceOwoc4"};

}

const std::string& Zasoby::NameOf(ItemType type) {
    // Static, because the function returns a reference that has to outlive the call.
    static const std::string Unknown;
    return type >= 0 && type < ItemTypeCount ? Names[type] : Unknown;
}

bool Zasoby::IsSeed(ItemType type) { return type == NasionaRosliny1 || type == NasionaRosliny2 || type == NasionaRosliny3 || type == NasionaRosliny4; }

// The match is exact, including case. On false, type keeps the value the caller gave it.
bool Zasoby::TryParse(std::string_view name, ItemType& type) {
    for (int i = 0; i < ItemTypeCount; ++i) {
        if (Names[i] != name) continue;
        type = static_cast<ItemType>(i);
        return true;
    }
    return false;
}
