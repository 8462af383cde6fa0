#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Keys.h"
#include "engine/input/Press.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"

enum class TouchPhase : uint8_t { Began, Moved, Resting, Ended, Cancelled };

struct Touch {
    int finger = 0;       // the lowest number that was free when it went down
    Vector2 position;     // pixels, origin lower left
    Vector2 moved;        // since the last frame
    TouchPhase phase = TouchPhase::Began;
};

// For whoever edits text: a key that was struck, repeats included, or typed text.
struct KeyStroke {
    Key key = Key::None;
    bool shift = false, ctrl = false, alt = false;
    std::string text;   // UTF-8
};

// The keyboard, the mouse and the touch screen as they are in this frame. Every reader gets the same answer all frame
// long. Gamepads and named actions: Controllers.h; swipes and pinches: Gestures.h.
class Input {
public:
    static bool Held(Key key);
    static bool WentDown(Key key);   // since the last frame
    static bool WentUp(Key key);
    static bool Held(MouseButton button) { return Raw(button).held && !pointerTaken; }
    static bool WentDown(MouseButton button) { return Raw(button).wentDown && !pointerTaken; }
    static bool WentUp(MouseButton button) { return Raw(button).wentUp; }
    static bool FocusLost() { return focusLost; }   // since the last frame: nobody let go of what went up
    static bool AnyKeyWentDown();

    static Vector2 Pointer() { return pointer; }             // pixels, origin lower left; follows a first finger too
    static Vector2 PointerMoved() { return pointerMoved; }   // since the last frame, also while the pointer is locked
    static float Wheel() { return pointerTaken ? 0 : wheel; }   // notches since the last frame; away from the player is positive
    static float WheelSideways() { return pointerTaken ? 0 : wheelSideways; }
    // Those that ended are listed for one more frame.
    static const std::vector<Touch>& Touches() { return pointerTaken ? noTouches : touches; }

    // The pointer of the system. When the window loses focus it is freed and shown.
    static void ShowPointer(bool on);
    static bool PointerShown() { return pointerShown; }
    static void LockPointer(bool on);
    static bool PointerLocked() { return pointerLocked; }

    // Something over the game and its interface, such as a developer's panel, keeps clicks and the wheel to itself.
    static void TakePointer(bool on) { pointerTaken = on; }
    static const Press& Raw(MouseButton button) { return mouse[static_cast<int>(button)]; }
    static float RawWheel() { return wheel; }
    static const std::vector<Touch>& RawTouches() { return touches; }

    // --- Text. While somebody types, keys are held back from Held and WentDown, so that no hot key fires; Escape, Enter
    // and the function keys go on. `field`, in pixels, keeps a phone's keyboard off it.
    static void StartTyping(Rect field);
    static void StopTyping();
    static bool Typing() { return typing; }
    static const std::vector<KeyStroke>& KeyStrokes() { return strokes; }     // since the last frame, in order
    static bool ScreenKeyboardShown();                                        // a phone's, or our own
    static Rect ScreenKeyboardArea();                                         // pixels; empty when it is hidden
    static void SetScreenKeyboard(Rect area) { ownKeyboard = area; }          // of our own; empty: hidden

    // --- Where input comes from: the window, or a test. It counts from the next frame on, at most one change of a key,
    // button or finger a frame, so that even the shortest press is seen and every click has its exact place.
    static void KeyChanged(Key key, bool down);   // going down once more means: repeated
    static void TextTyped(std::string_view text);
    static void PointerMovedTo(Vector2 position, Vector2 by);
    static void PointerMovedTo(Vector2 position) { PointerMovedTo(position, position - lastFed); }
    static void MouseChanged(MouseButton button, bool down);
    static void WheelTurned(float notches, float sideways = 0);
    static void TouchBegan(int64_t id, Vector2 position);    // any id that is unique among the fingers that are down
    static void TouchMoved(int64_t id, Vector2 position);
    static void TouchEnded(int64_t id, Vector2 position);
    static void LoseFocus();   // everything that is down goes up, fingers are cancelled

    // How the device is held, where it can tell. Its own axes: x to the right of its upright screen, y up, z out of it.
    static std::optional<Vector3> Accelerometer() { return acceleration; }   // g; lying on its back: (0, 0, -1)
    static std::optional<Quaternion> Attitude() { return attitude; }         // turned from where it was switched on
    static void DeviceTilted(std::optional<Vector3> newAcceleration, std::optional<Quaternion> newAttitude = {});

    static void BeginFrame();   // the engine's side
    static void Clear();

private:
    static bool HeldBack(Key key);

    struct Change;
    static std::vector<Change>& Waiting();
    static void ApplyMouse(const Change& change);
    static void ApplyTouch(const Change& change);

    static inline Press keys[static_cast<int>(Key::Count)], mouse[static_cast<int>(MouseButton::Count)];
    static inline std::vector<int64_t> touchIds;   // of touches, in the same order
    static inline std::vector<Touch> touches;
    static inline const std::vector<Touch> noTouches;
    static inline Rect ownKeyboard;
    static inline std::vector<KeyStroke> strokes, nextStrokes;
    static inline Vector2 pointer, pointerMoved, lastFed;
    static inline std::optional<Vector3> acceleration;
    static inline std::optional<Quaternion> attitude;
    static inline float wheel = 0, wheelSideways = 0, nextWheel = 0, nextWheelSideways = 0;
    static inline bool pointerShown = true, pointerLocked = false, pointerTaken = false, typing = false;
    static inline bool focusLost = false, losesFocus = false;
};
