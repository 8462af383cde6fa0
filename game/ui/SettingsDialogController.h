#pragma once

#include "engine/data/Log.h"

// The settings dialog: whether it is open, and its way in and out.
class SettingsDialogController {
public:
    static inline bool IsOpen = false;   // until it has closed

    static void Show() { Log::Message("there is no settings dialog yet"); }
    static void Close() {}
};
