#pragma once

#include "engine/input/Controllers.h"
#include "engine/input/SdlInput.h"

// Short pulses of the gamepad in use, else of the phone. On what can't, nothing happens.
class Haptics {
public:
    static inline bool enabled = true;   // the player's setting

    static void Pulse(float strength, float seconds) {   // strength: 0 to 1
        InputPlayer* player = enabled ? Controllers::Player(0) : nullptr;
        const Controller* joystick = player ? player->LastActive() : nullptr;
        if (joystick && joystick->kind == ControllerKind::Joystick) SdlInput::Rumble(*joystick, strength, seconds);
        else if (enabled) SdlInput::Shake(strength, seconds);
    }
};
