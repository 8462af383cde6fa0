#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"

// The perks of the present run.
class PerkData : public Asset {
public:
    int Tarcza = 0;                                // shield: so much less damage for the captain
    int DamageInc = 0;                             // more of each shot of his
    float FireRateIncrease = 0, ReloadSpeedIncrease = 0;   // s less between shots, and to reload
    bool TrippleShot = false;                      // two more shots beside each
    std::vector<std::string> PerkiWGrze;           // names of those in use

    void SavePerkList();                           // under "PerkiWGrze"
    void LoadPerki();
    void KasujeUzbieranePerkiNaMyShip();           // those gained outside a run
};
