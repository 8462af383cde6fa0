#pragma once

#include "game/items/store/Zasoby.h"

// The shutter before the ship's storage for this opens for good. False: there is no such storage.
bool UnlockShelf(Zasoby::ItemType type);
