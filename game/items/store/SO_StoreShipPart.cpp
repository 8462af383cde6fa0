#include "game/items/store/SO_StoreShipPart.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "game/items/store/MyResources.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/planet/placed/OB_ObiektyZespamowane.h"
#include "game/save/DataCr.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE_FROM(SO_StoreShipPart, SO_StoreItem, PriceSet_Podstawowa, priceDoOdblokowania, DodatkowaCenaDoPrzemnazania, JesliWiecejObjNaScenieTo,
              DodatkowaCenaDoPrzemnazania2, DodatkowaRudaZaEgzemplarz, DostepnyOdLeelu, MaxIleMozeBycNaStatku, PierwszyEgzemplarzZaDarmo, OB_ObiektyZespamowane,
              JakaCzesciaJestem, worksFor)

int SO_StoreShipPart::Standing() const { return OB_ObiektyZespamowane ? OB_ObiektyZespamowane->IleTakichJest(ItemName()) : 0; }

bool SO_StoreShipPart::OnlyLeadsOn() const {
    using enum ShipRooms::RodzajCzesciStatku;
    return JakaCzesciaJestem == KorytarzPoziomy || JakaCzesciaJestem == KorytarzPionowy;
}

bool SO_StoreShipPart::WouldStayEmpty() const {
    const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
    if (JakaCzesciaJestem != ShipRooms::RodzajCzesciStatku::KomoraHibernacji || !stock) return false;
    return (Standing() > 0 && KomoraHibernacyjna::OneIsFreeSoon()) || !stock->CzyMamToWZasobach(Zasoby::KomoraHiber, 1);
}

// Whatever a ship can't do without has a term that says why.
std::string SO_StoreShipPart::Need() const {
    using enum ShipRooms::RodzajCzesciStatku;
    const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
    const std::string reason = "Need_" + ItemName();
    if (!stock || !Language::Has(reason) || WouldStayEmpty() || !IsProductUsed()) return "";
    const int enough = JakaCzesciaJestem == Sypialnia ? stock->MyResoOnShip->GetItemsAmmount(Zasoby::Citizens) : JakaCzesciaJestem == KomoraHibernacji ? MaxIleMozeBycNaStatku : 1;
    return Standing() < enough ? Format(Language::Text(reason), {enough, Standing()}) : "";
}

// Who finds no free bed sleeps on the floor.
bool SO_StoreShipPart::IsUrgent() const { return !Need().empty() && (JakaCzesciaJestem != ShipRooms::RodzajCzesciStatku::Sypialnia || Standing() == 0); }

std::string SO_StoreShipPart::Purpose() const {
    const std::string offer = "Offer_" + ItemName();   // for rooms whose use one can't know yet
    if (WouldStayEmpty()) {
        const bool somebody = KomoraHibernacyjna::SomebodySleeps() || ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::KomoraHiber, 1);
        return Language::Text(somebody ? "ThawsAlready" : "NobodyToAwaken");
    }
    if (const std::string reason = Need(); !reason.empty()) return reason;
    const std::string purpose = Language::Text(Language::Has(offer) ? offer : "_" + ItemName() + "_Opis");
    return IsProductUsed() ? purpose : purpose + " " + Language::Text("OtherRoomMissing");
}

void SO_StoreShipPart::UpdateCene() {
    int standing = Standing();
    priceData = {};
    ToCoMam.clear();
    if (PierwszyEgzemplarzZaDarmo && standing == 0) return;
    std::vector<ZasobyInfo>& price = priceData.ItemsList;
    price = PriceSet_Podstawowa.ItemsList;

    int second = std::clamp(DodatkowaCenaDoPrzemnazania2.ilosc * (standing - JesliWiecejObjNaScenieTo + 1), 0, MaxIleMozeBycNaStatku);
    if (DodatkowaCenaDoPrzemnazania2.Type == Zasoby::BuildingTokens) second = std::min(second, 1);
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
    for (const ZasobyInfo& one : price) ToCoMam.emplace_back(one.Type, ZasobyNaStatku::instance->IleTegoMamWZasobach(one.Type));
}

static bool HasToken(const PriceData& price) { return std::ranges::count(price.ItemsList, Zasoby::BuildingTokens, &ZasobyInfo::Type) > 0; }

bool SO_StoreShipPart::TakesToken() const { return HasToken(priceData); }

int SO_StoreShipPart::FirstZoneForTokens() {
    const auto takes = [](const KompZestawStoreI& one) { return HasToken(static_cast<const SO_StoreShipPart&>(*one.StoreItem).PriceSet_Podstawowa); };
    return std::ranges::find_if(Assets::Find<ZestawStoreItemsow>("Ship/Parts")->Zestaw, takes)->OdKtoregoLewelu;
}

static bool ShipHolds(const std::vector<ZasobyInfo>& price) {
    return std::ranges::all_of(price, [](const ZasobyInfo& one) { return ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(one.Type, one.ilosc); });
}

bool SO_StoreShipPart::CzyMogeToKupicB() const { return ShipHolds(priceData.ItemsList) && priceData.HasRooms(); }

bool SO_StoreShipPart::CzyMogeOdblokowacTaCzescStatku() const {
    return ShipHolds(priceDoOdblokowania.ItemsList) && priceDoOdblokowania.HasRooms() && DataCr::instance->InstDataKlas->Level >= DostepnyOdLeelu;
}
