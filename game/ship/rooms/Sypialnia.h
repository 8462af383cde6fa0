#pragma once

#include "engine/object/Object.h"

// The bed of a bedroom, for one. ShipRooms::ListaSypialni has them all.
class Sypialnia : public Component {
public:
    int SpeedWypoczynku = 5;    // energy a sleeper regains with each step of his sleep
    int AddMorale = 5;          // for having slept in a bed
    Ref<Object> PozycjaLozka;   // where the middle of a sleeper comes
    Ref<Object> KtoTutajSpi;    // none: free
    Ref<Object> Koldra;         // the blanket, over whoever sleeps there; may be none

    bool CzyKtosTuSpi() const { return static_cast<bool>(KtoTutajSpi); }
    void OkupujLozko(const Ref<Object>& kto) { KtoTutajSpi = kto; }   // ask first
    void Przykryj() { ShowBlanket(true); }
    void ZwolnijLozko() {
        KtoTutajSpi = nullptr;
        ShowBlanket(false);
    }

private:
    void ShowBlanket(bool over) {
        if (Koldra) Koldra->SetActive(over);
    }
};
