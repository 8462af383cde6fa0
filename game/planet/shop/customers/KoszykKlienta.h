#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/items/store/Zasoby.h"

class KlientNotyfikacje;

// What a customer took off the shelves, stacked where everybody sees it.
class KoszykKlienta : public Component {
public:
    std::vector<Zasoby::ItemType> ProduktyWKoszyku;   // an entry for each piece
    Ref<KlientNotyfikacje> klientNotyfikacje;         // beside it
    Ref<Object> Kontener;                             // the stack stands here
    Ref<Object> PrefabSprajt;                         // template of a piece

    void WzialemTowarZPulki(Zasoby::ItemType Typ);    // it is in ProduktyWKoszyku already

    void OnDisable();

private:
    void SpamujWkoszyuIkonke(Zasoby::ItemType Typ);
    std::vector<Ref<Object>> ZespWKoszykuIkonki;
};
