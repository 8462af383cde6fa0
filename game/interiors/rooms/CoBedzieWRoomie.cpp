/*
 * Switches a room's things on and off by its purpose. Everything is hidden before the chosen list
 * is shown, so a thing that stands in two lists still ends up visible.
 */
#include "game/interiors/rooms/CoBedzieWRoomie.h"

#include <iterator>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"

DESCRIBE_ENUM(CoBedzieWRoomie::Rodzaj, None, Detonator, Pulapka, Arena, PerkTrigger, Garaz, Teleport)
DESCRIBE(CoBedzieWRoomie, CoWPokoju, None, Detonator, Pulapka, Arena, PerkTrigger, Garaz_, Teleport)

static void Show(const std::vector<Ref<Object>>& things, bool on) {
    for (const Ref<Object>& thing : things) {
        if (thing) thing->SetActive(on);
    }
}

void CoBedzieWRoomie::WylaczWszzystko() {
    for (const auto* things : {&None, &Detonator, &Pulapka, &Arena, &PerkTrigger, &Garaz_, &Teleport}) Show(*things, false);
}

const std::vector<Ref<Object>>* CoBedzieWRoomie::Things(Rodzaj purpose) const {
    // The order must match the numbers of Rodzaj, because the value is the index: Teleport = 6
    // picks the seventh list. A value of 7, or a negative one, which becomes huge as size_t, gives
    // nullptr.
    const std::vector<Ref<Object>>* lists[] = {&None, &Detonator, &Pulapka, &Arena, &PerkTrigger, &Garaz_, &Teleport};
    auto kind = static_cast<size_t>(purpose);
    return kind < std::size(lists) ? lists[kind] : nullptr;
}

bool CoBedzieWRoomie::Has(Rodzaj purpose) const { return Things(purpose) && !Things(purpose)->empty(); }

void CoBedzieWRoomie::WybierzCoBedzie() {
    if (!Things(CoWPokoju)) return;
    WylaczWszzystko();
    Show(*Things(CoWPokoju), true);
}

void CoBedzieWRoomie::WylaczZawartoscDlaMartwegoWraku() {
    CoWPokoju = Rodzaj::None;
    WybierzCoBedzie();
}
