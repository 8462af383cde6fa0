/*
 * Follows the left mouse button and the touches as fingers and raises gesture events for them.
 * Each frame BeginFrame hands every source to Press, Move or Lift, which keep one Finger per
 * source in a shared list. Move and Lift both go through Follow, which decides when a finger
 * starts to swipe. Pinch runs last, on the first two fingers still in the list and on the mouse
 * wheel.
 */
#include "engine/input/Gestures.h"

#include <algorithm>
#include <array>

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"

// `gesture` is what handlers are told and stands still until a swipe begins; `place` and `way`
// follow the real finger, so a pinch works from the first pixel.
struct Gestures::Finger {
    Gesture gesture;
    int source = 0;       // a touch, or the mouse
    bool swiping = false, alone = true;
    Vector2 place, way;   // where it really is, and from where it came there in the last frame
};

namespace {

constexpr int Mouse = -1;                                   // as a source
constexpr double LongestTap = 0.35, DoubleTapPause = 0.3;   // s of real time
constexpr float WheelPinch = 60;                            // pixels a notch stands for

struct {
    Vector2 position;
    double when = -1;
} lastTap;

const EngineHook clear(Engine::Moment::ClearState, [] {
    for (auto* event : {&Gestures::touchStarted, &Gestures::touchHeld, &Gestures::touchEnded, &Gestures::touchCancelled,
                        &Gestures::swipeStarted, &Gestures::swiped, &Gestures::swipeEnded, &Gestures::dragStarted,
                        &Gestures::simpleTapped, &Gestures::doubleTapped, &Gestures::pinched}) {
        event->Clear();
    }
    Gestures::detectInterface = true;
    Gestures::pickLayers = LayerMask::All();
    lastTap = {};
    Gestures::Clear();
});

// How far a finger may stray before it swipes: about 2 mm, and never less than an unsteady mouse needs.
float SwipeThreshold() { return std::max(Screen::dotsPerInch * 0.08f, 6.0f); }

bool IsDown(int source) {
    const auto isIt = [source](const Touch& touch) { return touch.finger == source; };
    return source == Mouse ? Input::Held(MouseButton::Left) : std::ranges::any_of(Input::Touches(), isIt);
}

// The collider nearest to the viewer on the game's plane.
Ref<Object> ColliderAt(Vector2 screen) {
    Ref<Camera> camera = Camera::Main();
    Ref<Collider> front = camera ? Physics::FrontAt(camera->ScreenToPlane(screen), Gestures::pickLayers) : nullptr;
    return front ? front->object : nullptr;
}

SwipeDirection DirectionOf(Vector2 swipe) {
    if (swipe.Length() < 1) return SwipeDirection::Other;
    int eighth = RoundToInt(AngleOf(swipe) / 45);
    // Relies on the order of SwipeDirection, counterclockwise from Right = 1. An angle of 90 gives
    // 2, so 3, Up; -90 gives -2, wrapped to 6, so 7, Down.
    return static_cast<SwipeDirection>(1 + (eighth + 8) % 8);
}

}

std::vector<Gestures::Finger>& Gestures::Fingers() {
    static std::vector<Finger> fingers;
    return fingers;
}

int Gestures::TouchCount() { return static_cast<int>(Fingers().size()); }

Vector3 Gesture::WorldPoint(const Camera& camera, float distance) const {
    return camera.ScreenToWorld({position.x, position.y, std::fabs(distance)});
}

void Gestures::Clear() { Fingers().clear(); }

void Gestures::BeginFrame() {
    if (Input::WentDown(MouseButton::Left)) Press(Mouse, Input::Pointer());
    else if (Input::WentUp(MouseButton::Left)) Lift(Mouse, Input::Pointer(), Input::FocusLost());
    else Move(Mouse, Input::Pointer());
    for (const Touch& touch : Input::Touches()) {
        switch (touch.phase) {
            case TouchPhase::Began: Press(touch.finger, touch.position); break;
            case TouchPhase::Moved:
            case TouchPhase::Resting: Move(touch.finger, touch.position); break;
            case TouchPhase::Ended:
            case TouchPhase::Cancelled: Lift(touch.finger, touch.position, touch.phase == TouchPhase::Cancelled); break;
        }
    }
    Pinch();
}

Gestures::Finger* Gestures::Find(int source) {
    for (Finger& finger : Fingers()) {
        if (finger.source == source) return &finger;
    }
    return nullptr;
}

void Gestures::Press(int source, Vector2 position) {
    std::vector<Finger>& fingers = Fingers();
    // Backwards, because Lift erases the finger and shifts those after it.
    for (size_t i = fingers.size(); i-- > 0;) {
        if (fingers[i].source == source || !IsDown(fingers[i].source)) Lift(fingers[i].source, fingers[i].place, true);   // lifted unseen, behind a hidden window
    }
    int number = 0;
    while (std::any_of(fingers.begin(), fingers.end(), [&](const Finger& one) { return one.gesture.finger == number; })) ++number;
    Finger& finger = fingers.emplace_back();
    finger.source = source;
    Gesture& gesture = finger.gesture;
    gesture.since = Time::RealNow();
    gesture.finger = number;
    gesture.start = gesture.position = finger.place = position;
    if (detectInterface && interfaceAt) gesture.picked = interfaceAt(position);
    // Must come before the collider is looked up, which fills `picked` as well.
    gesture.overInterface = gesture.picked != nullptr;
    if (!gesture.picked) gesture.picked = ColliderAt(position);
    // A thumb on the interface, as on a stick, spoils no tap beside it.
    const bool alone = std::ranges::count_if(fingers, [](const Finger& one) { return !one.gesture.overInterface; }) < 2;
    // The new finger is already counted. Once two are down beside the interface, all lose `alone`
    // for good: when one lifts, the other still can't tap.
    for (Finger& one : fingers) {
        one.gesture.touchCount = TouchCount();
        one.alone = one.alone && alone;
    }
    touchStarted.RaiseGuarded(gesture);
}

void Gestures::Follow(Finger& finger, Vector2 position) {
    Gesture& gesture = finger.gesture;
    finger.way = position - finger.place;
    finger.place = position;
    gesture.deltaTime = Time::Delta();
    gesture.touchCount = TouchCount();
    // Measured from the start, not from the last frame, so a slow drift adds up to a swipe. At 400
    // dots per inch it takes more than 32 pixels.
    bool begins = !finger.swiping && Distance(gesture.start, position) > SwipeThreshold();
    if (!finger.swiping && !begins) return;
    finger.swiping = true;
    // In the frame a swipe begins, `delta` holds that frame's step only, while `swipe` holds the
    // whole way. With a threshold of 12, going from 100 to 110 to 120 gives a delta of 10 and a
    // swipe of 20.
    gesture.delta = finger.way;
    gesture.position = position;
    gesture.swipe = position - gesture.start;
    gesture.direction = DirectionOf(gesture.swipe);
    if (!begins) return;
    swipeStarted.RaiseGuarded(gesture);
    if (gesture.picked) dragStarted.RaiseGuarded(gesture);
}

void Gestures::Move(int source, Vector2 position) {
    Finger* finger = Find(source);
    if (!finger) return;
    Follow(*finger, position);
    const Gesture& gesture = finger->gesture;
    touchHeld.RaiseGuarded(gesture);
    if (finger->swiping) swiped.RaiseGuarded(gesture);
}

void Gestures::Lift(int source, Vector2 position, bool cancelled) {
    Finger* finger = Find(source);
    if (!finger) return;
    // The last step counts too: a finger that passes the threshold as it lifts starts and ends a
    // swipe, and is no tap.
    Follow(*finger, position);
    Gesture& gesture = finger->gesture;
    gesture.cancelled = cancelled;
    if (finger->swiping) swipeEnded.RaiseGuarded(gesture);
    if (cancelled) touchCancelled.RaiseGuarded(gesture);
    touchEnded.RaiseGuarded(gesture);
    if (!finger->swiping && !cancelled && finger->alone && Time::RealNow() - gesture.since <= LongestTap) {
        simpleTapped.RaiseGuarded(gesture);
        // The pause runs from the last tap's lift to this one's touch down. A double tap resets
        // `when` to -1, so three quick taps give one double tap, and the third starts afresh.
        bool second = lastTap.when >= 0 && gesture.since - lastTap.when <= DoubleTapPause &&
                      Distance(lastTap.position, position) < 4 * SwipeThreshold();
        if (second) doubleTapped.RaiseGuarded(gesture);
        lastTap = {position, second ? -1 : Time::RealNow()};
    }
    // Erased after the events, so that TouchCount still includes this finger while handlers run.
    Fingers().erase(Fingers().begin() + (finger - Fingers().data()));
}

void Gestures::Pinch() {
    const std::vector<Finger>& fingers = Fingers();
    if (fingers.size() >= 2) {
        const Finger &a = fingers[0], &b = fingers[1];
        Gesture both = b.gesture;
        both.overInterface = a.gesture.overInterface || b.gesture.overInterface;
        // Taking `way` off gives the places of the last frame. If one finger goes from 100 to 90
        // and the other from 200 to 220, the pinch is 130 - 100 = 30.
        both.pinch = Distance(a.place, b.place) - Distance(a.place - a.way, b.place - b.way);
        if (both.pinch != 0) pinched.RaiseGuarded(both);
    }
    // A wheel turned over a list scrolls that list.
    if (Input::Wheel() == 0 || (detectInterface && interfaceAt && interfaceAt(Input::Pointer()))) return;
    // A made-up gesture that belongs to no finger in the list; two notches give a pinch of 120.
    Gesture wheel;
    wheel.start = wheel.position = Input::Pointer();
    wheel.touchCount = 2;
    wheel.deltaTime = Time::Delta();
    wheel.pinch = Input::Wheel() * WheelPinch;
    pinched.RaiseGuarded(wheel);
}
