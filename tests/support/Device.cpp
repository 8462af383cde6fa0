/*
 * Turns what a test wants, such as steering, firing or a key, into the raw input of a gamepad, of
 * mouse and keyboard, or of fingers, as chosen by with. Steering, pointing and swiping go on over
 * many frames, so they keep their state between calls and tell a beginning, a move and an end
 * apart by it. A zero thumb or swipe means that this finger is up. Clicks, taps and strikes go
 * down and up within one call.
 */
#include "tests/support/Device.h"

#include <algorithm>
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/input/Gestures.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/MyVirtualJoyControll.h"
#include "game/ship/guns/ObslugaDzialek.h"

// Each finger has a number of its own, so that one can steer while another points or taps.
static constexpr int Thumb = 1, Pointing = 2, Tapping = 3, Swiping = 4;   // fingers

Device::Device(With with) : with(with) {
    if (with == With::Gamepad) pad = &Controllers::Connect("pad", "Gamepad");
}

// Stroke after stroke across the world. The lander flies to where a stroke ends, so there it rests.
void Device::Draw(Vector2 way) {
    constexpr float Far = 0.12f, Long = 200;   // world units a frame; pixels
    constexpr int FliesThere = 60;             // frames
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // The exchange also keeps steered up to date, on every call, even when the captain is on foot
    // and turns isn't used.
    const bool flies = !captain || !captain->Active(), turns = std::exchange(steered, way) != way;
    const Ref<Camera> camera = Camera::Main();
    // Pixels for one world unit. On a screen 720 high with a shown half height of 6 it is 60, so a
    // step is 7.2 pixels a frame, and the 28th move, at 201.6, passes Long. Without a camera the
    // step is zero.
    const float unit = camera ? Screen::Size().y / (2 * camera->ShownHalfHeight()) : 0;   // pixels
    const Vector2 step = way.Normalized() * Far * unit;
    // On foot a stroke ends as soon as it is longer than Long. In flight the finger first rests
    // there for more than 60 frames; rests counts only then, because the conditions before it must
    // hold first.
    const bool ends = Distance(thumb, drawnFrom) > Long && (!flies || ++rests > FliesThere);
    // Lifting sets thumb to zero, so the next call can begin a new stroke. On foot a new direction
    // simply bends the stroke; in flight it ends it.
    if (thumb != Vector2() && (way == Vector2() || (flies && turns) || ends)) return Input::TouchEnded(Thumb, std::exchange(thumb, Vector2()));
    if (way == Vector2()) return;
    if (thumb == Vector2()) {
        EndSwipe();
        rests = 0;
        // Begins in the middle of the screen and goes down by 40 until no interface is under it:
        // 360, 320, 280 on a screen 720 high.
        for (drawnFrom = Screen::Size() / 2; Gestures::OverInterface(drawnFrom) && drawnFrom.y > 0;) drawnFrom.y -= 40;   // below a button
        return Input::TouchBegan(Thumb, thumb = drawnFrom);
    }
    // This frame's move; the frame that put the finger down didn't move it. Past Long the finger
    // stays where it is.
    if (Distance(thumb, drawnFrom) <= Long) Input::TouchMoved(Thumb, thumb += step);
}

void Device::Steer(Vector2 way) {
    // Stands before the comparison with steered, since a stroke needs its next move in every
    // frame, even if the way stays the same.
    if (with == With::Finger && ControlSystemManager::ActiveType() == ControlType::ScreenRelativeDrag) return Draw(way);
    // Without a stick on the screen the wish becomes zero, which also lifts a thumb that is still
    // down.
    if (with == With::Finger && !MyVirtualJoyControll::Instance) way = {};
    if (way == steered) return;
    EndSwipe();
    steered = way;
    if (with == With::Gamepad) {
        Controllers::AxisMoved(*pad, PadAxis::LeftX, way.x);
        Controllers::AxisMoved(*pad, PadAxis::LeftY, way.y);
    } else if (with == With::Finger) {
        constexpr Vector2 Stick(220, 200);
        constexpr float Reach = 84;   // pixels; beyond its rim the stick would follow
        // The length is cut to 1, so (1, 0) and (3, 0) both put the thumb at (304, 200). A zero
        // way puts it to zero, which means lifted.
        const Vector2 before = std::exchange(thumb, way == Vector2() ? Vector2() : Stick + way.Normalized() * std::min(way.Length(), 1.0f) * Reach);
        if (thumb == Vector2()) return Input::TouchEnded(Thumb, before);
        // The finger goes down in the middle of the stick and is moved out from there.
        if (before == Vector2()) Input::TouchBegan(Thumb, Stick);
        Input::TouchMoved(Thumb, thumb);
    } else {
        // Only keys whose state differs are sent. A way of (0.7, 0.7) holds D and W, (0.9, 0.3)
        // holds D alone.
        for (auto [key, on] : {std::pair{Key::A, way.x < -0.4f}, {Key::D, way.x > 0.4f}, {Key::S, way.y < -0.4f}, {Key::W, way.y > 0.4f}}) {
            if (on != Input::Held(key)) Input::KeyChanged(key, on);
        }
    }
}

// The gamepad aims by way, the mouse and the finger by at. Letting go puts the stick and the
// trigger back to 0.
void Device::Fire(bool on, Vector2 at, Vector2 way) {
    if (with == With::Gamepad) {
        Controllers::AxisMoved(*pad, PadAxis::RightX, on ? way.x : 0);
        Controllers::AxisMoved(*pad, PadAxis::RightY, on ? way.y : 0);
        Controllers::AxisMoved(*pad, PadAxis::RightTrigger, on ? 1 : 0);
    } else if (with == With::Finger) {
        const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
        // The aim lies above the finger, so the finger goes lower than the target, but not below
        // two thirds of its height. With an offset of 120, a target at 600 gives 480, and one at
        // 300 gives 200 instead of 180.
        if (ObslugaDzialek::HoldsCaptain()) at.y = std::max(at.y - ObslugaDzialek::AboveFinger(), at.y / 1.5f);
        // While the joystick isn't blocked, the finger doesn't fire, and a touch that is already
        // down ends.
        Touch(on && controls && controls->IsVirtualJoystickBlocked(), at);
    } else {
        Touch(on, at);
    }
}

// Meant to be called again and again: points and the held button remember the last state, so going
// down and lifting are sent once each, and moves in between. Letting go when nothing is down sends
// nothing to the finger or the button.
void Device::Touch(bool on, Vector2 at) {
    if (with == With::Finger) {
        if (on && points) Input::TouchMoved(Pointing, at);
        else if (on) Input::TouchBegan(Pointing, at);
        else if (points) Input::TouchEnded(Pointing, at);
        points = on;
    } else {
        if (on) Input::PointerMovedTo(at);
        if (on != Input::Held(MouseButton::Left)) Input::MouseChanged(MouseButton::Left, on);
    }
}

// --- Single presses

Vector2 Device::PlaceOf(const Object& element) {
    const RectTransform& rect = *RectTransform::Of(element);
    const Ref<Camera> camera = rect.GetCanvas()->ViewCamera();
    // With a camera the canvas lies in the world and has to be projected; without one its
    // coordinates are already pixels.
    return camera ? camera->WorldToScreen(rect.WorldCenter()).XY() : rect.WorldCenter().XY();
}

void Device::EndSwipe() {
    pulled = false;
    if (swipe != Vector2()) Input::TouchEnded(Swiping, std::exchange(swipe, Vector2()));
}

// A finger goes down and begins to move; then it pulls; then it lifts, at rest, so that the list stays there.
bool Device::BringIntoView(const Object& element) {
    // True means that the element can be pressed now; after false, let a frame pass and call
    // again. One swipe takes three calls, to go down, to pull and to lift, and the next call looks
    // whether that was enough.
    const Ref<ScrollView> list = element.GetAbove<ScrollView>();
    if (!list) return true;
    const Rect view = (list->viewport ? list->viewport : list->object->Get<RectTransform>())->WorldRect();
    const Vector2 place = PlaceOf(element), middle = view.Center(), most = view.Size() * 0.8f;
    // One pull covers at most 80 percent of the view. With a view 500 high around 400 and an
    // element at -200, 600 would be needed and 400 is pulled, so it takes another swipe. An axis
    // that the list doesn't scroll stays 0.
    const Vector2 by(list->horizontal ? Clamp(middle.x - place.x, -most.x, most.x) : 0, list->vertical ? Clamp(middle.y - place.y, -most.y, most.y) : 0);
    if (swipe == Vector2()) {
        if (view.Contains(place)) return true;
        // Starts half the pull before the middle, so that the whole stroke lies around the middle
        // and inside the view.
        const Vector2 from = middle - by / 2;
        swipe = from + by.Normalized() * 30;
        Input::TouchBegan(Swiping, from);
        Input::TouchMoved(Swiping, swipe);
    } else if (!pulled) {
        // The pull is measured anew here, as the list may already have followed the first 30
        // pixels.
        Input::TouchMoved(Swiping, swipe += by);
        pulled = true;
    } else {
        EndSwipe();
    }
    return false;
}

void Device::ClickOn(Vector2 at) const {
    if (with == With::Finger) return TapOn(at);
    Input::PointerMovedTo(at);
    for (bool down : {true, false}) Input::MouseChanged(MouseButton::Left, down);
}

void Device::TapOn(Vector2 at) {
    Input::TouchBegan(Tapping, at);
    Input::TouchEnded(Tapping, at);
}

// Finds what a finger would tap to do the work of a key. For Enter the pointing hand comes first,
// then the selected element if it can be reached, then the first one, and only then a name. It
// gives null when nothing fits.
Ref<Object> Device::ShownFor(Key key) {
    if (key == Key::Enter) {
        if (const Ref<Object> hand = FindObject("PointingHand(Clone)")) return hand->Parent();   // it shows him
        const Ref<EventSystem> events = EventSystem::Current();
        const Ref<Object> selected = events ? events->Selected() : nullptr;
        const Ref<Control> control = selected ? selected->Get<Control>() : nullptr;
        if (control && EventSystem::Reachable(*control)) return selected;
        if (const Ref<Object> first = EventSystem::First()) return first;
    }
    static const std::map<Key, std::vector<std::string_view>> Names{
        {Key::Enter, {"Plus"}}, {Key::Escape, {"Close", "Exit", "CloseButton", "Back", "No thanks", "Walk", "Main"}}, {Key::E, {"Use"}}, {Key::F, {"Use2"}},
        {Key::G, {"Action"}}, {Key::I, {"Face"}}, {Key::Q, {"Another"}}};
    const auto names = Names.find(key);
    if (names == Names.end()) return nullptr;
    // The order of the names decides, not that of the controls: a reachable Close is taken before
    // a Back.
    for (std::string_view name : names->second) {
        for (const Control* control : Control::All()) {
            if (control->object->name == name && EventSystem::Reachable(*control)) return control->object;
        }
    }
    return nullptr;
}

// Tells whether there was anything to press. A finger needs a fitting element on the screen and a
// gamepad a button for the key, so F gives false there; the keyboard takes every key.
bool Device::Strike(Key key) {
    static const std::map<Key, PadButton> Buttons{{Key::Enter, PadButton::A}, {Key::Escape, PadButton::B}, {Key::G, PadButton::B}, {Key::E, PadButton::X}, {Key::Q, PadButton::LeftShoulder},
                                                  {Key::I, PadButton::Y}, {Key::Left, PadButton::Left}, {Key::Right, PadButton::Right},
                                                  {Key::Up, PadButton::Up}, {Key::Down, PadButton::Down}};
    if (with == With::Finger) {
        const Ref<Object> shown = ShownFor(key);
        if (shown) TapOn(*shown);
        return shown.Alive();
    }
    const auto button = Buttons.find(key);
    // Has to come before the loop, which reads the button that was found. The keyboard doesn't
    // need one.
    if (with == With::Gamepad && button == Buttons.end()) return false;
    for (bool down : {true, false}) {
        if (with == With::Gamepad) Controllers::ButtonChanged(*pad, button->second, down);
        else Input::KeyChanged(key, down);
    }
    return true;
}
