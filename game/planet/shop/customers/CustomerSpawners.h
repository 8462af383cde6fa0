#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class AsortymentSklepu;
class Klient;

// A banner that is seen from space: while the shop is open it brings customers, one after the other.
class BanerSpamujacyKlientow : public Component, public IUsun {
public:
    Ref<::AsortymentSklepu> AsortymentSklepu;
    float CoIleSekSpamuje = 100;                  // s from one to the next
    int MaxLiczbaKlientowNaScenie = 6;            // of its customers at once

    void CzySklepJestCzynny(bool czyCzynny) { CzyJestCzynny = czyCzynny; }
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}

    void OnEnable();
    void Update();
    void OnDisable();

private:
    void SpamujeKlientow();
    bool CzyJestCzynny = false;                   // the shop is open
    float Odliczanie = 0;                         // s to the next one
    Vector3 StartPoz;                             // where they come from; zero: not found yet
    std::vector<Ref<Object>> ZespamowaniKlients;
};

// Brings a few customers, open or not, and never another one.
class SpamerKlientow : public Component {
public:
    Ref<Object> StartPoz;                         // they belong to the root of its parent
    Ref<Object> PrefabKlienta;                    // template
    std::vector<Ref<Klient>> ZespamowaniKlients;
    int MaxLiczbaKlientow = 4;

    void SpamowanieKlientow();

    void OnEnable();
    void OnDisable() { CancelCalls(); }

private:
    Vector3 WejscieKlientowPoz;
};
