#pragma once

#include "engine/object/Component.h"

// The table of a dining room. Whoever eats there holds a seat.
class Jadalnia : public Component {
public:
    Ref<Object> Siedzisko1, Siedzisko2;
    Ref<Object> OkupantSiedziska1, OkupantSiedziska2;   // none: free
};

// The bed of a bedroom.
class Sypialnia : public Component {
public:
    int SpeedWypoczynku = 5;    // energy a sleeper regains with each step of his sleep
    int AddMorale = 5;          // for having slept in a bed
    Ref<Object> PozycjaLozka;
    Ref<Object> KtoTutajSpi;    // none: free
};
