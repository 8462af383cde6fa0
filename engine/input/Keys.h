/*
 * Names keys and mouse buttons as small numbers, which Input uses as array indexes and SdlInput
 * casts straight from SDL's scancodes.
 */
#pragma once

#include <cstdint>

// Keys by their place on the keyboard, numbered as USB keyboards and SDL number them.
#define INPUT_KEYS                                                                                              \
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit1, Digit2, Digit3, Digit4, \
        Digit5, Digit6, Digit7, Digit8, Digit9, Digit0, Enter, Escape, Backspace, Tab, Space, Minus, Equals,     \
        LeftBracket, RightBracket, Backslash, Hash, Semicolon, Quote, Backquote, Comma, Period, Slash, CapsLock, \
        F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, PrintScreen, ScrollLock, Pause, Insert, Home, PageUp, \
        Delete, End, PageDown, Right, Left, Down, Up, NumLock, PadDivide, PadMultiply, PadMinus, PadPlus,        \
        PadEnter, Pad1, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9, Pad0, PadPeriod
#define INPUT_MODIFIER_KEYS LeftCtrl, LeftShift, LeftAlt, LeftSystem, RightCtrl, RightShift, RightAlt, RightSystem

// None = 3 makes A 4 and lets the run end with PadPeriod at 99. BeforeModifiers skips the gap, so
// LeftCtrl is 224 and Count 232. A key inserted in a list shifts those after it.
enum class Key : uint8_t { None = 3, INPUT_KEYS, BeforeModifiers = 223, INPUT_MODIFIER_KEYS, Count };

enum class MouseButton : uint8_t { Left, Right, Middle, Count };
