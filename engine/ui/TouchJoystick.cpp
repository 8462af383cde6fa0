/*
 * Turns one finger into a vector at most 1 long. A press claims the stick and sets neutral to the
 * touched place, Update follows that finger and feeds Move, and lifting it puts everything home.
 * activePointer decides what Update does: while held, the knob follows; while free, the stick goes
 * home again whenever its resting place has shifted. valueChanged goes out at the end of each
 * Update, once the value is settled.
 */
#include "engine/ui/TouchJoystick.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/window/Screen.h"

DESCRIBE_FROM(TouchJoystick, Graphic, background, knob, horizontal, vertical, range, restOpacity, pressedOpacity,
              pressed, dragged, released, valueChanged)

float TouchJoystick::ComputedMaxRange() const {
    // A background 240 wide gives 120; with neither a range nor a background it is 100.
    return range > 0 ? range : background ? background->Size().x / 2 : 100;
}

void TouchJoystick::OnEnable() {
    Graphic::OnEnable();
    opacity = restOpacity;
    if (background) authored = Vector2(background->LocalPosition()) - Rectangle().GetRect().Min();
    Reset();
}

void TouchJoystick::OnDisable() {
    activePointer = NoPointer;
    Reset();
    Graphic::OnDisable();
}

// The phone may have been turned meanwhile.
Vector2 TouchJoystick::Home() const {
    Vector2 corner, safe;
    // Both corners must convert, or no shift is made. A safe area that begins at the screen's
    // corner shifts by zero.
    const bool known = Rectangle().ScreenToLocal({}, corner) && Rectangle().ScreenToLocal(Screen::safeArea.Min(), safe);
    return Rectangle().GetRect().Min() + authored + (known ? safe - corner : Vector2());
}

void TouchJoystick::Reset() {
    RawValue = {};
    const Vector2 home = neutral = Home();
    if (background) background->object->SetLocalPosition(home);
    if (knob) knob->object->SetLocalPosition(home);
}

void TouchJoystick::MoveKnob(Vector2 from, Vector2 by) {
    if (knob) knob->object->SetLocalPosition(from + by);
}

void TouchJoystick::OnPointerDown(PointerEvent& event) {
    Vector2 place;
    if (event.Left() && Rectangle().ScreenToLocal(event.position, place)) Down(event.pointer, place);
}

void TouchJoystick::OnPointerUp(PointerEvent& event) { Up(event.pointer); }

// The finger is followed from its first pixel on, also at rest, not only once it counts as a drag.
void TouchJoystick::Update() {
    if (activePointer != NoPointer) {
        // The pointer's place stands unless a touch carries the claimed number.
        Vector2 screen = Input::Pointer(), place;
        for (const Touch& touch : Input::Touches()) {
            if (touch.finger == activePointer) screen = touch.position;
        }
        if (Rectangle().ScreenToLocal(screen, place)) Move(place);
    } else if (neutral != Home()) {
        Reset();
    }
    // 5 a second: from 0.6 to 1 takes 0.08 s.
    opacity = MoveTowards(opacity, activePointer == NoPointer ? restOpacity : pressedOpacity, Time::RealDelta() * 5);
    for (const Ref<RectTransform>& part : {background, knob}) {
        Ref<OpacityGroup> group = part ? part->object->Get<OpacityGroup>() : nullptr;
        if (group && group->Alpha() != opacity) group->SetAlpha(opacity);
    }
    valueChanged.Raise(RawValue);
}

void TouchJoystick::Down(int pointer, Vector2 place) {
    // A second finger changes nothing until the first lifts.
    if (activePointer != NoPointer) return;
    activePointer = pointer;
    neutral = place;
    RawValue = {};
    if (background) background->object->SetLocalPosition(place);
    MoveKnob(place, {});
    pressed.Raise();
}

void TouchJoystick::Move(Vector2 place) {
    Vector2 by = place - neutral;
    // Dropped before the clamp, so a locked axis uses up none of the reach: with vertical off and
    // a range of 100, (90, 300) becomes (90, 0) and the value 0.9.
    if (!horizontal) by.x = 0;
    if (!vertical) by.y = 0;
    by = ClampLength(by, ComputedMaxRange());
    RawValue = by / ComputedMaxRange();
    MoveKnob(neutral, by);
    dragged.Raise();
}

void TouchJoystick::Up(int pointer) {
    if (pointer != activePointer) return;
    activePointer = NoPointer;
    // The value is zero again before listeners of released are called.
    Reset();
    released.Raise();
}
