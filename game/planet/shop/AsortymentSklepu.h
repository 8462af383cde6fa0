#pragma once

#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Object.h"
#include "game/common/goods/Zasoby.h"

class IShelf;

// The shop on the captain's own planet, as till, shelves, banners and customers see it: one asset that all of them share.
class AsortymentSklepu : public Asset {
public:
    Ref<Object> KlientPrefab;                                // template of a customer
    std::vector<Ref<Object>> Banery;                         // those that stand
    Ref<Object> SpamPozKlienci, Wejscie, Kasa;               // where customers appear, come in, and queue
    Ref<Object> MonetyLecaDoTegoObiektu;                     // where their coins fly
    std::vector<Ref<IShelf>> Asortyment;                     // the shelves, and their objects in the same order
    std::vector<Ref<Object>> PulkiObj;
    std::vector<Ref<Object>> KlienciWKolejce;                // the first one is served next
    int Tip = 0;                                             // coins that each customer leaves besides
    Ref<Object> KlientPrzyKasie;                             // is served in this very moment

    void Initialize();                                       // another till: no shelves, nobody waits
    void AddPulkeSklepowoa(Ref<IShelf> item, Ref<Object> Obiekt);
    void UsunPulke(const Ref<Object>& Obiekt);
    std::vector<Zasoby::ItemType> GetAsortyment() const;     // one entry for each shelf
    std::vector<size_t> PolkiZ(const std::vector<Zasoby::ItemType>& types, bool withGoods) const;   // shelves for one of them

    void AddToKolejka(const Ref<Object>& klient);
    void OdejmijZKolejki(const Ref<Object>& klient);
    void Obsluzony();                                        // the first one pays and may go
    void Zniknal(const Ref<Object>& klient);                 // he is gone, wherever he was: nobody waits for him
};
