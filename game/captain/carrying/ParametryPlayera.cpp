/*
 * Answers what a character may carry and how much of it, and keeps the captain's forbidden goods
 * in the save. Load reads that list, or begins it with meat and uranium if none was saved; Pozwol
 * strikes a type off and saves at once. For anyone but the captain, or without a DataCr, loading
 * and saving do nothing.
 */
#include "game/captain/carrying/ParametryPlayera.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/save/DataCr.h"

DESCRIBE(ParametryPlayera, JestemPlayerem, ZasobyKtoreNieMogeNosic, MaxymalnaIloscKtoraMozeNiesc, MaxymalnaIloscKtoraMozeNiescNaLinie, IleMozeNiescMieska,
         IleMogeNiescUranium, IleMogePrzyjacKomorHiber, IleMogeNiescPotatos, IleMogeNiescFuel, IleMogeNiescNasionko1, IleMogeNiescOwocow)

bool ParametryPlayera::CzyMogeJeNosic(Zasoby::ItemType itemType) const {
    return std::find(ZasobyKtoreNieMogeNosic.begin(), ZasobyKtoreNieMogeNosic.end(), itemType) == ZasobyKtoreNieMogeNosic.end();
}

void ParametryPlayera::Pozwol(Zasoby::ItemType itemType) {
    if (std::erase(ZasobyKtoreNieMogeNosic, itemType) > 0) Save();
}

int ParametryPlayera::LimitDlaOwocowLubDomyslny(Zasoby::ItemType typ) const {
    bool fruit = typ == Zasoby::SpaceOwoc1 || typ == Zasoby::SpaceOwoc2 || typ == Zasoby::SpaceOwoc3 || typ == Zasoby::SpaceOwoc4;
    // With the default numbers the captain gets 6 for fruit, while a crew member gets 4 like for
    // other goods.
    return JestemPlayerem && fruit ? IleMogeNiescOwocow : MaxymalnaIloscKtoraMozeNiesc;
}

int ParametryPlayera::Limit(Zasoby::ItemType typ) const {
    switch (typ) {
        case Zasoby::Fuel: return IleMogeNiescFuel;
        case Zasoby::KomoraHiber: return IleMogePrzyjacKomorHiber;
        case Zasoby::NasionaRosliny1: return IleMogeNiescNasionko1;
        case Zasoby::Mieso: return IleMozeNiescMieska;
        case Zasoby::Uranium: return IleMogeNiescUranium;
        case Zasoby::Potato: return IleMogeNiescPotatos;
        default: return LimitDlaOwocowLubDomyslny(typ);
    }
}

void ParametryPlayera::Load() {
    if (!JestemPlayerem || !DataCr::instance) return;
    Log::Message("Laduje parametry dla playera", this);
    auto& saved = *DataCr::instance->InstDataKlas->IntListDict;
    // The key decides, not the length of the list: a saved empty list means that he may carry
    // everything, and must not bring the first two bans back.
    bool isNew = !saved.Contains(Forbidden);
    ZasobyKtoreNieMogeNosic.clear();
    if (isNew) ZasobyKtoreNieMogeNosic = {Zasoby::Mieso, Zasoby::Uranium};
    else
        for (int number : DataCr::instance->LoadListInt(Forbidden)) {
            // Numbers outside the enum are dropped, so the cast can't produce an unknown type.
            if (number >= 0 && number < Zasoby::ItemTypeCount) ZasobyKtoreNieMogeNosic.push_back(static_cast<Zasoby::ItemType>(number));
        }
    if (isNew) Save();
}

void ParametryPlayera::Save() const {
    if (!JestemPlayerem || !DataCr::instance) return;
    auto numbers = List<int>::New();
    for (Zasoby::ItemType type : ZasobyKtoreNieMogeNosic) numbers->push_back(type);
    DataCr::instance->SaveListInt(Forbidden, numbers);
}
