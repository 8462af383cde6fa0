#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Object.h"
#include "game/common/goods/Zasoby.h"

// A species that grows on planets. It is watered several times, and grows a phase after each.
class WlasciwosciRosliny : public Asset {
public:
    std::string NazwaRosliny;                                         // that saved beds know it by
    Zasoby::ItemType JakiegoNasionkaPotrzebuje = Zasoby::NasionaRosliny1;
    int IleWodyPotrzeb_OverLifeT = 100, CzasWzrostuInSek_OverLifeT = 30;   // units, s; until it is ripe
    int JakCzestoPodlewac_OverLifeT = 3;                              // so many phases
    int IleRazyMozeOwocowac = 1;                                      // 1: then its bed is free again; else it begins anew, for ever
    Ref<Object> PrefabRosliny;                                        // template

    int IleWodyNaFazeWzrostu() const { return APhase(IleWodyPotrzeb_OverLifeT); }
    int IleSekundMaJednaFazaWzrostu() const { return APhase(CzasWzrostuInSek_OverLifeT); }

private:
    int APhase(int whole) const { return JakCzestoPodlewac_OverLifeT > 0 ? whole / JakCzestoPodlewac_OverLifeT : 0; }
};

class Bili_Roslin : public Asset {
public:
    std::vector<Ref<WlasciwosciRosliny>> AllPlants;                   // a bed takes the first one that it gets a seed for
    Ref<WlasciwosciRosliny> GetRosline(const std::string& Nazwa) const;   // none is logged
    Ref<WlasciwosciRosliny> GetByType(Zasoby::ItemType type) const;       // that grows from this seed; may be none
};
