/*
 * Checks a price against the captain's purse and the ship's rooms, and shows an item's icon.
 * CzyMnieStac stores the answer in a flag, which is only as fresh as its last call.
 */
#include "game/items/store/SO_StoreItem.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Picture.h"
#include "game/interface/IconFitting.h"

DESCRIBE(ShipRoomInfo, Type, ilosc)
DESCRIBE(PriceData, ItemsList, JakiePokojeMuszeMiec, shipRooms)
DESCRIBE(SO_StoreItem, SprajtIkonka, Ikonka, GameObjectIkonka, iconGO, priceData, ToCoMam, czyMnieStac, OdblkowanyNaStart, Odblkowany, Do_Odblokowania,
         NiePkazujEfektuOdblokowania, NieMogeJuzIchBudowac)

bool PriceData::HasRooms() const {
    // With no rooms wanted this is true and shipRooms is not touched; otherwise shipRooms must be
    // set.
    return std::ranges::all_of(JakiePokojeMuszeMiec, [this](const ShipRoomInfo& wanted) { return shipRooms->PodajLicznePoRodzaju(wanted.Type) >= wanted.ilosc; });
}

bool PriceData::CheckIfICanBuy() const {
    const Ref<MojeZasoby>& purse = MojeZasoby::instance;
    // Without a purse even an empty price is refused.
    return HasRooms() && purse && std::ranges::all_of(ItemsList, [&](const ZasobyInfo& one) { return purse->myResources->CzyMamToWZasobach(one.Type, one.ilosc); });
}

bool PriceData::CzyTakiItemJestWItemList(Zasoby::ItemType type) const {
    return std::ranges::any_of(ItemsList, [type](const ZasobyInfo& one) { return one.Type == type; });
}

// "Ship/Parts/Gun" gives "Gun". Without a slash, rfind returns npos, and npos + 1 wraps to 0, so
// the whole name is kept.
std::string SO_StoreItem::ItemName() const { return name.substr(name.rfind('/') + 1); }

void SO_StoreItem::CzyMnieStac() {
    czyMnieStac = priceData.CheckIfICanBuy();
    Log::Message(std::string("CzyMnieStac: ") + (czyMnieStac ? "True" : "False"));
}

void SO_StoreItem::ShowIcon(const Ref<Picture>& place) const {
    ::ShowIcon(place, SprajtIkonka ? Ikonka : nullptr, GameObjectIkonka ? iconGO : nullptr);
}
