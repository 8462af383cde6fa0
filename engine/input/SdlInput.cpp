/*
 * Passes what SDL reports on to Input and Controllers, and the game's wishes back to SDL. Start
 * makes Take the window's event handler and opens the gamepads already plugged in; from then on
 * Take translates event by event, turning window points with y down into the game's pixels with y
 * up. The list of pads ties SDL's instance ids to the game's controllers, for the events as well
 * as for Rumble. Calls for the cursor and text input do nothing while SDL's video is not running,
 * so Input need not ask before making them.
 */
#include "engine/input/SdlInput.h"

#include <SDL.h>

#include <utility>

#include "engine/Engine.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/window/Screen.h"
#include "engine/window/Window.h"

// ToKey casts scancodes straight to Key, so both must count alike. These samples sit late in their
// runs: a key added or lost before one of them shifts its number and stops the build.
static_assert(static_cast<int>(Key::Z) == SDL_SCANCODE_Z && static_cast<int>(Key::F12) == SDL_SCANCODE_F12 &&
              static_cast<int>(Key::PadPeriod) == SDL_SCANCODE_KP_PERIOD && static_cast<int>(Key::RightAlt) == SDL_SCANCODE_RALT);
static_assert(static_cast<int>(PadButton::Right) == SDL_CONTROLLER_BUTTON_DPAD_RIGHT &&
              static_cast<int>(PadButton::Count) == SDL_CONTROLLER_BUTTON_MAX &&
              static_cast<int>(PadAxis::Count) == SDL_CONTROLLER_AXIS_MAX);

namespace {

struct Pad {
    // The instance id, which stays with a pad while it is plugged in, unlike the device index that
    // Open gets.
    SDL_JoystickID id;
    SDL_GameController* handle;
    Controller* controller;
};
std::vector<Pad> pads;
SDL_Haptic* motor = nullptr;   // of the phone itself

const EngineHook clear(Engine::Moment::ClearState, [] { SdlInput::Stop(); });
const EngineHook start(Engine::Moment::BeforeFirstScene, [] {
    if (!Engine::GivenOptions().hidden) SdlInput::Start();
});

Pad* Find(SDL_JoystickID id) {
    auto found = std::find_if(pads.begin(), pads.end(), [id](const Pad& pad) { return pad.id == id; });
    return found == pads.end() ? nullptr : &*found;
}

void Open(int index) {
    SDL_GameController* handle = SDL_IsGameController(index) ? SDL_GameControllerOpen(index) : nullptr;
    if (!handle) return;
    SDL_Joystick* joystick = SDL_GameControllerGetJoystick(handle);
    SDL_JoystickID id = SDL_JoystickInstanceID(joystick);
    // A pad plugged in at the start can come twice, from the loop in Start and from SDL's own
    // added event.
    if (Find(id)) return;
    char kind[33];
    SDL_JoystickGetGUIDString(SDL_JoystickGetGUID(joystick), kind, sizeof kind);
    const char* serial = SDL_GameControllerGetSerial(handle);
    const char* name = SDL_GameControllerName(handle);
    // Pads of one model can share the GUID; the serial, where SDL knows one, tells them apart.
    pads.push_back({id, handle, &Controllers::Connect(std::string(kind) + (serial ? serial : ""), name ? name : "Gamepad")});
}

// `pad` must be an element of pads, as its index is taken from its address. Erasing comes last
// because the reference then no longer stands for this pad.
void Close(Pad& pad) {
    Controllers::Disconnect(*pad.controller);
    SDL_GameControllerClose(pad.handle);
    pads.erase(pads.begin() + (&pad - pads.data()));
}

// The window counts in points from its upper left corner, the game in pixels from the lower left one.
Vector2 ToPixels(uint32_t window, float x, float y, bool distance) {
    // An unknown window falls back to a scale of 1. In a window of 800 by 600 points with 1600 by
    // 1200 pixels, y = 0 becomes 1199, the top row, and y = 100 becomes 999; a distance of 100
    // down becomes -200.
    int width = Screen::width, height = Screen::height;
    if (SDL_Window* found = SDL_GetWindowFromID(window)) SDL_GetWindowSize(found, &width, &height);
    x *= static_cast<float>(Screen::width) / static_cast<float>(std::max(width, 1));
    y *= static_cast<float>(Screen::height) / static_cast<float>(std::max(height, 1));
    return {x, distance ? -y : static_cast<float>(Screen::height) - 1 - y};
}

// SDL gives fingers as parts of the window from 0 to 1, so no window size is needed.
Vector2 ToPixels(const SDL_TouchFingerEvent& touch) {
    return {touch.x * static_cast<float>(Screen::width), (1 - touch.y) * static_cast<float>(Screen::height)};
}

Key ToKey(const SDL_Keysym& sign) {
    if (sign.scancode == SDL_SCANCODE_AC_BACK) return Key::Escape;   // a phone's back key
    int code = sign.scancode;
    // Scancodes between the two runs have no key here; they become None, which Input::KeyChanged
    // drops.
    bool known = (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_KP_PERIOD) ||
                 (code >= SDL_SCANCODE_LCTRL && code <= SDL_SCANCODE_RGUI);
    return known ? static_cast<Key>(code) : Key::None;
}

}

// A phone tells how it is held.
static void OpenAccelerometer() {
    if (!Engine::IsPhone() || SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return;
    for (int i = 0; i < SDL_NumSensors(); ++i) {
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL) SDL_SensorOpen(i);
    }
}

void SdlInput::Start() {
    Window::onEvent = Take;
    OpenAccelerometer();
    // The window's events flow by now, so a failure here leaves keyboard, mouse and touch working.
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) {
        Log::Warning(std::string("gamepads can't be used: ") + SDL_GetError());
        return;
    }
    for (int i = 0; i < SDL_NumJoysticks(); ++i) Open(i);
    if (Engine::IsPhone() && SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0) motor = SDL_HapticOpen(0);
    if (motor) SDL_HapticRumbleInit(motor);
}

void SdlInput::Stop() {
    for (const Pad& pad : pads) SDL_GameControllerClose(pad.handle);
    pads.clear();
    // Set to null in the same step, so a later Shake or a second Stop doesn't use the closed
    // device.
    if (motor) SDL_HapticClose(std::exchange(motor, nullptr));
}

void SdlInput::Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP: Input::KeyChanged(ToKey(event.key.keysym), event.type == SDL_KEYDOWN); break;
        case SDL_TEXTINPUT: Input::TextTyped(event.text.text); break;
        case SDL_MOUSEMOTION: {
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;   // fingers report themselves
            const SDL_MouseMotionEvent& motion = event.motion;
            Input::PointerMovedTo(
                ToPixels(motion.windowID, static_cast<float>(motion.x), static_cast<float>(motion.y), false),
                ToPixels(motion.windowID, static_cast<float>(motion.xrel), static_cast<float>(motion.yrel), true));
            break;
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.which == SDL_TOUCH_MOUSEID) break;
            int number = event.button.button;
            // SDL counts left 1, middle 2, right 3, unlike MouseButton; the side buttons above
            // that are dropped.
            if (number > SDL_BUTTON_RIGHT) break;
            Input::MouseChanged(number == SDL_BUTTON_LEFT    ? MouseButton::Left
                                : number == SDL_BUTTON_RIGHT ? MouseButton::Right
                                                             : MouseButton::Middle,
                                event.type == SDL_MOUSEBUTTONDOWN);
            break;
        }
        case SDL_MOUSEWHEEL: {
            float sign = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.0f : 1.0f;
            Input::WheelTurned(event.wheel.preciseY * sign, event.wheel.preciseX * sign);
            break;
        }
        case SDL_FINGERDOWN: Input::TouchBegan(event.tfinger.fingerId, ToPixels(event.tfinger)); break;
        case SDL_FINGERMOTION: Input::TouchMoved(event.tfinger.fingerId, ToPixels(event.tfinger)); break;
        case SDL_FINGERUP: Input::TouchEnded(event.tfinger.fingerId, ToPixels(event.tfinger)); break;
        // Here `which` is a device index; in the other controller events it is the instance id
        // that Find needs.
        case SDL_CONTROLLERDEVICEADDED: Open(event.cdevice.which); break;
        case SDL_CONTROLLERDEVICEREMOVED:
            if (Pad* pad = Find(event.cdevice.which)) Close(*pad);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            if (Pad* pad = Find(event.cbutton.which)) {
                Controllers::ButtonChanged(*pad->controller, static_cast<PadButton>(event.cbutton.button),
                                           event.type == SDL_CONTROLLERBUTTONDOWN);
            }
            break;
        case SDL_CONTROLLERAXISMOTION:
            if (Pad* pad = Find(event.caxis.which)) {
                auto axis = static_cast<PadAxis>(event.caxis.axis);
                float value = static_cast<float>(event.caxis.value) / 32767;
                bool down = axis == PadAxis::LeftY || axis == PadAxis::RightY;   // positive is down there, up here
                Controllers::AxisMoved(*pad->controller, axis, down ? -value : value);
            }
            break;
        case SDL_SENSORUPDATE:   // what holds it up, where we tell what pulls it down
            // Lying on its back the sensor reads about (0, 0, 9.8), which becomes the (0, 0, -1)
            // that Input promises.
            Input::DeviceTilted(Vector3(event.sensor.data[0], event.sensor.data[1], event.sensor.data[2]) / -SDL_STANDARD_GRAVITY);
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST) break;
            Input::LoseFocus();
            Controllers::Release();
            break;
        default: break;
    }
}

void SdlInput::Shake(float strength, float seconds) {
    if (motor) SDL_HapticRumblePlay(motor, Clamp01(strength), static_cast<Uint32>(seconds * 1000));
}

void SdlInput::Rumble(const Controller& joystick, float strength, float seconds) {
    for (const Pad& pad : pads) {
        if (pad.controller != &joystick) continue;
        // A strength of 0.5 gives 32767 to both motors, and 0.25 seconds make 250 milliseconds.
        auto force = static_cast<Uint16>(Clamp01(strength) * 65535);
        SDL_GameControllerRumble(pad.handle, force, force, static_cast<Uint32>(seconds * 1000));
    }
}

void SdlInput::ApplyPointer(bool shown, bool locked) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    SDL_ShowCursor(shown ? SDL_ENABLE : SDL_DISABLE);
    SDL_SetRelativeMouseMode(locked ? SDL_TRUE : SDL_FALSE);
}

void SdlInput::StartTyping(Rect field) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    // SDL wants the upper edge counted from above: on a screen 1000 high, a field at y 100 that is
    // 50 high starts at 1000 - 150 = 850.
    SDL_Rect place{static_cast<int>(field.x), Screen::height - static_cast<int>(field.y + field.height),
                   static_cast<int>(field.width), static_cast<int>(field.height)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void SdlInput::StopTyping() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
}

bool SdlInput::HasScreenKeyboard() {
    return Window::Hidden() ? Engine::IsPhone() : SDL_HasScreenKeyboardSupport() == SDL_TRUE;
}

bool SdlInput::ScreenKeyboardShown() {
    // A hidden phone answers yes at any time; that it holds just while somebody types comes from
    // Input, which asks its own flag first.
    if (Window::Hidden()) return Engine::IsPhone();
    SDL_Window* window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetKeyboardFocus() : nullptr;
    return window && SDL_IsScreenKeyboardShown(window);
}
