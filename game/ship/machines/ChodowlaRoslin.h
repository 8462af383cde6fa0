#pragma once

#include "engine/data/DateTime.h"
#include "engine/object/AuthoredEvent.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/machines/SavedMachine.h"

class FeedbackPlayer;

// Plants that need nothing: three ripe ones lie on the tray after a while, and once all are taken the next ones grow. They
// grow by the clock, also while nobody plays. Whoever comes back aboard finds the tray as full as can be.
class ChodowlaRoslin : public SavedMachine, public IMaszyna {
public:
    enum class Stan : int { Brak = 0, WProdukcji = 1, CzekamNaZbior = 2 };   // saved

    Ref<Pulki> OutputPulki;                       // what it accepts is what grows
    float CzasRosnieciaWSekundach = 10;
    float StopienUrosniecia = 0;                  // 1: ripe
    AuthoredEvent<float> SkalaWzrostuEvent;       // how far they have grown, 0 to 1
    Ref<FeedbackPlayer> FedbackOnTake, FedbackOnGotowy;

    DateTime StartProdukcji;
    Stan StanProdukcji = Stan::Brak;

    Ref<Pulki> InpuShelf() const override { return nullptr; }
    Ref<Pulki> OutputShel() const override { return OutputPulki; }
    void UsunTenObiektGdyWPrieview() override;

    void SprawdzajCoWyprodGdyMnieNieBylo();       // once a second: ripe? all taken?

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    static constexpr int Crop = 3;
    void ZasiwamOwoce();
    void OnTakeFromOutputEventFunction();
    void WczytajDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;
    bool comesBack = false;                       // he has been away, and ripe ones were left
};
