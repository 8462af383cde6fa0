#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "game/items/store/MyResources.h"
#include "game/ship/layout/ShipRooms.h"

class Picture;
class Sprite;

// So many rooms of a kind.
struct ShipRoomInfo {
    ShipRooms::RodzajCzesciStatku Type = ShipRooms::RodzajCzesciStatku::None;
    int ilosc = 0;
};

// What something costs, and which rooms the ship must have for it.
struct PriceData {
    std::vector<ZasobyInfo> ItemsList;
    std::vector<ShipRoomInfo> JakiePokojeMuszeMiec;
    Ref<ShipRooms> shipRooms;               // counts the rooms

    bool CheckIfICanBuy() const;            // from the captain's purse
    bool HasRooms() const;
    bool CzyTakiItemJestWItemList(Zasoby::ItemType type) const;
};

// Anything that can be bought or built. Its flags are kept up to date by the store that sells it.
class SO_StoreItem : public Asset {
public:
    bool SprajtIkonka = true;               // shown as the picture
    Ref<Sprite> Ikonka;
    bool GameObjectIkonka = false;          // shown as the thing itself
    Ref<Object> iconGO;                     // its template
    PriceData priceData;                    // now
    std::vector<ZasobyInfo> ToCoMam;        // what there is of each entry of the price
    bool czyMnieStac = false;               // it can be paid now
    bool OdblkowanyNaStart = false, Odblkowany = false, Do_Odblokowania = false;   // unlocked: from the start, now, just now
    bool NiePkazujEfektuOdblokowania = false;   // nobody is told when it is
    bool NieMogeJuzIchBudowac = false;      // there are as many as there may be

    std::string ItemName() const;           // the last part of its path: that of the template, and of what is saved about it
    void CzyMnieStac();                     // asks the captain's purse
    void ShowIcon(const Ref<Picture>& place) const;   // there, as large as fits
};
