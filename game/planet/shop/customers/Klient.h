#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class AsortymentSklepu;
class KlientNotyfikacje;

// A customer of the shop. Each time he comes he wants something else, out of what its shelves are made for.
class Klient : public Component {
public:
    Ref<AsortymentSklepu> asortymentSklepu;
    std::vector<Zasoby::ItemType> listaZakupow;      // an entry for each piece
    std::vector<Zasoby::ItemType> ListZakopowTemp;   // what he still lacks
    Ref<KlientNotyfikacje> klientNotyfikacje;        // beside it

    void UstalamListeZakupow();
    bool CzyTakiItemMamWLiscieZakupow(Zasoby::ItemType item) const;

    void OnEnable();
    void OnDisable();
};
