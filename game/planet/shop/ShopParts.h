#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/IUsun.h"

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

// While the captain stands beside it, what this shelf takes comes to it out of the ship's stock.
class PolkaZeStatku : public Component, public IUsun {
public:
    Ref<Pulki> pulki;

    void Bring();                                     // a piece
    void UsunTenObiektGdyWPrieview() override { Destroy(Ref<Component>(this)); }
    void UsunZmienneTegoObiektu() override {}

    void OnEnable();
    void OnDisable() { CancelCalls(); }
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
