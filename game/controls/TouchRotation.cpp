/*
 * Turns gestures and movement into rotations, camera distance and taps on world objects. The
 * components work independently; most add their handlers to Gestures in OnEnable and take them off
 * in OnDisable. RotZBaseSwipe eases towards a swipe, RotZBaseSwipe2 snaps to eighths, and
 * RotZBaseOnVelocity needs no input because it follows its own motion. PitchSterowanieKamera
 * changes the camera's distance, and OnSimpleTapBtn raises one event for a tap or an input action.
 */
#include "game/controls/TouchRotation.h"

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(RotZBaseSwipe, MyFunctionSkr, TargetToRot)
DESCRIBE(RotZBaseSwipe2, MyFunctionSkr, TargetToRot, rotationSpeed)
DESCRIBE(RotZBaseOnVelocity)
DESCRIBE(PitchSterowanieKamera, myFunction)
DESCRIBE(OnSimpleTapBtn, OnSimpleTap, action)

// --- Smoothly --------------------------------------------------------------------------------------------------------

void RotZBaseSwipe::OnEnable() {
    Gestures::swiped.Add(this, &RotZBaseSwipe::OnSwiped);
    Gestures::doubleTapped.Add(this, &RotZBaseSwipe::OnDoubleTapped);
}

void RotZBaseSwipe::OnDisable() {
    Gestures::swiped.Remove(this, &RotZBaseSwipe::OnSwiped);
    Gestures::doubleTapped.Remove(this, &RotZBaseSwipe::OnDoubleTapped);
}

void RotZBaseSwipe::OnSwiped(const Gesture& gesture) {
    // Swipes of almost no length have no dependable direction and would make the target twitch.
    if (WylaczSterowanie || MyFunctionSkr->VirtualJoystickControolOn || gesture.swipe.Length() <= 0.01f) return;
    // AngleSmothV carries the turning speed from one swipe event to the next, so it must persist
    // between calls. SmoothDampAngle takes the shorter way round past 360.
    AngleSmoth = SmoothDampAngle(AngleSmoth, AngleOf(gesture.swipe), AngleSmothV, 0.1f, Time::Delta());
    if (TargetToRot) TargetToRot->SetAngle(AngleSmoth);
}

void RotZBaseSwipe::OnDoubleTapped(const Gesture& gesture) {
    Ref<Camera> camera = MyFunctionSkr->WorldCamera();
    if (WylaczSterowanie || gesture.overInterface || ControlSystemManager::IsVirtualJoystickV2InputActive() || !camera) return;
    Vector3 tap = gesture.WorldPoint(*camera, camera->object->Position().z);
    // From the tap to the object: with the object at (0, 0) and a tap at (-3, 0) the difference is
    // (3, 0), so the target faces right, at 0 degrees.
    if (TargetToRot) TargetToRot->SetAngle(AngleOf(object->Position() - tap));
    Actions::DubbleTap.Raise(tap);
}

// --- In eighths ------------------------------------------------------------------------------------------------------

static bool SteersBySwipes() {
    using enum ControlType;
    const ControlType type = ControlSystemManager::ActiveType();
    // These types turn the target in OnSwiped. For the rest Update does it, so the two don't work
    // against each other.
    return type == Drag || type == VirtualJoystick || type == ScreenRelativeDrag;
}

void RotZBaseSwipe2::OnEnable() {
    if (!MyFunctionSkr) MyFunctionSkr = MyFunction::Shared();
    Gestures::swiped.Add(this, &RotZBaseSwipe2::OnSwiped);
    player = Controllers::Player(0);
}

void RotZBaseSwipe2::OnDisable() { Gestures::swiped.Remove(this, &RotZBaseSwipe2::OnSwiped); }

bool RotZBaseSwipe2::TurnTo(Vector2 direction) {
    // Rounds to the nearest eighth: 70 / 45 is about 1.56, which becomes 2 and so 90 degrees; 20
    // degrees becomes 0.
    float angle = Round(AngleOf(direction) / 45) * 45;
    // NaN equals nothing, so the first direction passes even if it is 0.
    if (angle == lastDirectionAngle) return false;
    lastDirectionAngle = angle;
    targetRotation = Quaternion::AroundZ(angle);
    return true;
}

void RotZBaseSwipe2::OnSwiped(const Gesture& gesture) {
    // Swipes of 5 or less are ignored, so that a resting finger doesn't turn the target.
    if (StopSreowanieTT || !SteersBySwipes() || gesture.direction == SwipeDirection::None || gesture.swipe.Length() <= 5) return;
    if (TurnTo(gesture.swipe)) TargetToRot->SetRotation(targetRotation);
}

void RotZBaseSwipe2::Update() {
    if (StopSreowanieTT || SteersBySwipes()) return;
    Vector2 input = ControlSystemManager::GetMovementInput(player);
    if (input.LengthSquared() <= 0.01f) return;
    // The result is ignored on purpose: the turn below must go on for many frames while the eighth
    // stays the same.
    TurnTo(input);
    // At 60 frames a second and a speed of 10 this covers about a sixth of the remaining turn per
    // frame.
    TargetToRot->SetRotation(Slerp(TargetToRot->Rotation(), targetRotation, Time::Delta() * rotationSpeed));
}

// --- Along the way ---------------------------------------------------------------------------------------------------

void RotZBaseOnVelocity::OnEnable() {
    // Starts from rest at the present place. Otherwise a move made while this was off would count
    // as a burst of speed.
    lastPos = LastPosSmoth = object->Position();
    lastPosSmothV = velocity = {};
}

void RotZBaseOnVelocity::PhysicsStep() {
    Vector3 position = object->Position();
    // SmoothDamp also writes its speed to lastPosSmothV. That is the velocity used below, steadier
    // than the difference between two positions.
    LastPosSmoth = SmoothDamp(LastPosSmoth, position, lastPosSmothV, 0.2f, Time::Delta());
    velocity = lastPosSmothV;
    lastPos = position;
    // When it is nearly still, the last angle is kept.
    if (velocity.XY().Length() > 0.01f) object->SetAngle(AngleOf(velocity));
}

// --- The camera ------------------------------------------------------------------------------------------------------

void PitchSterowanieKamera::OnEnable() { Gestures::pinched.Add(this, &PitchSterowanieKamera::OnPinched); }
void PitchSterowanieKamera::OnDisable() { Gestures::pinched.Remove(this, &PitchSterowanieKamera::OnPinched); }

void PitchSterowanieKamera::OnPinched(const Gesture& gesture) {
    if (gesture.overInterface) return;   // thumbs on the stick and the gun
    Log::Message("OnPinched" + std::to_string(gesture.pinch));
    Ref<CameraRig> rig = myFunction->CameraRig();
    if (!rig) return;
    Vector3 place = rig->object->Position();
    bool closing = gesture.pinch < 0;
    // z is negative, and a smaller one is farther away. Closing fingers move the rig out until
    // -30, opening ones move it in until -15.
    if (closing ? place.z <= -30 : place.z >= -15) return;
    // place is a copy, so the rig still has its old z for the ratio below. From -20 to -20.2 the
    // ratio is 1.01, and a half height of 10 becomes 10.1.
    place.z += closing ? -0.2f : 0.2f;
    // The rig keeps the size of its view, so it is told by that.
    rig->SetHalfHeight(rig->HalfHeight() * place.z / rig->object->Position().z);
    Log::Message(closing ? "OnPinchedIn" : "OnPinchedOut");
}

// --- A button in the world -------------------------------------------------------------------------------------------

void OnSimpleTapBtn::OnEnable() {
    Gestures::touchStarted.Add(this, &OnSimpleTapBtn::OnTouchStarted);
    Gestures::touchEnded.Add(this, &OnSimpleTapBtn::OnTouchEnded);
    Gestures::simpleTapped.Add(this, &OnSimpleTapBtn::OnSimpleTapped);
}

void OnSimpleTapBtn::Update() {
    const InputPlayer* player = Controllers::Player(0);
    // The action is ignored while the game is frozen.
    if (player && !Moment::IsFrozen() && player->WentDown(action)) OnSimpleTap.Raise();
}

void OnSimpleTapBtn::OnDisable() {
    Gestures::touchStarted.Remove(this, &OnSimpleTapBtn::OnTouchStarted);
    Gestures::touchEnded.Remove(this, &OnSimpleTapBtn::OnTouchEnded);
    Gestures::simpleTapped.Remove(this, &OnSimpleTapBtn::OnSimpleTapped);
}

bool OnSimpleTapBtn::IsAt(Vector2 screen) {
    const Ref<Camera> camera = Camera::Main();
    // Just the frontmost collider counts, so a button covered by another object isn't found.
    // Without a camera the answer is false.
    const Ref<Collider> front = camera ? Physics::FrontAt(camera->ScreenToPlane(screen), Gestures::pickLayers) : nullptr;
    return front && front->object->Get<OnSimpleTapBtn>();
}

void OnSimpleTapBtn::OnTouchStarted(const Gesture& gesture) {
    // Gives visible feedback to the press; the event itself waits for the tap.
    if (gesture.picked == object) Tweens::Scale(object, 0.9f, 0.1f);
}
void OnSimpleTapBtn::OnTouchEnded(const Gesture& gesture) {
    if (gesture.picked == object) Tweens::Scale(object, 1, 0.1f);
}
void OnSimpleTapBtn::OnSimpleTapped(const Gesture& gesture) {
    if (gesture.picked == object) OnSimpleTap.Raise();
}
