#pragma once

#include "engine/object/Component.h"

// The bed of a bedroom, for one. ShipRooms::ListaSypialni has them all.
class Sypialnia : public Component {
public:
    int SpeedWypoczynku = 5;    // energy a sleeper regains with each step of his sleep
    int AddMorale = 5;          // for having slept in a bed
    Ref<Object> PozycjaLozka;   // where the middle of a sleeper comes
    Ref<Object> KtoTutajSpi;    // none: free

    bool CzyKtosTuSpi() const { return static_cast<bool>(KtoTutajSpi); }
    void OkupujLozko(const Ref<Object>& kto) { KtoTutajSpi = kto; }   // ask first
    void ZwolnijLozko() { KtoTutajSpi = nullptr; }
};
