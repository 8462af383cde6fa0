#pragma once

// The ways to steer the captain. Settings hold their numbers.
enum class ControlType {
    Drag,
    VirtualJoystick,
    PhysicJoystick,
    KeyboardMouse,
    TapToMove,
    ScreenRelativeDrag,   // this one and the next on phones
    VirtualJoystickV2,
    PhysicJoystickV2,
    KeyboardMouseV2,      // on desktops
};
