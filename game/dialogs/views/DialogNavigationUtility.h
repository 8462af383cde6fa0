#pragma once

#include "engine/object/Object.h"

class Button;

class DialogNavigationUtility {
public:
    static void Select(Ref<Object> target);   // for keys and gamepads; anew, if it is selected already
    static void LeadOut(Button& exit);        // the first time it is selected, with a bounce that shows where; the second time pressed
    static void EnsureEventSystem(Ref<Object> owner);
    static bool IsCancelPressedThisFrame();   // Escape, back, or a gamepad's cancel button
};
