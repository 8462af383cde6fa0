#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "game/places/SetMiejsca.h"

// The planet presets, and what places each area has: the same area always has the same ones.
class Bibl_SetPlanet : public Asset {
public:
    Ref<SO_SetPlanety> SetMojejPlanety;                            // the captain's own planet
    Ref<SO_SetPlanety> SetPierwszegoObszaru;                       // for newcomers, in area 1
    std::vector<Ref<SO_SetPlanety>> ZestawPlanet;                  // ordinary ones, two at least: the second is the most common
    std::vector<Ref<SO_SetPlanety>> ZestawPlanetNiezamieszkanych;  // uninhabited ones, for mining
    Ref<SO_SetPlanety> SetPlanetyZBosem, SetPlanetyZMechami;       // that close an area; the latter may be none
    Ref<Object> IkoStatkuKosmicznego;                              // template: a ship on the map
    Cell LiczbaZlozWodyNaPlanete{2, 4};                            // water deposits of a place, from x to y

    AreaSetup AreaSetupT;                                          // of the last roll

    AreaSetup GetAreaSetup(int Ktory);                             // rolls that area
    void LoasujZSeedenLiczbePlanetNaLewel(int Seed);               // the same, into `AreaSetupT`

    static bool IsMechFinaleArea(int area) { return area > 4 && area % 4 == 3; }
    static std::vector<int> Rozdziel(int Ilosc, int Grupy, int seed);   // shares a total out
    int LosujLiczbeZlozWody(int seedAreny, int indexPlanety) const;
};
