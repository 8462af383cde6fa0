#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/ship/layout/IUsun.h"
#include "game/ship/machines/IMaszyna.h"

class FeedbackPlayer;
class ObiektZapisywalny;

// Plants that need nothing: three ripe ones lie on the tray after a while, and once all are taken the next ones grow. They
// grow by the clock, also while nobody plays.
class ChodowlaRoslin : public Component, public IMaszyna, public IUsun {
public:
    enum class Stan : int { Brak = 0, WProdukcji = 1, CzekamNaZbior = 2 };   // saved

    Ref<Pulki> OutputPulki;                       // what it accepts is what grows
    float CzasRosnieciaWSekundach = 10;
    float StopienUrosniecia = 0;                  // 1: ripe
    Ref<::ObiektZapisywalny> ObiektZapisywalny;   // none: the nearest above
    AuthoredEvent<float> SkalaWzrostuEvent;       // how far they have grown, 0 to 1
    Ref<FeedbackPlayer> FedbackOnTake, FedbackOnGotowy;

    DateTime StartProdukcji;
    Stan StanProdukcji = Stan::Brak;

    Ref<Pulki> InpuShelf() const override { return nullptr; }
    Ref<Pulki> OutputShel() const override { return OutputPulki; }
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void SprawdzajCoWyprodGdyMnieNieBylo();       // once a second: ripe? all taken?

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void ZasiwamOwoce();
    void OnTakeFromOutputEventFunction();
    void WczytajDane();
    void ZapiszDane();
    std::string Key(const char* what) const;
    bool loaded = false, removed = false;
};
