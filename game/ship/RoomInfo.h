#pragma once

#include <string>

#include "engine/object/Component.h"

// What a room of the ship is called: the terms "_" + NameRoom + "_Tytul" and "_Opis".
class RoomInfo : public Component {
public:
    std::string NameRoom;
};
