#pragma once

#include "engine/data/Map.h"
#include "engine/data/Shared.h"
#include "game/common/ConnectionDirection.h"

struct ComposeObiekt;

// The layout of the player's ship, as the saved game holds it.
struct SpaceShip_Data {
    List<Shared<ComposeObiekt>> obiektyZespamowane;             // the rooms, in the order in which they were placed
    Dictionary<std::string, ConnectionDirection> exitDirections;   // by a room's saved name: where its outer door lies

    SpaceShip_Data();
    explicit SpaceShip_Data(List<Shared<ComposeObiekt>> rooms);   // keeps this very list
};
