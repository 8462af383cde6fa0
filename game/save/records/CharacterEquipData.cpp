/*
 * Describes the equipment records to the engine and finds a worn item by its slot.
 */
#include "game/save/records/CharacterEquipData.h"

#include "engine/object/Describe.h"

DESCRIBE_ENUM(TypEkwipunku, None, BronGlowna, BronExtra, PowerUp, Gadzet, Gadzet1, Gadzet2, Gadzets, Pomocnik)
DESCRIBE(EqipDataItem, name, typEkwipunku)
DESCRIBE(CharacterEquipData, EqipDataItemsList, Gadzets, Pomocnicy)

EqipDataItem* CharacterEquipData::GetEkwipunekFromEqipDataItemsList_ByType(TypEkwipunku slot) const {
    for (EqipDataItem& item : EqipDataItemsList) {
        // The first match wins, and the pointer leads into the list itself.
        if (item.typEkwipunku == slot) return &item;
    }
    return nullptr;
}
