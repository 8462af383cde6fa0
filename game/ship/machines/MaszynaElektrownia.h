#pragma once

#include <string>

#include "engine/object/Component.h"
#include "game/ship/layout/IUsun.h"

class FeedbackPlayer;
class ObiektZapisywalny;
class ProgressBar;
class Pulki;

// The power plant: once its intake is full it shuts, burns piece by piece, and sends a unit of energy to the battery for
// each. It works only while somebody plays.
class MaszynaElektrownia : public Component, public IUsun {
public:
    Ref<::ObiektZapisywalny> ObiektZapisywalny;          // none: the nearest above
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
    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void PobieramPorduktDoPrzetwazania();
    void KoniecPrzetwarzania();
    void SetShut(bool shut);
    void LoadDane();
    void ZapiszDane();
    std::string Key(const char* what) const;
    bool loaded = false, removed = false;
};
