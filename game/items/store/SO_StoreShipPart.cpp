/*
 * Works out what the next copy of a ship part costs, and whether the ship can pay for it or unlock
 * it. UpdateCene rebuilds the price from the basic one and surcharges that grow with the number
 * standing; CzyMogeToKupicB reads that result, so the update has to come first. Payment is checked
 * against the ship's stores here, not the captain's purse.
 */
#include "game/items/store/SO_StoreShipPart.h"

#include <algorithm>
#include <limits>

#include "engine/object/Describe.h"
#include "game/items/store/MyResources.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE_FROM(SO_StoreShipPart, SO_StoreItem, PriceSet_Podstawowa, priceDoOdblokowania, DodatkowaCenaDoPrzemnazania, JesliWiecejObjNaScenieTo,
              DodatkowaCenaDoPrzemnazania2, DodatkowaRudaZaEgzemplarz, DostepnyOdLeelu, MaxIleMozeBycNaStatku, PierwszyEgzemplarzZaDarmo, OB_ObiektyZespamowane,
              JakaCzesciaJestem)

int SO_StoreShipPart::Standing() const { return OB_ObiektyZespamowane ? OB_ObiektyZespamowane->IleTakichJest(ItemName()) : 0; }

void SO_StoreShipPart::UpdateCene() {
    int standing = Standing();
    priceData = {};
    ToCoMam.clear();
    // The first copy is free: the price stays empty, and ShipHolds accepts an empty price.
    if (PierwszyEgzemplarzZaDarmo && standing == 0) return;
    std::vector<ZasobyInfo>& price = priceData.ItemsList;
    price = PriceSet_Podstawowa.ItemsList;

    // This surcharge begins when the number standing reaches the threshold. With 2 per copy and a
    // threshold of 3, 2 standing give 0, 3 give 2 and 4 give 4, up to the cap, which must not be
    // negative.
    int second = std::clamp(DodatkowaCenaDoPrzemnazania2.ilosc * (standing - JesliWiecejObjNaScenieTo + 1), 0, MaxIleMozeBycNaStatku);
    if (DodatkowaCenaDoPrzemnazania2.Type == Zasoby::BuildingTokens) second = std::min(second, 1);
    // Adds to the entry of the same type if the price has one, so a surcharge does not make a
    // second entry. A zero amount makes none at all.
    auto add = [&price](Zasoby::ItemType type, int amount) {
        if (amount == 0) return;
        auto entry = std::ranges::find(price, type, &ZasobyInfo::Type);
        if (entry == price.end()) price.emplace_back(type, amount);
        else entry->ilosc += amount;
    };
    add(DodatkowaCenaDoPrzemnazania.Type, DodatkowaCenaDoPrzemnazania.ilosc * standing);
    add(DodatkowaCenaDoPrzemnazania2.Type, second);
    add(Zasoby::Ruda, DodatkowaRudaZaEgzemplarz * standing);
    if (!ZasobyNaStatku::instance) return;
    // One entry for each of the price, in the same order; without the ship's stores the list stays
    // empty.
    for (const ZasobyInfo& one : price) ToCoMam.emplace_back(one.Type, ZasobyNaStatku::instance->IleTegoMamWZasobach(one.Type));
}

static bool HasToken(const PriceData& price) { return std::ranges::count(price.ItemsList, Zasoby::BuildingTokens, &ZasobyInfo::Type) > 0; }

int SO_StoreShipPart::FirstZoneForTokens() {
    int first = std::numeric_limits<int>::max();
    for (const KompZestawStoreI& one : Assets::Find<ZestawStoreItemsow>("Ship/Parts")->Zestaw) {
        // The cast is unchecked, so the set may hold nothing but ship parts. If none costs a
        // token, the result stays at the largest int, an area that is not reached.
        if (HasToken(static_cast<const SO_StoreShipPart&>(*one.StoreItem).PriceSet_Podstawowa)) first = std::min(first, one.OdKtoregoLewelu);
    }
    return first;
}

static bool ShipHolds(const std::vector<ZasobyInfo>& price) {
    // An empty price passes even without the ship's stores, as there is no entry to ask about.
    return std::ranges::all_of(price, [](const ZasobyInfo& one) { return ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(one.Type, one.ilosc); });
}

bool SO_StoreShipPart::CzyMogeToKupicB() const { return ShipHolds(priceData.ItemsList) && priceData.HasRooms(); }

bool SO_StoreShipPart::CzyMogeOdblokowacTaCzescStatku() const {
    // Uses the price for unlocking, not the current one, and a level equal to DostepnyOdLeelu is
    // enough.
    return ShipHolds(priceDoOdblokowania.ItemsList) && priceDoOdblokowania.HasRooms() && DataCr::instance->InstDataKlas->Level >= DostepnyOdLeelu;
}
