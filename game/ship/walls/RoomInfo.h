#pragma once

#include <string>
#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class BoxLife;

// What belongs to a room of the ship: its name, the blocks of its walls, its lights and its alarm.
class RoomInfo : public Component {
public:
    std::string NameRoom;                          // of its template; the terms "_" + NameRoom + "_Tytul" and "_Opis" tell of it
    std::vector<Ref<BoxLife>> Sciany;              // its walls; saved by their number in this list
    AuthoredEvent<Ref<BoxLife>> OnScianaRzozwEvent;   // a wall was destroyed
    int MaxLife = 4;                               // of a whole wall
    bool ZaczynamExplozje = false;

    bool CzyTrwaNiszczenie() const { return ZaczynamExplozje; }   // it is just blowing up
};
