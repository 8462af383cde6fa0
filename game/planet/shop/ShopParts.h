#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/ship/layout/IUsun.h"

class Pulki;

// A shelf that customers take from: its main type is what the shop offers there.
class PulkaSklepowa : public Component, public IUsun {
public:
    Ref<Pulki> pulki;

    void Register();                                  // with the till, if there is one
    void UsunTenObiektGdyWPrieview() override;        // nobody brings it anything either
    void UsunZmienneTegoObiektu() override {}

    void Start() { Register(); }
    void OnDestroy();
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
