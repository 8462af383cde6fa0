#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class LineRef;
class MyFunction;
class TilemapControl;

// Power on a planet: an anchor in the rock carries it, cables lead it on from one building to the next.

// Sets an anchor into the planet's rock, always at the same place.
class KotwicaNaPlanecie : public Component {
public:
    Ref<TilemapControl> TilemapKamieni;       // the rock
    Ref<Object> PrefabKotwicy;                // its place is a cell's lower left corner
    Ref<Object> ZespamowanaKotwica;           // the one that was set

    void NaTworzeniePlanety();                // the planet was drawn
    void SpamujeKotwice(Cell pozycja);
};

// A building's cable, which hooks itself to the nearest holder. Each holder takes one, but those tagged "Planeta" any
// number.
class Okablowanie : public Component, public IUsun {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<LineRef> MojaLina;                    // the cable
    std::vector<Ref<Object>> MojeWtyczki;     // holders of its own, for others
    bool AutoPrzyczepianie = false;           // at the start
    Ref<Object> PreferowanaWtyczka;           // the holder that it takes before all others
    bool PrzylaczDoSklepu = false;            // to the shop's holder, where there is one

    void AutoPrzyczep();
    Ref<Object> ZnajdzNajblizszyUchwyt() const;   // none within reach: none
    void Start();

    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}
};

// A switch for what needs power.
class Zasilanie : public Component {
public:
    std::vector<Ref<Object>> WlaczGdyWlaczone;
    void ZasilanieOnOff(bool OnOff);
};
