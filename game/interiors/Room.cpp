#include "game/interiors/Room.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE_ENUM(RoomAcousticsProfile, Automatic, Dry, SmallRoom, LargeRoom, Hangar)
DESCRIBE(Room, Width, Height, RoomBoundry, AcousticsProfile)
