#pragma once

#include "engine/object/Ref.h"
#include "game/common/goods/Zasoby.h"

class Object;

// The shutter before the ship's storage for this opens for good. False: there is no such storage.
bool UnlockShelf(Zasoby::ItemType type);

// A board aboard can be used from now on. If that is new, he gets a while to try it before the next attack.
void UnlockBoard(const Ref<Object>& board);

// The banner over the game: it shows this term, or goes once it has been read.
void Say(const char* term);
void SayNow(const char* term);   // what was said before is done
void SayNothing();
