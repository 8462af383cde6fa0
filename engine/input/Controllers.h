#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Keys.h"
#include "engine/input/Press.h"
#include "engine/object/Asset.h"
#include "engine/object/Event.h"

// Buttons and axes by their place on the gamepad, numbered as SDL numbers them: A is the lowest of the four.
enum class PadButton : uint8_t {
    A, B, X, Y, Back, Guide, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up, Down, Left, Right, Count = 21
};
enum class PadAxis : uint8_t { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger, Count };

enum class ControllerKind : uint8_t { Keyboard, Mouse, Joystick, Custom };

// Something a player holds. One that is unplugged and comes back is the same one, with the same id and player.
class Controller {
public:
    const int id;   // among its kind
    const ControllerKind kind;
    const std::string name;
    int player = 0;          // who has it; -1: nobody
    bool connected = true;
    std::vector<float> axes;      // -1 to 1 each, up and right positive; square, not round
    std::vector<Press> buttons;

    Controller(int id, ControllerKind kind, std::string name, size_t axes = 0, size_t buttons = 0)
        : id(id), kind(kind), name(std::move(name)), axes(axes), buttons(buttons) {}
    float Axis(int index) const { return index < static_cast<int>(axes.size()) ? axes[static_cast<size_t>(index)] : 0; }
    void SetAxis(int index, float value);
    bool AnyButtonHeld() const;
    bool AnyButtonWentDown() const;

private:
    friend class Controllers;
    std::string device;       // how the system knows it over time
    uint32_t deflected = 0;   // axes that are far out, a bit each
    bool NewlyUsed();
};

// What a player can mean, and what stands for it on each device. Authored in content/data/Input.json.
struct InputAction {
    std::string name;
    std::vector<Key> keys, negativeKeys;
    std::vector<MouseButton> mouse;
    std::vector<PadButton> buttons, negativeButtons;
    std::vector<PadAxis> axes;   // as a button: held from half way on
    int customAxis = -1;         // of every custom controller the player has
    float deadZone = 0.15f;      // of gamepad axes; the rest is stretched to the full range
};

class InputMap : public Asset {
public:
    std::vector<InputAction> actions;
    int customControllers = 1;   // their ids start from 1; each has two axes
};

// The named actions of one player. An unknown name is never pressed.
class InputPlayer {
public:
    const int id;

    explicit InputPlayer(int id) : id(id) {}
    float Axis(std::string_view action) const { return Find(action).value; }   // -1 to 1
    bool Held(std::string_view action) const { return Find(action).press.held; }
    bool WentDown(std::string_view action) const { return Find(action).press.wentDown; }   // since the last frame
    bool WentUp(std::string_view action) const { return Find(action).press.wentUp; }

    void Take(Controller& joystick) { joystick.player = id; }   // away from any other player
    void DropJoysticks();

    const Controller* LastActive() const { return lastActive; }   // joystick, keyboard or mouse; none before the first use
    Event<const Controller&> lastActiveChanged;

private:
    friend class Controllers;
    void Use(const Controller& controller);
    struct Action {
        InputAction source;
        float value = 0;
        Press press;
    };
    const Action& Find(std::string_view name) const;
    void Read(Action& action) const;

    std::vector<Action> actions;
    const Controller* lastActive = nullptr;
};

class Controllers {
public:
    static bool Ready() { return ready; }                    // until then nobody plays
    static InputPlayer* Player(int id);                      // 0 or 1; none until it is ready
    static const std::vector<Controller*>& Joysticks() { return joysticks; }   // connected ones, in a steady order
    static Controller* Joystick(int id);                     // none unless it is connected
    static Controller* Custom(int id);                       // driven by the game: on-screen joysticks; none if unknown
    static inline Event<const Controller&> connected, disconnected;   // between frames

    // --- Where gamepads come from: the system, or a test. They count from the next frame on.
    static Controller& Connect(const std::string& device, const std::string& name);
    static void Disconnect(Controller& controller);
    static void ButtonChanged(Controller& controller, PadButton button, bool down);
    static void AxisMoved(Controller& controller, PadAxis axis, float value);
    static void Release();   // the window lost the focus
    static void SetReady(bool on);

    static void BeginFrame();   // the engine's side
    static void Clear();

private:
    static inline std::deque<Controller> all;   // those that left too; never moved
    static inline std::vector<Controller*> joysticks;
    static inline std::deque<InputPlayer> players;
    static inline std::vector<std::pair<Controller*, bool>> changes;   // came, or went
    static inline bool ready = false;
};
