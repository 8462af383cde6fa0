/*
 * Passes the joystick's movement to a shared value and to the first two axes of a custom
 * controller, and its touches to a shared flag. One instance does the work; a later one destroys
 * itself. The control type found in OnEnable decides whether interface detection is switched off
 * for the time or the input is zeroed at both ends.
 */
#include "game/controls/MyVirtualJoyControll.h"

#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interface/InGameUILoader.h"

DESCRIBE(MyVirtualJoyControll, JoysticInput, isTouching, customControllerId, myFunction, MyLoader, FollowerJoystickMovement,
         OnStartJoystickTouch, OnEndJoystickTouch)

void MyVirtualJoyControll::OnCreate() {
    if (Instance) {
        Log::Warning("[MyVirtualJoyControll] Duplicate detected. Destroying this instance.");
        Destroy(Ref<Object>(object));
        return;
    }
    Instance = this;
}

void MyVirtualJoyControll::OnDestroy() {
    // A destroyed duplicate must not clear the instance that is in use.
    if (Instance == this) Instance = nullptr;
}

void MyVirtualJoyControll::OnEnable() {
    // A duplicate may still be enabled before it is gone, and must not touch the detection.
    if (Instance != this) return;
    useImprovedMode = ControlSystemManager::ActiveType() == ControlType::VirtualJoystickV2;
    if (!useImprovedMode) {
        Gestures::detectInterface = false;
        detectionOff = true;
    }
    customController = Controllers::Custom(customControllerId);
    Log::Message("[MyVirtualJoyControll] controller " + std::to_string(customControllerId) + (customController ? "" : " is missing"));
    if (useImprovedMode) ResetImprovedInput();
}

void MyVirtualJoyControll::OnDisable() {
    if (useImprovedMode) ResetImprovedInput();
    // Goes by what this object did itself, not by the current control type, which may have changed
    // since OnEnable.
    if (!detectionOff) return;
    Gestures::detectInterface = true;
    detectionOff = false;
    Log::Message("[MyVirtualJoyControll] interface detection is on again");
}

void MyVirtualJoyControll::ResetImprovedInput() {
    // The controller may not have been there in OnEnable, so it is looked up again.
    if (!customController) customController = Controllers::Custom(customControllerId);
    // A zero movement takes the usual path, so the shared value and both axes return to rest
    // together.
    FollowerJoystickMovement({});
    OnEndJoystickTouch();
}

void MyVirtualJoyControll::FollowerJoystickMovement(Vector2 movement) {
    if (JoysticInput) JoysticInput->position = movement;
    if (!customController) return;
    customController->SetAxis(0, movement.x);
    customController->SetAxis(1, movement.y);
}

void MyVirtualJoyControll::OnStartJoystickTouch() {
    if (isTouching) isTouching->Value = true;
}
void MyVirtualJoyControll::OnEndJoystickTouch() {
    if (isTouching) isTouching->Value = false;
}
