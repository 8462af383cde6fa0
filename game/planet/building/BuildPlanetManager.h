#pragma once

#include <optional>
#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"

class AudioEvent_;
class MyPlaceManager;
class SO_StoreItem;

// Lets the captain set up on a planet what he bought in the shop, or what a building site offers. Two buttons hang below
// its picture: build, and call it off.
class BuildPlanetManager : public Component, public IInteractable {
public:
    static inline Ref<BuildPlanetManager> instance;

    Ref<MyPlaceManager> myPlacmentState;
    Ref<AudioEvent_> ErrorSound;
    Ref<SO_StoreItem> Wybrany;              // what is being built

    // It begins above the captain, or at the given place. There it may be fixed: then it is built at once.
    void WlaczBudowanieObiektu(Ref<SO_StoreItem> So, bool CzyBudowanieZeSklepu, bool NiePozwalajNaPrzesuwanie, bool BudujNaPozPlayera, std::optional<Vector3> PozBudowania);

    std::optional<ButtonSets> ButtonSetsT() override;
    bool CanInteract(float) override { return true; }
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override {}

    bool FromShop() const { return BudowanieZeSklepu; }   // what is or was last placed
    static bool TakesCancelKey();           // back calls it off: it doesn't pause the game, too
    void OnCreate() { instance = this; }
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void Poruszam(Vector3 position);
    void CzyMogeBudowac(bool CzyMogePostawic);
    void BudujNatychmiastOpoznienie();
    void Wejscie();
    void PostawBudynek(bool CheckCanIPlace);
    void StartPlacing();
    Routine StepAside();
    void AnulujBtn();
    void Wyjscie();

    bool BudowanieZeSklepu = false;         // it costs, and he may build several
    bool CzyMogeTemp = false;               // what the buttons say
    bool building = false;
    int calledOff = -1;                     // the frame in which he did so
};
