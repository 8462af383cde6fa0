/*
 * Sorts the authored resource records into maps by type and answers lookups of records, icons and
 * names from them. Once AllItems is filled it is not compared with the list again, so a changed
 * list needs another Inicialize.
 */
#include "game/common/goods/Bibl_AllZasoby.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"

DESCRIBE(IkonData, name, icon, SkalaIkonki, Waga, Cena)
DESCRIBE_FROM(ZasobData, IkonData, ZasobType, ItemTyp)
DESCRIBE(Bibl_AllZasoby, AllItemsTypeList, Inicialize)

ZasobData::ZasobData(Zasoby::ZasobyType kind, Zasoby::ItemType type, std::string name, float iconScale, float weight, int price)
    : IkonData{std::move(name), nullptr, iconScale, weight, price}, ZasobType(kind), ItemTyp(type) {}

void Bibl_AllZasoby::Inicialize() {
    // Emptied first, or types dropped from the list would linger. If two records share a type, the
    // later one wins.
    AllItems = CurrencyItems = ItemsDict = PopulationDict = {};
    for (const Shared<ZasobData>& record : AllItemsTypeList) {
        AllItems[record->ItemTyp] = record;
        Map<Zasoby::ItemType, Shared<ZasobData>>& kind = record->ZasobType == Zasoby::Currency ? CurrencyItems
                                                         : record->ZasobType == Zasoby::Item   ? ItemsDict
                                                                                               : PopulationDict;
        kind[record->ItemTyp] = record;
    }
}

Shared<ZasobData> Bibl_AllZasoby::GetZasobyData(Zasoby::ItemType type) {
    // A lookup before Inicialize fills AllItems alone; the three maps by kind stay empty until
    // Inicialize runs.
    if (AllItems.Empty()) {
        for (const Shared<ZasobData>& record : AllItemsTypeList) AllItems[record->ItemTyp] = record;
    }
    if (const Shared<ZasobData>* found = AllItems.Find(type)) return *found;
    Log::Error("Nie ma takiego zasobu w slowniku", this);
    return {};
}

Ref<Sprite> Bibl_AllZasoby::GetCurrencyIcon(Zasoby::ItemType type) {
    Shared<ZasobData> record = GetZasobyData(type);
    return record ? record->icon : nullptr;
}

std::string Bibl_AllZasoby::GetItemName(Zasoby::ItemType type) {
    Shared<ZasobData> record = GetZasobyData(type);
    // Without a record the type's own name stands in, after GetZasobyData has logged the error.
    return record ? record->name : Zasoby::NameOf(type);
}
