#pragma once

#include "engine/object/Event.h"

// The settings, for those who open them or have to know of them: they are no scene as other windows are.
class SettingsWindow {
public:
    static inline bool IsOpen = false;   // until everything is as it was before
    static inline Event<> Opens, Closes;   // who raises them opens and closes it
};
