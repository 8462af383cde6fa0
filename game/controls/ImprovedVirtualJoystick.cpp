/*
 * Steers the on-screen joystick in its VirtualJoystickV2 mode and leaves the other modes to
 * TouchJoystick. A finger enters through Down, and Move turns its place into RawValue, moves the
 * knob and raises dragged. While the joystick is blocked no new touch starts, and one under way is
 * cancelled at its next Move. Losing focus or being disabled also cancels the touch in this mode.
 */
#include "game/controls/ImprovedVirtualJoystick.h"

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE_FROM(ImprovedVirtualJoystick, TouchJoystick, radialDeadZone, rangeMultiplier, responseExponent)

bool ImprovedVirtualJoystick::IsImprovedMode() const {
    return ControlSystemManager::Instance && ControlSystemManager::Instance->ActiveControlType == ControlType::VirtualJoystickV2;
}

bool ImprovedVirtualJoystick::IsInputBlocked() const {
    return ControlSystemManager::Instance && ControlSystemManager::Instance->IsVirtualJoystickBlocked();
}

void ImprovedVirtualJoystick::OnEnable() {
    TouchJoystick::OnEnable();
    Engine::focusChanged.Add(this, &ImprovedVirtualJoystick::OnFocusChanged);
}

void ImprovedVirtualJoystick::OnDisable() {
    Engine::focusChanged.Remove(this, &ImprovedVirtualJoystick::OnFocusChanged);
    // Without the released event here, unlike on a loss of focus.
    if (IsImprovedMode()) CancelImprovedTouch(false);
    TouchJoystick::OnDisable();
}

void ImprovedVirtualJoystick::OnFocusChanged(bool focused) {
    if (!focused && IsImprovedMode()) CancelImprovedTouch(true);
}

void ImprovedVirtualJoystick::CancelImprovedTouch(bool invokePointerUpEvent) {
    // Read before the pointer is cleared. A second cancel then finds NoPointer and raises nothing,
    // so released comes once per touch.
    bool owned = activePointer != NoPointer;
    activePointer = NoPointer;
    Reset();
    if (owned && invokePointerUpEvent) released.Raise();
}

void ImprovedVirtualJoystick::Down(int pointer, Vector2 place) {
    if (!IsInputBlocked()) TouchJoystick::Down(pointer, place);
}

void ImprovedVirtualJoystick::Move(Vector2 place) {
    if (IsInputBlocked()) return CancelImprovedTouch(true);
    if (!IsImprovedMode()) return TouchJoystick::Move(place);

    Vector2 by = place - neutral;
    if (!horizontal) by.x = 0;
    if (!vertical) by.y = 0;
    float most = EffectiveMaxRange();
    if (by.Length() > most) {   // the base comes along, so that turning back answers at once
        Vector2 kept = by.Normalized() * most;
        // With a range of 100 and a finger 150 to the right, the base moves 50 and the knob stays
        // 100 from it.
        neutral += by - kept;
        by = kept;
        if (background) background->object->SetLocalPosition(neutral);
    }
    float way = std::min(by.Length() / most, 1.0f), beyond = way - radialDeadZone;
    // Counts from the edge of the dead zone, so the value grows from 0 without a jump. With a dead
    // zone of 0.2 and an exponent of 2, a way of 0.6 gives 0.4 / 0.8 = 0.5, then 0.25.
    RawValue = beyond <= 0 ? Vector2() : by.Normalized() * std::pow(beyond / (1 - radialDeadZone), responseExponent);
    MoveKnob(neutral, by);
    dragged.Raise();
}
