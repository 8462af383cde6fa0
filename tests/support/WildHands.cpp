/*
 * Feeds the game random input that can be repeated: in each frame keys, mouse, fingers and gamepad
 * roll their dice and send what comes of it. The sets remember what is down, so that a press is
 * followed by its own release. All draws come from one generator, so one more draw, or another
 * order, changes everything after it for the same seed.
 */
#include "tests/support/WildHands.h"

#include "engine/ui/Control.h"
#include "engine/window/Screen.h"

Vector2 WildHands::Place() {
    const std::vector<Control*>& controls = Control::All();
    // The list is checked first, because Pick needs a count of at least 1.
    if (!controls.empty() && Chance(0.5f))   // often on something that can be pressed
        return RectTransform::Of(*controls[static_cast<size_t>(Pick(static_cast<int>(controls.size())))]->object)->WorldCenter().XY();
    return {static_cast<float>(Pick(Screen::width)), static_cast<float>(Pick(Screen::height))};
}

void WildHands::Move() {
    UseKeys();
    UseMouse();
    UseFingers();
    UsePad();
    // About once in 2000 frames. The sets are emptied without sending releases, so nothing pressed
    // before is lifted later.
    if (Chance(0.0005f)) {
        Input::LoseFocus();
        keys.clear();
        buttons.clear();
        fingers.clear();
    }
}

void WildHands::UseKeys() {
    if (Chance(0.06f)) {
        static constexpr Key Usual[] = {Key::W, Key::A, Key::S, Key::D, Key::Space, Key::Enter, Key::Escape, Key::Left, Key::Right, Key::Up, Key::Down};
        // The other keys run from number 4 to Count - 1.
        Key key = Chance(0.7f) ? Usual[Pick(std::size(Usual))] : static_cast<Key>(4 + Pick(static_cast<int>(Key::Count) - 4));
        // A key that is already down isn't sent a second time.
        if (keys.insert(key).second) Input::KeyChanged(key, true);
    }
    if (!keys.empty() && Chance(0.05f)) {
        auto lifted = std::next(keys.begin(), Pick(static_cast<int>(keys.size())));
        Input::KeyChanged(*lifted, false);
        keys.erase(lifted);
    }
    if (Chance(0.01f)) Input::TextTyped(Chance(0.5f) ? "a" : "\xC5\xBC\xF0\x9F\x9A\x80");
}

void WildHands::UseMouse() {
    if (Chance(0.05f)) Input::PointerMovedTo(Place());
    if (Chance(0.05f)) {
        // 0 to 7 give button 0, 8 and 9 give button 1: four to one.
        auto button = static_cast<MouseButton>(Pick(10) / 8);   // mostly the left one
        // Each draw switches the button: if it was already held, the insertion fails, and it is
        // let go instead.
        bool down = buttons.insert(button).second;
        if (!down) buttons.erase(button);
        Input::MouseChanged(button, down);
    }
    if (Chance(0.01f)) Input::WheelTurned(Chance(0.5f) ? 1.0f : -1.0f);
}

void WildHands::UseFingers() {
    // Three fingers at most, each with a new number. Half of them rest, the others go up to 20
    // pixels a frame along each axis.
    if (Chance(0.03f) && fingers.size() < 3) {
        int id = ++lastFinger;
        fingers[id] = {Place(), Chance(0.5f) ? Vector2() : Vector2(static_cast<float>(Pick(41) - 20), static_cast<float>(Pick(41) - 20))};
        Input::TouchBegan(id, fingers[id].at);
    }
    // No step in the loop's head, since erase already returns the next finger. Each one moves
    // before it may lift, so it ends where it has got to.
    for (auto finger = fingers.begin(); finger != fingers.end();) {
        finger->second.at += finger->second.way;
        if (Chance(0.06f)) {
            Input::TouchEnded(finger->first, finger->second.at);
            finger = fingers.erase(finger);
        } else {
            if (finger->second.way != Vector2()) Input::TouchMoved(finger->first, finger->second.at);
            ++finger;
        }
    }
}

void WildHands::UsePad() {
    if (!pad) {
        if (Chance(0.002f)) pad = &Controllers::Connect("wild", "Pad");
        return;
    }
    // An axis jumps to -1, 0 or 1, with nothing between.
    if (Chance(0.03f)) Controllers::AxisMoved(*pad, static_cast<PadAxis>(Pick(static_cast<int>(PadAxis::Count))), static_cast<float>(Pick(3) - 1));
    if (Chance(0.05f)) {
        auto button = static_cast<PadButton>(Pick(static_cast<int>(PadButton::Right) + 1));
        bool down = padButtons.insert(button).second;
        if (!down) padButtons.erase(button);
        Controllers::ButtonChanged(*pad, button, down);
    }
    // `pad` is null before the controller goes, so the next frame can't use it and waits for a new
    // one.
    if (Chance(0.001f)) Controllers::Disconnect(*std::exchange(pad, nullptr));
}
