#pragma once

#include "engine/time/Task.h"

// Asks for a save slot's new name.
class SaveSlotRenameDialog {
public:
    static Task<> ShowAsync(int slotIndex);
};
