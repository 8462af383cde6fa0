/*
 * Lists the item types that a shelf takes.
 */
#include "game/ship/Pulki.h"

#include "engine/object/Describe.h"

DESCRIBE(Pulki, Zablokowany, CoPrzyjmujeNaPulke, DodatkoweAkceptowaneTypy, liczbaRzedow, maxPrzedmiotowWRzedzie, obecnaLiczbaPrzedmiotow)

std::vector<Zasoby::ItemType> Pulki::AkceptowaneTypy() const {
    std::vector<Zasoby::ItemType> all{CoPrzyjmujeNaPulke};
    for (Zasoby::ItemType type : DodatkoweAkceptowaneTypy) {
        // The main type already stands in front; repeats among the others stay.
        if (type != CoPrzyjmujeNaPulke) all.push_back(type);
    }
    return all;
}
