#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/items/store/Zasoby.h"

// Something that lacks items.
class I_IlePotrzebuje {
public:
    virtual int IlePotrzebujeT() const = 0;               // so many
    virtual Zasoby::ItemType ZasobyInfo() const = 0;      // of this type

protected:
    ~I_IlePotrzebuje() = default;
};

// A storage shelf.
class Pulki : public Component {
public:
    bool Zablokowany = false;                             // locked
    Zasoby::ItemType CoPrzyjmujeNaPulke = Zasoby::Empty;  // what lies on it
    std::vector<Zasoby::ItemType> DodatkoweAkceptowaneTypy;   // what it takes as well
    int liczbaRzedow = 1, maxPrzedmiotowWRzedzie = 1;     // rows, items in a row
    int obecnaLiczbaPrzedmiotow = 0;

    std::vector<Zasoby::ItemType> AkceptowaneTypy() const;   // all it takes, the main type first
    bool CzyJestemPelny() const { return obecnaLiczbaPrzedmiotow >= liczbaRzedow * maxPrzedmiotowWRzedzie; }
};
