#pragma once

#include <vector>

#include "engine/data/DateTime.h"
#include "engine/object/AuthoredEvent.h"
#include "game/common/goods/Zasoby.h"
#include "game/ship/machines/SavedMachine.h"

class FeedbackPlayer;
class Pulki;

// A bed that takes one seed after the other from its boxes, one for each kind. What grows of it bears a fruit; once that is
// taken the next kind is sown. It grows by the clock, also while nobody plays.
class ChodowlaRoslinZNasion : public SavedMachine {
public:
    enum class Stan : int { CzekamNaZasianie = 0, WProdukcji = 1, CzekamNaZbior = 2 };   // saved

    std::vector<Ref<Pulki>> InputPulkiList;       // the seeds, storages
    std::vector<Ref<Object>> ListaRoslin;         // for each box: the plant, seen from sowing to harvest
    std::vector<Zasoby::ItemType> Owoce;          // and its fruit; none: what the tray accepts
    Ref<Pulki> OutputPulki;                       // the tray
    Ref<Object> WlaczGdyCzekamNaZasianie;         // seen while nothing grows
    float CzasRosnieciaWSekundach = 10;
    AuthoredEvent<float> SkalaWzrostuEvent;       // how far it has grown, 0 to 1
    Ref<FeedbackPlayer> FedbackCzekamNaZasianie, FedbackOnGotowy, NaZebranyFedback;   // sown, ripe, taken

    DateTime StartProdukcji;
    int KtoraRoslinaZasiana = 0;                  // from this box

    Stan StanProdukcji() const { return stan; }
    void SprawdzajCoWyprodGdyMnieNieBylo();       // once a second
    void UsunTenObiektGdyWPrieview() override;

    void OnEnable();
    void OnDisable();

private:
    void SetStan(Stan value);
    void ZasiwamOwoce();
    void UtworzPlony();
    void WczytajDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;
    Stan stan = Stan::CzekamNaZasianie;
};
