#pragma once

#include "game/items/store/Zasoby.h"

// The shutter before the ship's storage for this opens for good. False: there is no such storage.
bool UnlockShelf(Zasoby::ItemType type);

// The banner over the game: it shows this term, or goes.
void Say(const char* term);
void SayNothing();
