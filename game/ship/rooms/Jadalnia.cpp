/*
 * Keeps track of who holds each of the table's two seats, offering the first before the second.
 */
#include "game/ship/rooms/Jadalnia.h"

#include "engine/object/Describe.h"

DESCRIBE(Jadalnia, Siedzisko1, Siedzisko2)

Ref<Object> Jadalnia::WolneSiedzisko() const {
    if (!OkupantSiedziska1) return Siedzisko1;
    return OkupantSiedziska2 ? nullptr : Siedzisko2;
}

bool Jadalnia::CzyDaneSieziskoJestWolne(const Ref<Object>& WybraneSieszikso) const {
    if (!WybraneSieszikso) return false;
    return (WybraneSieszikso == Siedzisko1 && !OkupantSiedziska1) || (WybraneSieszikso == Siedzisko2 && !OkupantSiedziska2);
}

void Jadalnia::OkupujWybraneSiedzisko(const Ref<Object>& Kto, const Ref<Object>& WybraneSieszikso) {
    // Nothing is checked here: a new diner replaces the one already held, so callers ask first. An
    // unknown seat is ignored.
    if (WybraneSieszikso == Siedzisko1) OkupantSiedziska1 = Kto;
    else if (WybraneSieszikso == Siedzisko2) OkupantSiedziska2 = Kto;
}

void Jadalnia::ZwolnijSiedzisko(const Ref<Object>& Kto) {
    // Both seats are compared, so somebody entered at both is cleared from both.
    if (OkupantSiedziska1 == Kto) OkupantSiedziska1 = nullptr;
    if (OkupantSiedziska2 == Kto) OkupantSiedziska2 = nullptr;
}

Ref<Object> Jadalnia::Plate(const Ref<Object>& seat) const { return seat ? seat->FindChild("Plate") : nullptr; }

// The first seat, an unknown one and none at all give 1.
int Jadalnia::Kierunek(const Ref<Object>& OkuopwaneStanowisko) const { return OkuopwaneStanowisko && OkuopwaneStanowisko == Siedzisko2 ? -1 : 1; }
