#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "game/save/records/CharacterEquipData.h"

class Perk;
class SO_Equipment_Item;

// All that the captain can buy for himself, and what of it he takes along. One asset, Captain/Equipment.
class SO_CharacterEquipment : public Asset {
public:
    static constexpr size_t MostGadgets = 3, MostCompanions = 3;

    std::vector<Ref<SO_Equipment_Item>> Items;       // in the order of the window

    Ref<SO_Equipment_Item> GetEquipmentItem(const std::string& name) const;         // may be none
    std::vector<Ref<SO_Equipment_Item>> Equipped(TypEkwipunku slot) const;          // in the order of the slots
    bool MaWolnySlot(const SO_Equipment_Item& item) const;                          // or takes another one's place
    bool EquipItem(SO_Equipment_Item& item);                                  // false: all slots are taken
    void UnequipItem(SO_Equipment_Item& item);
    bool Buy(SO_Equipment_Item& item);                                              // a pack, from his purse; false: he can't pay
    std::vector<Ref<Perk>> ZabierzNaWyprawe();                                      // a trip begins: what his companions and power-ups do on it
    void TakeBack(const Perk& perk);                                                // the trip broke off: a power-up that it took is there again
    void LoadEquipments();                                                          // he always has a main weapon

    // What he has, and what of it he takes along, to and from the saved game under names with this ending.
    void Save(const std::string& ending) const;
    void Load(const std::string& ending);

private:
    void TakeOff(SO_Equipment_Item& item);                                          // tells nobody: another one may take its place
};
