#pragma once

#include <vector>

#include "engine/object/Component.h"

// What a room of a chain is for. It carries the things of all purposes; the chooser shows those of one.
class CoBedzieWRoomie : public Component {
public:
    // detonator, trap, arena, choice of a perk, garage, teleport
    enum class Rodzaj { None = 0, Detonator = 1, Pulapka = 2, Arena = 3, PerkTrigger = 4, Garaz = 5, Teleport = 6 };

    Rodzaj CoWPokoju = Rodzaj::None;
    std::vector<Ref<Object>> None, Detonator, Pulapka, Arena, PerkTrigger, Garaz_, Teleport;   // shown for each of them

    void WybierzCoBedzie();                      // shows what belongs to its purpose, and nothing else
    void WylaczWszzystko();
    bool Has(Rodzaj purpose) const;              // something to show for it
    void WylaczZawartoscDlaMartwegoWraku();      // a room without a purpose

private:
    const std::vector<Ref<Object>>* Things(Rodzaj purpose) const;   // none: there is no such purpose
};
