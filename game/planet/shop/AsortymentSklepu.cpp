/*
 * Keeps the shelves on offer and the customers who wait to pay, and turns a basket into coins.
 * Shelves and their objects lie in two parallel lists, so both change together at the same index.
 * A customer joins the queue once; Obsluzony charges the front one, and Zniknal takes one out of
 * the till's queue and the queues of the shelves. Both raise PopchnijKolejke after he has left the
 * line.
 */
#include "game/planet/shop/AsortymentSklepu.h"

#include <algorithm>
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/items/store/MyResources.h"
#include "game/planet/shop/customers/KoszykKlienta.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/stores/IShelf.h"
#include "game/ship/stores/ObjQueueManager.h"

DESCRIBE(AsortymentSklepu, KlientPrefab)

void AsortymentSklepu::Initialize() {
    Asortyment.clear();
    PulkiObj.clear();
    KlienciWKolejce.clear();
}

// --- Shelves

void AsortymentSklepu::AddPulkeSklepowoa(Ref<IShelf> item, Ref<Object> Obiekt) {
    // Adding the same object again replaces its old entry, so repeated registration leaves a
    // single pair.
    UsunPulke(Obiekt);
    Asortyment.push_back(std::move(item));
    PulkiObj.push_back(std::move(Obiekt));
}

void AsortymentSklepu::UsunPulke(const Ref<Object>& Obiekt) {
    // Runs backwards, so that an erase shifts only entries already looked at. Pairs whose object
    // is gone are swept out too, whatever was asked for.
    for (size_t i = PulkiObj.size(); i-- > 0;) {
        if (PulkiObj[i] && PulkiObj[i] != Obiekt) continue;
        PulkiObj.erase(PulkiObj.begin() + static_cast<std::ptrdiff_t>(i));
        Asortyment.erase(Asortyment.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

std::vector<Zasoby::ItemType> AsortymentSklepu::GetAsortyment() const {
    std::vector<Zasoby::ItemType> types;
    for (const Ref<IShelf>& shelf : Asortyment) {
        if (shelf) types.push_back(shelf->itemType());
    }
    return types;
}

std::vector<size_t> AsortymentSklepu::PolkiZ(const std::vector<Zasoby::ItemType>& types, bool withGoods) const {
    std::vector<size_t> found;
    for (size_t i = 0; i < Asortyment.size(); ++i) {
        // The result holds indexes into Asortyment and PulkiObj. They hold only until a shelf is
        // added or removed, as UsunPulke shifts those behind it.
        const Ref<IShelf>& shelf = Asortyment[i];
        if (shelf && PulkiObj[i] && std::ranges::count(types, shelf->itemType()) > 0 && (!withGoods || shelf->CzyMamTowar())) found.push_back(i);
    }
    return found;
}

// --- The queue

void AsortymentSklepu::AddToKolejka(const Ref<Object>& klient) {
    if (std::ranges::count(KlienciWKolejce, klient) == 0) KlienciWKolejce.push_back(klient);
}

void AsortymentSklepu::OdejmijZKolejki(const Ref<Object>& klient) { std::erase(KlienciWKolejce, klient); }

void AsortymentSklepu::Obsluzony() {
    std::erase_if(KlienciWKolejce, [](const Ref<Object>& one) { return !one; });
    if (KlienciWKolejce.empty()) return;
    // A copy, not a reference: the queue entry is erased below, while the customer is still needed
    // for the events.
    const Ref<Object> customer = KlientPrzyKasie = KlienciWKolejce.front();
    Ref<MyResources> purse = MojeZasoby::instance->myResources;
    int price = 0;
    // The exchange empties the basket as it is priced, so the same goods can't be charged twice.
    for (Zasoby::ItemType item : std::exchange(customer->Get<KoszykKlienta>()->ProduktyWKoszyku, {})) price += purse->GetCenaItemsu(item);
    // Goods for 4 and 6 with a Tip of 3 make 13; an empty basket stays at 0 and leaves no tip.
    if (price > 0) price += Tip;
    Log::Message("Cena: " + std::to_string(price));
    // Booked at once, so that no coin is lost on its way; the counter follows the coins.
    purse->SetItems(Zasoby::Coins, purse->GetItemsAmmount(Zasoby::Coins) + price);
    ZasobyEmiter::instance->SpamujZasony(customer->Position(), Zasoby::Coins, MonetyLecaDoTegoObiektu, SposobPrzenoszenia::Niewidoczny, price, 0.3f, true, {0, 1}, [purse](int coins) {
        Actions::ChangedItemsIlosc.Raise(purse, Zasoby::Coins);
        purse->KomunikatODodaniu(Zasoby::Coins, coins);
    }, {}, true);
    // He leaves before the events go out, so listeners see the queue without him, while
    // KlientPrzyKasie still names him.
    OdejmijZKolejki(customer);
    Actions::KlientObsluzony.Raise(customer);
    Actions::PopchnijKolejke.Raise(customer);
    KlientPrzyKasie = nullptr;
    if (price > 0 && DataCr::instance && !DataCr::instance->LoadBool(SavedKeys::FirstSale)) DataCr::instance->SaveBool(SavedKeys::FirstSale, true);
}

void AsortymentSklepu::Zniknal(const Ref<Object>& klient) {
    for (const Ref<IShelf>& shelf : Asortyment) {
        Ref<ObjQueueManager> queue = shelf ? shelf->ObjQueueManagerGet() : nullptr;
        if (!queue) continue;
        queue->UnregisterClient(klient);
        queue->KonczObslugiwanieTegoKlienta(klient);
    }
    // Only a customer who stood in the till's queue leaves a gap there, so otherwise nobody is
    // told to move up.
    if (std::erase(KlienciWKolejce, klient) > 0) Actions::PopchnijKolejke.Raise(klient);
}
