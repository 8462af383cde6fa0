#pragma once

#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/items/loot/Collect.h"

// Sows the beds around itself with the ship's seeds, and brings what is ripe into its stock.
class Gardener : public Component, public ITakeZasoby, public IUsun {
public:
    float Reach = 16;                                     // world units
    void Work();                                          // picks a fruit, or else sows

    void WysylamZasoby(int, Zasoby::ItemType) override {}
    void TakeZasoby(int ilosc, Zasoby::ItemType typ, ::SposobPrzenoszenia sposobPrzenoszenia) override;
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}
    void OnEnable() { CallLater("Work", 2, 1); }
    void OnDisable() { CancelCalls(); }
};
