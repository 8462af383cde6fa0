#pragma once

#include "engine/object/Object.h"

class DialogNavigationUtility {
public:
    static void Select(Ref<Object> target);   // for keys and gamepads; anew, if it is selected already
    static void EnsureEventSystem(Ref<Object> owner);
    static bool IsCancelPressedThisFrame();   // Escape, back, or a gamepad's cancel button
};
