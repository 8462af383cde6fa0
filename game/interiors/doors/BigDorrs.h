#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "game/interiors/ConnectionPoint.h"

class Doors;

// One side of a garage: a wall, or a gate as high as a lander.
class BigDorr_Connector : public Component {
public:
    Ref<Object> GdyClosed, GdyOpen;    // the wall; what is there instead of it
    Ref<Doors> Door;                   // the gate
    void Open();
    void Close();
};

// A garage's four sides.
class BigDorrs : public Component {
public:
    using Side = ConnectionPoint::ConnectionDirection;
    Ref<BigDorr_Connector> Up, Down, Left, Right;
    void WylaczSciane(Side direction);                    // opens this side, its gate too
    static Side GetPrzeciwna(Side direction) { return ConnectionPoint::PobierzPrzeciwnyKierunek(direction); }
};
