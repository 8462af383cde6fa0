/*
 * Adds a following base, a response curve and see-through rest to TouchJoystick. The control type
 * is asked anew at each use, so the mode may change between two events of one touch. A touch
 * passes Hit, Down and then Move, and each of them asks whether a window blocks input. Losing the
 * focus or being disabled ends a touch through CancelImprovedTouch.
 */
#include "game/hud/ImprovedVirtualJoystick.h"

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/TouchRotation.h"
#include "game/hud/SeeThrough.h"

DESCRIBE_FROM(ImprovedVirtualJoystick, TouchJoystick, radialDeadZone, rangeMultiplier, responseExponent, opacityOverThings, opacityOverMarks)

bool ImprovedVirtualJoystick::IsImprovedMode() const { return ControlSystemManager::ActiveType() == ControlType::VirtualJoystickV2; }

bool ImprovedVirtualJoystick::IsInputBlocked() const {
    return ControlSystemManager::Instance && ControlSystemManager::Instance->IsVirtualJoystickBlocked();
}

bool ImprovedVirtualJoystick::Hit(Vector2 local) { return !IsInputBlocked() && !OnSimpleTapBtn::IsAt(object->PointToWorld(local).XY()); }

void ImprovedVirtualJoystick::OnEnable() {
    // Update overwrites restOpacity, so the configured value is taken only once; a later enabling
    // could find a lowered one.
    if (opacityOverNothing == 0) opacityOverNothing = restOpacity;
    TouchJoystick::OnEnable();
    Engine::focusChanged.Add(this, &ImprovedVirtualJoystick::OnFocusChanged);
}

float ImprovedVirtualJoystick::OpacityOverWorld() const {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || !background) return opacityOverNothing;
    const Rect covered = background->WorldRect();   // of an overlay: pixels
    // Marks are asked for first, as they call for the fainter look even where the physics box
    // would also hit.
    if (SeeThrough::HidesSomebody(covered)) return opacityOverMarks;
    const Vector2 low = camera->ScreenToPlane(covered.Min(), 0), high = camera->ScreenToPlane(covered.Max(), 0);
    return Physics::OverlapBox((low + high) / 2, high - low) ? std::min(opacityOverThings, opacityOverNothing) : opacityOverNothing;
}

void ImprovedVirtualJoystick::Update() {
    if (activePointer == NoPointer) restOpacity = OpacityOverWorld();
    TouchJoystick::Update();
}

void ImprovedVirtualJoystick::OnDisable() {
    Engine::focusChanged.Remove(this, &ImprovedVirtualJoystick::OnFocusChanged);
    if (IsImprovedMode()) CancelImprovedTouch(false);
    TouchJoystick::OnDisable();
}

void ImprovedVirtualJoystick::OnFocusChanged(bool focused) {
    if (!focused && IsImprovedMode()) CancelImprovedTouch(true);
}

void ImprovedVirtualJoystick::CancelImprovedTouch(bool invokePointerUpEvent) {
    // Read before activePointer is cleared: released is raised only if a finger was down, so a
    // second cancel stays silent.
    bool owned = activePointer != NoPointer;
    activePointer = NoPointer;
    Reset();
    if (owned && invokePointerUpEvent) released.Raise();
}

void ImprovedVirtualJoystick::Down(int pointer, Vector2 place) {
    if (!IsInputBlocked()) TouchJoystick::Down(pointer, place);
}

void ImprovedVirtualJoystick::Move(Vector2 place) {
    // A window may open in mid-drag, when Hit and Down are already past; this ends the touch, in
    // the plain mode too.
    if (IsInputBlocked()) return CancelImprovedTouch(true);
    if (!IsImprovedMode()) return TouchJoystick::Move(place);

    Vector2 by = place - neutral;
    // Before the length is taken, so a locked axis neither adds strength nor drags the base along.
    if (!horizontal) by.x = 0;
    if (!vertical) by.y = 0;
    float most = EffectiveMaxRange();
    if (by.Length() > most) {   // the base comes along, so that turning back answers at once
        Vector2 kept = by.Normalized() * most;
        neutral += by - kept;
        by = kept;
        if (background) background->object->SetLocalPosition(neutral);
    }
    // Strength starts from 0 at the dead zone's rim, without a jump: with 0.12 and 1.2, way 0.56
    // gives 0.44 / 0.88 = 0.5, then about 0.44. The test for beyond <= 0 also keeps pow from a
    // negative base.
    float way = std::min(by.Length() / most, 1.0f), beyond = way - radialDeadZone;
    RawValue = beyond <= 0 ? Vector2() : by.Normalized() * std::pow(beyond / (1 - radialDeadZone), responseExponent);
    MoveKnob(neutral, by);
    dragged.Raise();
}
