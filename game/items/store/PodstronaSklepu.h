#pragma once

#include <vector>

#include "engine/object/Asset.h"

class SO_StoreItem;
class Sprite;

// A page of a shop: items of one kind, in the order in which they are shown.
class PodstronaSklepu : public Asset {
public:
    enum class Kategorie { Budynki, Ogrod, Guns, Handel };   // buildings, garden, guns, trade

    Ref<Sprite> Ikonka;                              // of its kind
    Kategorie kategoria = Kategorie::Budynki;
    std::vector<Ref<SO_StoreItem>> StoreItems;
};

class Bibl_PodstronSklepu : public Asset {
public:
    std::vector<Ref<PodstronaSklepu>> PodstronySklepu;
};

struct KompZestawStoreI {
    Ref<SO_StoreItem> StoreItem;
    int OdKtoregoLewelu = 0;                         // the area from which it is offered
};

// Items that come one after the other, area by area.
class ZestawStoreItemsow : public Asset {
public:
    std::vector<KompZestawStoreI> Zestaw;
};
