#pragma once

#include "engine/object/Component.h"
#include "game/sound/RoomAcousticsProfile.h"

class SpriteRenderer;

// A room of the ship or of a chain of rooms.
class Room : public Component {
public:
    int Width = 0, Height = 0;           // cells
    Ref<SpriteRenderer> RoomBoundry;     // its bounds outline the room
    RoomAcousticsProfile AcousticsProfile = RoomAcousticsProfile::Automatic;
};
