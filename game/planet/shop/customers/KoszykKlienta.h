#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "game/common/goods/Zasoby.h"

class KlientNotyfikacje;

// What a customer took off the shelves, stacked where everybody sees it. Until he pays it is the captain's, who gets it back
// when the customer goes without that: because the captain leaves, or ends the game.
class KoszykKlienta : public Component, public Listed<KoszykKlienta> {
public:
    std::vector<Zasoby::ItemType> ProduktyWKoszyku;   // an entry for each piece; none once he has paid
    Ref<KlientNotyfikacje> klientNotyfikacje;         // beside it
    Ref<Object> Kontener;                             // the stack stands here
    Ref<Object> PrefabSprajt;                         // template of a piece

    void WzialemTowarZPulki(Zasoby::ItemType Typ);    // it is in ProduktyWKoszyku already

    static int Unpaid(Zasoby::ItemType type);         // in all baskets

    void OnDisable();

private:
    void SpamujWkoszyuIkonke(Zasoby::ItemType Typ);
    std::vector<Ref<Object>> ZespWKoszykuIkonki;
};
