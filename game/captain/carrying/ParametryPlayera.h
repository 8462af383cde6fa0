#pragma once

#include <vector>

#include "engine/object/Asset.h"
#include "game/common/goods/Zasoby.h"

// How much a character can carry. Each limit counts all that he holds, not only things of its kind.
class ParametryPlayera : public Asset {
public:
    static constexpr const char* Forbidden = "CoNieMozeNosciPlayer";   // saved: what the captain can't carry yet

    bool JestemPlayerem = true;                                // the captain's
    std::vector<Zasoby::ItemType> ZasobyKtoreNieMogeNosic;     // not at all
    int MaxymalnaIloscKtoraMozeNiesc = 4;                      // of whatever has no limit of its own
    int MaxymalnaIloscKtoraMozeNiescNaLinie = 4;               // on the tow line
    int IleMozeNiescMieska = 3, IleMogeNiescUranium = 1, IleMogePrzyjacKomorHiber = 1, IleMogeNiescPotatos = 3, IleMogeNiescFuel = 3,
        IleMogeNiescNasionko1 = 1;                             // meat, uranium, sleeping chambers, potatoes, fuel, seeds
    int IleMogeNiescOwocow = 6;                                // fruit, for the captain

    bool CzyMogeJeNosic(Zasoby::ItemType itemType) const;
    void Pozwol(Zasoby::ItemType itemType);                    // he can carry it from now on
    int LimitDlaOwocowLubDomyslny(Zasoby::ItemType typ) const;
    int Limit(Zasoby::ItemType typ) const;                     // with one more of it in his hands
    void Load();
    void Save() const;
};
