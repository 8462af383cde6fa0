/*
 * Shows one of up to four pictures and hides the others: the active control type picks it, and
 * finger stands for whatever the three tests leave over. Each Update works from the present state
 * alone, so it can be repeated at will.
 */
#include "game/controls/ControlHint.h"

#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(ControlHint, keyboard, gamepad, screenJoystick, finger, whileSelected)

void ControlHint::Update() {
    using Controls = ControlSystemManager;
    // Without a manager a phone shows screenJoystick, any other device keyboard.
    ControlType type = Controls::Instance ? Controls::Instance->ActiveControlType : Controls::GetDefaultControlType();
    const Ref<Object>& wanted = Controls::UsesKeyboardMouse(type)    ? keyboard
                                : Controls::UsesPhysicalJoystick(type) ? gamepad
                                : Controls::UsesVirtualJoystick(type)  ? screenJoystick
                                                                       : finger;
    const Ref<Control> around = whileSelected ? object->GetAbove<Control>() : nullptr;
    const bool shown = !around || around->IsSelected();
    if (around && shown && object->SiblingIndex() + 1 < object->Parent()->ChildCount()) object->SetLastSibling();   // over the frame
    for (const Ref<Object>& picture : {keyboard, gamepad, screenJoystick, finger}) {
        if (picture) picture->SetActive(picture == wanted && shown);
    }
}
