/*
 * Turns gamepads, keyboard, mouse and on-screen controls into named actions for two players.
 * SetReady builds the players from the input map. Connect and Disconnect only queue what came or
 * went, while button and axis changes go straight into the controller. BeginFrame then applies the
 * queue, advances the gamepad buttons, lets the players read their actions, and last sees which
 * device was used. The list `all` owns the controllers; the joystick list and the players' last
 * active devices point into it.
 */
#include "engine/input/Controllers.h"

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"

DESCRIBE_ENUM(PadButton, A, B, X, Y, Back, Guide, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up, Down, Left,
              Right)
DESCRIBE_ENUM(PadAxis, LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger)
DESCRIBE(InputAction, name, keys, negativeKeys, mouse, buttons, negativeButtons, axes, customAxis, deadZone)
DESCRIBE(InputMap, actions, customControllers)

namespace {

constexpr float FarOut = 0.5f;   // an axis used as a button
constexpr float OnPurpose = 0.3f;   // more than a worn stick at rest

const EngineHook clear(Engine::Moment::ClearState, [] { Controllers::Clear(); });
const EngineHook start(Engine::Moment::BeforeFirstScene, [] { Controllers::SetReady(true); });

bool MouseUsed() {
    return Input::PointerMoved().Length() > 2 || Input::Wheel() != 0 || Input::WentDown(MouseButton::Left) ||
           Input::WentDown(MouseButton::Right) || Input::WentDown(MouseButton::Middle);
}

// Rescales what lies beyond the dead zone, so that the value starts from 0 at its edge instead of
// jumping. With a dead zone of 0.15, 0.575 becomes 0.425 / 0.85 = 0.5. A dead zone of 1 returns
// before the division by zero, since SetAxis keeps axes within -1 to 1.
float Stretch(float value, float deadZone) {
    float beyond = std::fabs(value) - deadZone;
    return beyond <= 0 ? 0 : Sign(value) * std::min(beyond / (1 - deadZone), 1.0f);
}

}

void Controller::SetAxis(int index, float value) {
    if (index >= 0 && index < static_cast<int>(axes.size())) axes[static_cast<size_t>(index)] = Clamp(value, -1, 1);
}

bool Controller::AnyButtonHeld() const {
    return std::any_of(buttons.begin(), buttons.end(), [](const Press& button) { return button.held; });
}

bool Controller::AnyButtonWentDown() const {
    return std::any_of(buttons.begin(), buttons.end(), [](const Press& button) { return button.wentDown; });
}

// A stick that is merely kept where it is doesn't count, so that two devices in use don't take turns every frame.
bool Controller::NewlyUsed() {
    // Each call replaces the remembered bits, so it must run just once a frame. An axis pushed to
    // 0.8 sets its bit and counts; in the next call the bit is in `before` too, and it counts
    // again only after a call at 0.3 or less.
    uint32_t before = deflected;
    deflected = 0;
    for (size_t i = 0; i < axes.size(); ++i) {
        if (std::fabs(axes[i]) > OnPurpose) deflected |= 1u << i;
    }
    return (deflected & ~before) != 0 || AnyButtonWentDown();
}

void InputPlayer::DropJoysticks() {
    // Lists connected joysticks only, so one that is unplugged at the time keeps its player.
    for (Controller* joystick : Controllers::Joysticks()) {
        if (joystick->player == id) joystick->player = -1;
    }
}

void InputPlayer::Use(const Controller& controller) {
    if (lastActive == &controller) return;
    lastActive = &controller;
    lastActiveChanged.RaiseGuarded(controller);
}

const InputPlayer::Action& InputPlayer::Find(std::string_view name) const {
    static const Action unknown{};
    for (const Action& action : actions) {
        if (action.source.name == name) return action;
    }
    return unknown;
}

void InputPlayer::Read(Action& action) const {
    const InputAction& source = action.source;
    float value = 0;
    // 0.4 and then 0.9 give 0.9; a -1 after that gives -0.1. Parts within -1 to 1 keep the result
    // there too.
    auto add = [&value](float more) {   // the farthest one wins, opposite ones cancel
        value = value * more < 0 ? value + more : std::fabs(more) > std::fabs(value) ? more : value;
    };
    // Keyboard and mouse act for player 0, whatever `player` says on their controllers.
    if (id == 0) {
        auto held = [](auto one) { return Input::Held(one); };
        float positive = std::any_of(source.keys.begin(), source.keys.end(), held) ||
                         std::any_of(source.mouse.begin(), source.mouse.end(), held);
        float negative = std::any_of(source.negativeKeys.begin(), source.negativeKeys.end(), held);
        add(positive - negative);
    }
    for (const Controller* joystick : Controllers::Joysticks()) {
        if (joystick->player != id) continue;
        auto held = [joystick](PadButton button) { return joystick->buttons[static_cast<size_t>(button)].held; };
        float positive = std::any_of(source.buttons.begin(), source.buttons.end(), held);
        float negative = std::any_of(source.negativeButtons.begin(), source.negativeButtons.end(), held);
        add(positive - negative);
        for (PadAxis axis : source.axes) add(Stretch(joystick->Axis(static_cast<int>(axis)), source.deadZone));
    }
    if (source.customAxis >= 0) {
        // Ends at the first id that doesn't exist, so custom ids must run from 1 without gaps.
        for (int i = 1; const Controller* custom = Controllers::Custom(i); ++i) {
            if (custom->player == id) add(custom->Axis(source.customAxis));
        }
    }
    action.value = value;
    // Only the positive side presses: at -1 the action isn't held, though its axis value is -1.
    action.press.Feed(value > FarOut);
    action.press.NextFrame();
}

InputPlayer* Controllers::Player(int id) {
    return ready && id >= 0 && id < static_cast<int>(players.size()) ? &players[static_cast<size_t>(id)] : nullptr;
}

Controller* Controllers::Joystick(int id) {
    for (Controller* one : joysticks) {
        if (one->id == id) return one;
    }
    return nullptr;
}

Controller* Controllers::Custom(int id) {
    for (Controller& one : all) {
        // Ids repeat between kinds: the keyboard, the mouse and the first joystick all have 0.
        if (one.id == id && one.kind == ControllerKind::Custom) return &one;
    }
    return nullptr;
}

Controller& Controllers::Connect(const std::string& device, const std::string& name) {
    int count = 0;
    for (Controller& one : all) {
        if (one.kind != ControllerKind::Joystick) continue;
        ++count;
        // A queued departure counts as gone. A gamepad pulled out and plugged in again between two
        // frames is thus found as the same controller, and BeginFrame applies both changes in
        // order.
        bool there = one.connected && std::none_of(changes.begin(), changes.end(), [&](auto& change) {
            return change.first == &one && !change.second;
        });
        if (there || one.device != device) continue;
        changes.emplace_back(&one, true);
        return one;
    }
    Controller& fresh = all.emplace_back(count, ControllerKind::Joystick, name, static_cast<size_t>(PadAxis::Count),
                                         static_cast<size_t>(PadButton::Count));
    fresh.device = device;
    // The constructor says connected. Left so, BeginFrame would see no change, and would neither
    // list it nor raise the event.
    fresh.connected = false;
    changes.emplace_back(&fresh, true);
    return fresh;
}

void Controllers::Disconnect(Controller& controller) { changes.emplace_back(&controller, false); }

void Controllers::ButtonChanged(Controller& controller, PadButton button, bool down) {
    if (button < PadButton::Count) controller.buttons[static_cast<size_t>(button)].Feed(down);
}

void Controllers::AxisMoved(Controller& controller, PadAxis axis, float value) {
    controller.SetAxis(static_cast<int>(axis), value);
}

void Controllers::Release() {
    for (Controller* joystick : joysticks) {
        for (Press& button : joystick->buttons) button.Release();
        std::fill(joystick->axes.begin(), joystick->axes.end(), 0.0f);
    }
}

void Controllers::SetReady(bool on) {
    players.clear();
    ready = false;
    Ref<InputMap> map = on ? Assets::Find<InputMap>("Input") : nullptr;
    if (on && !map) Log::Error("content/data/Input.json is missing: nobody can play");
    if (!map) return;
    ready = true;
    for (int id = 0; id < 2; ++id) {
        InputPlayer& player = players.emplace_back(id);
        for (const InputAction& action : map->actions) player.actions.push_back({action});
    }
    if (all.empty()) {
        all.emplace_back(0, ControllerKind::Keyboard, "Keyboard");
        all.emplace_back(0, ControllerKind::Mouse, "Mouse");
    }
    // Can run again without doubles: with ids 1 and 2 present and 3 wanted, it adds just the
    // third.
    for (int id = 1; id <= map->customControllers; ++id) {
        if (!Custom(id)) all.emplace_back(id, ControllerKind::Custom, "Screen " + std::to_string(id), 2);
    }
}

void Controllers::BeginFrame() {
    // Taken out first, so that handlers of the events below may call Connect or Disconnect; those
    // changes wait for the next frame.
    std::vector<std::pair<Controller*, bool>> now = std::exchange(changes, {});
    for (auto [controller, came] : now) {
        if (controller->connected == came) continue;
        controller->connected = came;
        if (!came) {
            for (Press& button : controller->buttons) button = {};
            std::fill(controller->axes.begin(), controller->axes.end(), 0.0f);
            for (InputPlayer& player : players) {
                if (player.lastActive == controller) player.lastActive = nullptr;   // its next press is news
            }
        }
        // Rebuilt from `all` to keep the order of first connection, and before the event, so that
        // its handlers see the new list.
        joysticks.clear();
        for (Controller& one : all) {
            if (one.kind == ControllerKind::Joystick && one.connected) joysticks.push_back(&one);
        }
        (came ? connected : disconnected).RaiseGuarded(*controller);
    }
    for (Controller* joystick : joysticks) {
        for (Press& button : joystick->buttons) button.NextFrame();
    }
    for (InputPlayer& player : players) {
        for (InputPlayer::Action& action : player.actions) player.Read(action);
    }
    for (Controller& one : all) {
        bool used = one.kind == ControllerKind::Joystick   ? one.connected && one.NewlyUsed()
                    : one.kind == ControllerKind::Keyboard ? Input::AnyKeyWentDown()
                    : one.kind == ControllerKind::Mouse    ? MouseUsed()
                                                           : false;
        // `players` is empty until ready, and -1 is nobody, so both are checked before indexing.
        if (used && ready && one.player >= 0) players[static_cast<size_t>(one.player)].Use(one);
    }
}

void Controllers::Clear() {
    // Controllers die with `all`, so references from Connect and pointers from Joystick or Custom
    // must not be used afterwards.
    connected.Clear();
    disconnected.Clear();
    changes.clear();
    joysticks.clear();
    players.clear();
    all.clear();
    ready = false;
}
