#pragma once

#include "game/ship/machines/SavedMachine.h"

class FeedbackPlayer;
class ProgressBar;
class Pulki;

// The power plant: once its intake is full it shuts, burns piece by piece, and sends a unit of energy to the battery for
// each. It works only while somebody plays.
class MaszynaElektrownia : public SavedMachine {
public:
    int IleSekundTrwaPrzetwarzanieJednegoProduktu = 5;
    Ref<Pulki> InputPulki, InsidePulka;                  // what waits; the piece that burns
    Ref<ProgressBar> progressBar;                        // seen while it is shut
    Ref<FeedbackPlayer> EfektOtwarcia, EfektZamkniecia, EfektPracy, EfektPobrania;
    float JakCZestoAnimacjaIdle = 3;                     // s from one EfektPracy to the next

    bool Zamkniety = false;                              // shut, and at work
    bool InPrzetwarzanie = false;                        // a piece burns
    int IleJuzPrzetwarzam = 0;                           // s it has burnt

    void SprawdzamCzyJestemWPelniZaladowany();           // once a second
    void Pracuje();

    void OnEnable();
    void OnDisable();

private:
    void PobieramPorduktDoPrzetwazania();
    void KoniecPrzetwarzania();
    void SetShut(bool shut);
    void LoadDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;
};
