#pragma once

#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/interaction/IInteractable.h"
#include "game/items/loot/Collect.h"

class Roslina;

// A plant's call for water: while the captain stands near, it flows to it out of the ship's stock.
class ChceWodyWzywacz : public Component, public IInteractable, public ITakeZasoby {
public:
    static constexpr float Reach = 5, Hint = 25;          // world units

    Ref<Roslina> RoslinaZesp;
    Ref<Object> WlaczGdyNieMaWody;                        // shows him the way while he comes nearer
    int IleWodyPotrzebuje = 0, KropleKtoreLecaDoMnie = 0; // units: still to be poured, on their way

    void Wolaj(int water);                                // it wants so much

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float Dyst) override;
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override;
    void WysylamZasoby(int ilosc, Zasoby::ItemType) override { KropleKtoreLecaDoMnie += ilosc; }
    void TakeZasoby(int ilosc, Zasoby::ItemType typ, ::SposobPrzenoszenia sposobPrzenoszenia) override;

    void Podlewanie();                                    // a drop
    void OnDisable() { OnUnfocused(); }

private:
    Ref<Object> ObiektPlayerT;
};

// Waters all plants around itself, in the captain's place.
class Sprinkler : public Component, public IUsun {
public:
    float Reach = 16;                                     // world units
    void Water();
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}
    void OnEnable() { CallLater("Water", 1, 1); }
    void OnDisable() { CancelCalls(); }
};
