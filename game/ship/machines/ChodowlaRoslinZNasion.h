#pragma once

#include "engine/data/DateTime.h"
#include "engine/object/AuthoredEvent.h"
#include "game/ship/machines/SavedMachine.h"

class FeedbackPlayer;
class Pulki;

// A bed that takes one seed after the other from its box. What grows of it bears a fruit; once that is taken the next one is
// sown. It grows by the clock, also while nobody plays.
class ChodowlaRoslinZNasion : public SavedMachine {
public:
    enum class Stan : int { CzekamNaZasianie = 0, WProdukcji = 1, CzekamNaZbior = 2 };   // saved

    Ref<Pulki> InputPulki, OutputPulki;           // the seeds, a storage; what this one accepts is what grows
    float CzasRosnieciaWSekundach = 10;
    Ref<Object> Roslina;                          // seen from sowing to harvest
    AuthoredEvent<float> SkalaWzrostuEvent;       // how far it has grown, 0 to 1
    Ref<FeedbackPlayer> FedbackCzekamNaZasianie, FedbackOnGotowy, NaZebranyFedback;   // sown, ripe, taken

    DateTime StartProdukcji;

    Stan StanProdukcji() const { return stan; }
    void SprawdzajCoWyprodGdyMnieNieBylo();       // once a second
    void UsunTenObiektGdyWPrieview() override;

    void OnEnable();
    void OnDisable();

private:
    void SetStan(Stan value);
    void WczytajDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;
    Stan stan = Stan::CzekamNaZasianie;
};
