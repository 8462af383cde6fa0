#pragma once

#include "engine/object/Component.h"

// The table of a dining room, with a seat on each side. Whoever eats there holds one: ask before you take it, and give it
// back. ShipRooms::ListaJadalni has them all.
class Jadalnia : public Component {
public:
    Ref<Object> Siedzisko1, Siedzisko2;                 // where the middle of a diner comes
    Ref<Object> OkupantSiedziska1, OkupantSiedziska2;   // who holds them; none: free

    bool CzyJestWolneSiedzisko() const { return static_cast<bool>(WolneSiedzisko()); }
    Ref<Object> WolneSiedzisko() const;                 // may be none
    bool CzyDaneSieziskoJestWolne(const Ref<Object>& WybraneSieszikso) const;
    void OkupujWybraneSiedzisko(const Ref<Object>& Kto, const Ref<Object>& WybraneSieszikso);
    void ZwolnijSiedzisko(const Ref<Object>& Kto);      // whichever he holds
    Ref<Object> Plate(const Ref<Object>& seat) const;   // where the bowl of who sits there stands; may be none
    int Kierunek(const Ref<Object>& OkuopwaneStanowisko) const;   // where a diner looks: 1 right, -1 left
};
