/*
 * Draws what a customer wants each time he is enabled, and tells the shop when he is disabled. The
 * list has to be drawn before the windows are made, since they are built from it.
 */
#include "game/planet/shop/customers/Klient.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/planet/shop/customers/KlientNotyfikacje.h"

DESCRIBE(Klient, asortymentSklepu, klientNotyfikacje)

void Klient::OnEnable() {
    UstalamListeZakupow();
    klientNotyfikacje->SpamujOknaTegoCoPotrzebuje();
}

void Klient::OnDisable() { asortymentSklepu->Zniknal(object); }

void Klient::UstalamListeZakupow() {
    // Range leaves out its upper end, hence the + 1. With even draws a second kind comes in 2 of 3
    // cases, a third in 2 of 9.
    constexpr int MostKinds = 3, MostOfAKind = 5;
    listaZakupow.clear();
    std::vector<Zasoby::ItemType> offered = asortymentSklepu->GetAsortyment();
    // The number of kinds is drawn anew before each: three are rare.
    for (int kinds = 0; !offered.empty() && kinds < Random::Range(1, MostKinds + 1); ++kinds) {
        const auto kind = offered.begin() + Random::Range(0, static_cast<int>(offered.size()));
        listaZakupow.insert(listaZakupow.end(), static_cast<size_t>(Random::Range(1, MostOfAKind + 1)), *kind);
        // Without this the same kind could be drawn twice.
        offered.erase(kind);
    }
    ListZakopowTemp = listaZakupow;
}

bool Klient::CzyTakiItemMamWLiscieZakupow(Zasoby::ItemType item) const { return std::ranges::count(ListZakopowTemp, item) > 0; }
