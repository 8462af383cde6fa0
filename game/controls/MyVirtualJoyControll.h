#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Bool_Var;
class Controller;
class InGameUILoader;
class MyFunction;
class Vector3Var;

// Hands the on-screen joystick on: to a shared value, and to a controller of the game's own, so that it moves the captain
// as a gamepad's stick does. The joystick's events call the first three operations.
class MyVirtualJoyControll : public Component {
public:
    static inline Ref<MyVirtualJoyControll> Instance;

    Ref<Vector3Var> JoysticInput;
    Ref<Bool_Var> isTouching;           // a finger is on the joystick
    int customControllerId = 1;
    Controller* customController = nullptr;
    Ref<MyFunction> myFunction;
    Ref<InGameUILoader> MyLoader;
    bool useImprovedMode = false;       // VirtualJoystickV2 was active when this became active

    void FollowerJoystickMovement(Vector2 movement);
    void OnStartJoystickTouch();
    void OnEndJoystickTouch();
    void ResetImprovedInput();

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    bool detectionOff = false;          // of the interface under fingers, by this one
};
