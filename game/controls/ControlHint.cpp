#include "game/controls/ControlHint.h"

#include "engine/object/Describe.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(ControlHint, keyboard, gamepad, screenJoystick, finger)

void ControlHint::Update() {
    using Controls = ControlSystemManager;
    ControlType type = Controls::Instance ? Controls::Instance->ActiveControlType : Controls::GetDefaultControlType();
    const Ref<Object>& wanted = Controls::UsesKeyboardMouse(type)    ? keyboard
                                : Controls::UsesPhysicalJoystick(type) ? gamepad
                                : Controls::UsesVirtualJoystick(type)  ? screenJoystick
                                                                       : finger;
    for (const Ref<Object>& picture : {keyboard, gamepad, screenJoystick, finger}) {
        if (picture) picture->SetActive(picture == wanted);
    }
}
