#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/IUsun.h"
#include "game/interaction/IInteractable.h"

class AsortymentSklepu;
class Pulki;

// A shelf that customers take from: its main type is what the shop offers there.
class PulkaSklepowa : public Component, public IUsun {
public:
    Ref<Pulki> pulki;

    void Register();                                  // with the till, if there is one
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}

    void Start() { Register(); }
    void OnDestroy();
};

// While the captain stands here, what this shelf takes comes to it out of the ship's stock.
class PolkaZeStatku : public Component, public IInteractable {
public:
    Ref<Pulki> pulki;

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float Dyst) override;
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override { CancelCalls(); }

    void Bring();                                     // a piece
    void OnDisable() { CancelCalls(); }

private:
    Ref<Object> captain;
};

// Impresses customers while it stands there: they leave a tip.
class Famous : public Component, public IUsun {
public:
    Ref<::AsortymentSklepu> AsortymentSklepu;
    int Tip = 3;                                      // coins
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}
    void OnEnable();
    void OnDisable();
};

// Things that are there while the shop is open, or while it is closed.
class JesliSklepCzynny : public Component {
public:
    std::vector<Ref<Object>> JesliCzynnyWlacz, WylaczJesliCzynny;
    void CzySklepJestCzynny(bool czyCzynny);

    void OnEnable();
    void OnDisable();
};

// Shows something once the till has found no power.
class IfNoPower : public Component {
public:
    Ref<Object> ObjToEnable;
    void ShowNoPower();

    void OnEnable();
    void OnDisable();
};
