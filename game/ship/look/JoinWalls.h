#pragma once

#include <vector>

#include "engine/object/Ref.h"

class Room;

// Rooms side by side that serve the same end look like one wide room, and a shaft like a part of what lies beside it. Doors
// between them keep their way and their lock, but show as a beam below the ceiling. A shaft has a lamp where no hatch
// opens above it.
void JoinWalls(std::vector<Ref<Room>> ship);
