#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/ship/layout/IUsun.h"

class FeedbackPlayer;
class ObiektZapisywalny;
class Pulki;

// A bed that takes one seed after the other from its box. What grows of it bears a fruit; once that is taken the next one is
// sown. It grows by the clock, also while nobody plays.
class ChodowlaRoslinZNasion : public Component, public IUsun {
public:
    enum class Stan : int { CzekamNaZasianie = 0, WProdukcji = 1, CzekamNaZbior = 2 };   // saved

    Ref<Pulki> InputPulki, OutputPulki;           // the seeds, a storage; what this one accepts is what grows
    float CzasRosnieciaWSekundach = 10;
    Ref<::ObiektZapisywalny> ObiektZapisywalny;   // none: the nearest above
    Ref<Object> Roslina;                          // seen from sowing to harvest
    AuthoredEvent<float> SkalaWzrostuEvent;       // how far it has grown, 0 to 1
    Ref<FeedbackPlayer> FedbackCzekamNaZasianie, FedbackOnGotowy, NaZebranyFedback;   // sown, ripe, taken

    DateTime StartProdukcji;

    Stan StanProdukcji() const { return stan; }
    void SprawdzajCoWyprodGdyMnieNieBylo();       // once a second
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void SetStan(Stan value);
    void WczytajDane();
    void ZapiszDane();
    std::string Key(const char* what) const;
    Stan stan = Stan::CzekamNaZasianie;
    bool loaded = false, removed = false;
};
