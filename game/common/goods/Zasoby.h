#pragma once

#include "engine/object/Component.h"

// The kinds of resources. Saved games hold these numbers and names: neither may change.
class Zasoby : public Component {
public:
    enum ItemType : int {
        Empty = 0, MetalJunk = 1, Wood = 2,
        Ruda = 3,             // ore
        Gems = 4, Water = 5, Coins = 6, SpaceOwoc1 = 7 /* fruit */, Fuel = 8,
        KomoraHiber = 9,      // hibernation pod
        Citizens = 10, NasionaRosliny1 = 11 /* seeds */, NasionaRosliny2 = 12, NasionaRosliny3 = 13,
        None = 14,            // a button without a currency
        Mieso = 15,           // meat
        Burger = 16, Gold = 17, Zupa = 18 /* soup */, Uranium = 19, Weapon = 20, BuildingTokens = 21, Potato = 22,
        NasionaRosliny4 = 23, LifeShot = 24, SpaceOwoc2 = 25, SpaceOwoc3 = 26, SpaceOwoc4 = 27
    };
    static constexpr int ItemTypeCount = 28;

    enum ZasobyType : int { Currency = 0, Item = 1, Population = 2 };
    enum class PopulationType : int { Citizens = 0 };

    static const std::string& NameOf(ItemType type);                        // "Ruda"; keys of saved amounts
    static bool IsSeed(ItemType type);
    static bool TryParse(std::string_view name, ItemType& type);
};
