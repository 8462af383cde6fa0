#pragma once

#include <string>
#include <vector>

#include "engine/data/Map.h"
#include "engine/data/Shared.h"
#include "engine/object/Asset.h"
#include "game/common/goods/Zasoby.h"

class Sprite;

// Anything shown with an icon.
struct IkonData {
    std::string name;         // also the term of its display name
    Ref<Sprite> icon;
    float SkalaIkonki = 1;    // icon scale
    float Waga = 0.01f;       // weight of one unit
    int Cena = 3;             // price of one unit
};

struct ZasobData : IkonData {
    Zasoby::ZasobyType ZasobType = Zasoby::Currency;
    Zasoby::ItemType ItemTyp = Zasoby::Empty;

    ZasobData() = default;
    ZasobData(Zasoby::ZasobyType kind, Zasoby::ItemType type, std::string name, float iconScale, float weight, int price);
};

// One record for each resource type: what it is called, looks like, weighs and costs.
class Bibl_AllZasoby : public Asset {
public:
    std::vector<Shared<ZasobData>> AllItemsTypeList;   // authored, in display order
    Map<Zasoby::ItemType, Shared<ZasobData>> AllItems, CurrencyItems, ItemsDict, PopulationDict;

    void Inicialize();   // rebuilds the maps
    Shared<ZasobData> GetZasobyData(Zasoby::ItemType type);   // absent and an error for an unknown type
    Ref<Sprite> GetCurrencyIcon(Zasoby::ItemType type);
    std::string GetItemName(Zasoby::ItemType type);
};
