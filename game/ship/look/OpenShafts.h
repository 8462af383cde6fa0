#pragma once

#include <vector>

#include "engine/object/Ref.h"

class Room;

// Each shaft and one of the rooms beside it look like one wide room, through which the ladder leads. The door between them keeps
// its way and its lock, and is a pane of glass below a beam.
void OpenShafts(const std::vector<Ref<Room>>& ship);
