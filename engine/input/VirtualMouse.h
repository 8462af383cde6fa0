#pragma once

#include "engine/input/Input.h"
#include "engine/window/Screen.h"

// A pointer of the game's own. It stands where the system's does, and goes on by itself while that one is locked.
class VirtualMouse {
public:
    float speed = 1;      // while the system's pointer is locked
    Vector2 position;     // pixels

    void Follow() {       // once a frame
        if (Input::PointerMoved().LengthSquared() == 0) return;
        position = Input::PointerLocked() ? position + Input::PointerMoved() * speed : Input::Pointer();
        position = {Clamp(position.x, 0, static_cast<float>(Screen::width - 1)),
                    Clamp(position.y, 0, static_cast<float>(Screen::height - 1))};
    }
};
