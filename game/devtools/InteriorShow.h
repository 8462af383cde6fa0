#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "game/interiors/rooms/CoBedzieWRoomie.h"

class Kosmos_ObcyStatekPiracki;

// Shows whole pirate ships from inside, one seed after the other: Space or the right arrow for the next, the left one for
// the one before. A room to look at alone takes their place.
class InteriorShow : public Component {
public:
    Ref<Object> room;        // template; none: ships
    CoBedzieWRoomie::Rodzaj purpose = CoBedzieWRoomie::Rodzaj::None;   // of that room
    int seed = 1;
    void Start();
    void Update();

private:
    void Show();
    Ref<Kosmos_ObcyStatekPiracki> place;
};
