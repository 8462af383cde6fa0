#pragma once

#include <string>

#include "engine/data/Shared.h"

// Where a piece of equipment is worn. Saved as its number.
enum class TypEkwipunku {
    None,
    BronGlowna,   // main weapon
    BronExtra,    // extra weapon
    PowerUp,
    Gadzet,
    Gadzet1,
    Gadzet2,
    Gadzets,      // several gadgets
    Pomocnik,     // several companions
};

struct EqipDataItem {
    std::string name;
    TypEkwipunku typEkwipunku = TypEkwipunku::None;
};

// What the captain wears, as the saved game holds it.
struct CharacterEquipData {
    List<EqipDataItem> EqipDataItemsList = New;   // one for each kind of slot in use
    List<EqipDataItem> Gadzets = New;
    List<EqipDataItem> Pomocnicy = New;           // companions

    EqipDataItem* GetEkwipunekFromEqipDataItemsList_ByType(TypEkwipunku slot) const;   // none when it is empty
};
