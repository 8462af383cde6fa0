#pragma once

#include "engine/math/Rect.h"

union SDL_Event;
class Controller;

// Keyboard, mouse, fingers and gamepads of the system. A hidden game gets nothing from here: its input is a script's.
class SdlInput {
public:
    static void Start();   // listens to the window and finds the gamepads that are plugged in
    static void Take(const SDL_Event& event);
    static void Stop();

    static void Rumble(const Controller& joystick, float strength, float seconds);
    static void Shake(float strength, float seconds);   // the phone itself, if it can
    static void ApplyPointer(bool shown, bool locked);
    static void StartTyping(Rect field);
    static void StopTyping();
    static bool HasScreenKeyboard();     // the system brings one up for whoever types; a hidden game's phone does too
    static bool ScreenKeyboardShown();   // while somebody types
};
