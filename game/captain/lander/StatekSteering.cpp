/*
 * Turns fingers and sticks into movement of the lander's body and keeps that body upright. In the
 * first class the touch handlers place a dot and switch the joint; the physics step then aims the
 * joint by dot or stick, brakes, and holds target and speed inside the camera's bounds. Until
 * somebody steers, the lander sinks or hangs in the air, and with steering off it hovers for the
 * captain. The second class leans the body by torque, or sets its angle directly while something
 * else moves it. The last class needs no joint: it pushes the body straight from swipes.
 */
#include "game/captain/lander/StatekSteering.h"

#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(UseTargetJointToMove, MyFunctionSkr, PrefKropka, TargetJoint2D, MaskaBudynkow, PlayerId, MaxSpeed, tapArrivalDistance, tapBraking, accelerationTime,
         MaxJoystickSpeed, IsTouchIsWylaczamSterowanie, WylaczSterowanie, iSterowanie, Sterowanie, ZadokujPoChwili)
DESCRIBE(StatekRotDoGround, MaskaZiemi, Dyst, StopSterowanie, iSterowanie)
DESCRIBE(StatekMover, MaxSpeed, Accleration)

static ControlType ActiveType() {
    return ControlSystemManager::Instance ? ControlSystemManager::Instance->ActiveControlType : ControlSystemManager::GetDefaultControlType();
}

// The second virtual joystick counts as a stick only while it is being used. The rest of the time
// its touches go through the finger handlers, so the answer can change from one frame to the next.
static bool BySticks() {
    ControlType type = ActiveType();
    return !ControlSystemManager::UsesTouch(type) ||
           (type == ControlType::VirtualJoystickV2 && ControlSystemManager::IsVirtualJoystickV2InputActive());
}

// --- Fingers

void UseTargetJointToMove::OnCreate() { Rig = object->Get<Body>(); }

void UseTargetJointToMove::OnEnable() {
    // The dot has to exist before the handlers are added, since they move it without a test. With
    // no template an empty object takes its place, so the steering works the same but shows
    // nothing.
    if (!ZespanowanaKropka) ZespanowanaKropka = PrefKropka ? Copy(PrefKropka, object->Position()) : Object::Create("Kropka");
    Gestures::touchStarted.Add(this, &UseTargetJointToMove::OnTouchStarted);
    Gestures::touchHeld.Add(this, &UseTargetJointToMove::OnTouched);
    Gestures::swiped.Add(this, &UseTargetJointToMove::OnSwiped);
    Gestures::touchEnded.Add(this, &UseTargetJointToMove::OnTouchEnded);
    Actions::WysiadlZeStatku.Add(this, &UseTargetJointToMove::OnGotOut);
}

void UseTargetJointToMove::OnDisable() {
    Gestures::touchStarted.Remove(this, &UseTargetJointToMove::OnTouchStarted);
    Gestures::touchHeld.Remove(this, &UseTargetJointToMove::OnTouched);
    Gestures::swiped.Remove(this, &UseTargetJointToMove::OnSwiped);
    Gestures::touchEnded.Remove(this, &UseTargetJointToMove::OnTouchEnded);
    Actions::WysiadlZeStatku.Remove(this, &UseTargetJointToMove::OnGotOut);
    Destroy(ZespanowanaKropka);
    ZespanowanaKropka = nullptr;
}

// Unlike Sterowanie, this lets go of the joint at once when steering stops. It also forgets that
// anybody steered, so after it is switched on again the lander sinks or waits until the first
// input.
void UseTargetJointToMove::iSterowanie(bool Stop) {
    CancelCalls("ZadokujPoChwili");
    WylaczSterowanie = Stop;
    steered = hovers = false;
    if (Stop) return Released();
    Log::Message("Wlaczam sterowanie");
    BeginHere();
}

void UseTargetJointToMove::Sterowanie(bool value) {
    constexpr float Settles = 4;   // s
    // A call left over from an earlier switch would otherwise turn the joint on before the new
    // four seconds are over.
    CancelCalls("ZadokujPoChwili");
    WylaczSterowanie = value;
    if (value) {
        tapTargetActive = false;
        // The joint is left as it is for now. After four seconds it is switched on and pulls the
        // lander to its last target, where a scene wants it to rest.
        CallLater("ZadokujPoChwili", Settles);
    } else {
        BeginHere();
    }
    IsTouchIsWylaczamSterowanie.Raise(!value && TargetJoint2D->Enabled(), value);
}

void UseTargetJointToMove::ZadokujPoChwili() {
    // Steering may have come back since the call was planned, and then the joint belongs to the
    // player.
    if (WylaczSterowanie) TargetJoint2D->SetEnabled(true);
}

// The next swipe leads it from where it is.
void UseTargetJointToMove::BeginHere() {
    // No touch start may come before the next swipe, for instance when the finger was down all
    // along. This makes that swipe take its own position as the zero point, so the dot doesn't
    // jump.
    ResetujRuch = true;
    if (ZespanowanaKropka) ZespanowanaKropka->SetPosition(object->Position());
    StartPozStartku = object->Position();
}

void UseTargetJointToMove::Pull(bool on) {
    steered = true;
    TargetJoint2D->SetEnabled(on);
    IsTouchIsWylaczamSterowanie.Raise(on, WylaczSterowanie);
}

// From now on a lander that nobody steers hangs where it is instead of sinking, because
// PhysicsStep chooses by beenOut.
void UseTargetJointToMove::OnGotOut() {
    beenOut = true;
    Released();
}

void UseTargetJointToMove::Released() {
    tapTargetActive = false;
    TargetJoint2D->SetEnabled(false);
}

bool UseTargetJointToMove::Ignores(const Gesture& gesture) const { return WylaczSterowanie || BySticks() || gesture.touchCount != 1; }

// True means that tapping is the kind of control in use, even when this touch set no target
// because it was over the interface or there was no camera. The callers stop on true, so such a
// touch is never taken for a swipe.
bool UseTargetJointToMove::SetTap(const Gesture& gesture) {
    if (ActiveType() != ControlType::TapToMove) return false;
    Ref<Camera> camera = MyFunctionSkr->WorldCamera();
    if (gesture.overInterface || !camera) return true;
    Vector3 place = camera->ScreenToPlane(gesture.position, object->Position().z);
    // The dot keeps its own depth, while the place was worked out on the lander's plane.
    ZespanowanaKropka->SetPosition({place.x, place.y, ZespanowanaKropka->Position().z});
    TargetJoint2D->target = place;
    tapTargetActive = true;
    Pull(true);
    return true;
}

void UseTargetJointToMove::OnTouchStarted(const Gesture& gesture) {
    // SetTap does the work for tapping as a side effect of this test. What follows is for leading
    // the dot with a finger: finger and lander are both remembered as zero points.
    if (Ignores(gesture) || SetTap(gesture)) return;
    StartPoz = gesture.position;
    StartPozStartku = object->Position();
    ZespanowanaKropka->SetPosition(object->Position());
    Pull(true);
}

void UseTargetJointToMove::OnTouched(const Gesture& gesture) {
    if (!Ignores(gesture)) SetTap(gesture);
}

void UseTargetJointToMove::OnSwiped(const Gesture& gesture) {
    if (Ignores(gesture) || SetTap(gesture)) return;
    if (ResetujRuch) {
        Log::Message("ResetujRuch");
        StartPoz = gesture.position;
        ResetujRuch = false;
    }
    // The dot is measured from where the lander was at the zero point, not from where it is now,
    // so the pull doesn't run away with its own movement. A finger moved by 180 puts the dot 10
    // world units off.
    ZespanowanaKropka->SetPosition(StartPozStartku + (gesture.position - StartPoz) / 18);
}

void UseTargetJointToMove::OnTouchEnded(const Gesture& gesture) {
    // Lifting the finger ends the pull when a finger leads the dot. With tapping, SetTap sets the
    // target once more and the lander flies on to it.
    if (!Ignores(gesture) && !SetTap(gesture)) Pull(false);
}

// --- Flight

void UseTargetJointToMove::PhysicsStep() {
    if (WylaczSterowanie) return Hover();
    // A touch marks the lander as steered through Pull; a stick has no such event, so its input is
    // looked at here. The limit of 0.1 keeps a stick slightly off centre from counting.
    if (!steered && BySticks()) steered = ControlSystemManager::GetMovementInput(Controllers::Ready() ? Controllers::Player(PlayerId) : nullptr).Length() > 0.1f;
    if (!steered) return beenOut ? WaitInTheAir(true, Rig->Position()) : Sink();
    if (ActiveType() == ControlType::TapToMove) {
        if (!tapTargetActive) return TargetJoint2D->SetEnabled(false);
        // Arrival is judged by the dot, which StayInPlace doesn't move; only the joint's target is
        // held inside the bounds. At 0.75 units or nearer, the speed drops to 85 % and the joint
        // lets go.
        if (Distance(object->Position().XY(), ZespanowanaKropka->Position().XY()) <= tapArrivalDistance) {
            tapTargetActive = false;
            Rig->SetVelocity(Rig->Velocity() * tapBraking);
            return Pull(false);
        }
        TargetJoint2D->SetEnabled(true);
        FollowDot();
        return StayInPlace();
    }
    tapTargetActive = false;
    if (BySticks()) FollowStick();
    else FollowDot();
    StayInPlace();
}

// He has just arrived and doesn't steer: it comes down on its jets, and stays where it stands.
void UseTargetJointToMove::Sink() {
    constexpr float Feet = 1.85f, Sees = 12, Touches = 2;   // world units below its middle, world units/s
    TargetJoint2D->SetEnabled(false);
    RayHit ground = Physics::Ray(object->Position(), {0, -1}, Sees, ContactFilter(MaskaBudynkow, false));
    // The allowed fall shrinks with the height. With the ground 6.85 below its middle it may fall
    // at 2 + 5 * 1.6 = 10 units/s, and at 1.85 or less at 2. With no ground in sight the limit is
    // 16.
    const float fastest = ground ? Touches + std::max(0.0f, ground.distance - Feet) * 1.6f : 16;
    const Vector2 speed = Rig->Velocity();
    if (speed.y < -fastest) Rig->SetVelocity({speed.x * 0.95f, -fastest});
    StayInPlace();
}

// Nobody is aboard: it stops, and comes down on ground that is near, else it waits on its jets. Where it has stood it stays,
// whatever is dug away below it: he has to find it again.
void UseTargetJointToMove::Hover() {
    constexpr float Near = 12, Stands = 2.2f;   // world units below it
    constexpr Rect There(-2, -1.5f, 4, 1.8f);   // world units round where it stood, and hardly above it
    const Ref<Statek> lander = object->Get<Statek>();
    if (!lander || lander->PlayerIsOnShip || Rig->gravityScale <= 0) return;   // or it is on its way to him
    const Vector2 speed = Rig->Velocity();
    if (std::fabs(speed.x) > 0.01f) Rig->SetVelocity({speed.x * 0.9f, speed.y});
    const RayHit ground = Physics::Ray(object->Position(), {0, -1}, Near, ContactFilter(MaskaBudynkow, false));
    const bool stands = ground && ground.distance < Stands;
    if (stands) stoodAt = Rig->Position();
    // The joint is on but not by WaitInTheAir, so its target must not be overwritten. The place
    // where the lander stands has already been noted above.
    if (!hovers && TargetJoint2D->Enabled()) return;   // a scene leads it
    // The rectangle reaches 2 units to each side, 1.5 down and 0.3 up. Before the lander has stood
    // anywhere, stoodAt is infinite and this is false.
    const bool isThere = There.Contains(Rig->Position() - stoodAt);
    // Near its old place the joint holds it there as soon as the ground is gone. Elsewhere it
    // hangs only when no ground lies within 12 units, and otherwise falls to it.
    WaitInTheAir(isThere ? !stands : !ground, isThere ? stoodAt : Rig->Position());
}

void UseTargetJointToMove::WaitInTheAir(bool on, Vector2 place) {
    // Only a change does anything. The place is thus fixed at the moment the waiting begins; set
    // anew each step, it would drift along with the lander.
    if (std::exchange(hovers, on) == on) return;
    TargetJoint2D->target = place;
    TargetJoint2D->SetEnabled(on);
}

// Where the view ends, the place ends.
void UseTargetJointToMove::StayInPlace() {
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    Ref<CameraBoundaries> view = rig ? rig->object->Get<CameraBoundaries>() : nullptr;
    if (!view) return;
    constexpr float Room = 2.2f;   // half the lander
    Vector2 here = Rig->Position(), speed = Rig->Velocity(), goal = TargetJoint2D->target;
    // Works on one axis and only on the sides in use. With a left edge at -50, a goal of -60
    // becomes -47.8, and speed to the left is stopped from there on, while speed back inside is
    // kept.
    auto keep = [](float at, bool low, float lowest, bool high, float highest, float& speed, float& goal) {
        if (low && goal < lowest + Room) goal = lowest + Room;
        if (high && goal > highest - Room) goal = highest - Room;
        if ((low && at < lowest + Room && speed < 0) || (high && at > highest - Room && speed > 0)) speed = 0;
    };
    keep(here.x, view->useLeft, view->left, view->useRight, view->right, speed.x, goal.x);
    keep(here.y, view->useBottom, view->bottom, view->useTop, view->top, speed.y, goal.y);
    TargetJoint2D->target = goal;
    if (speed != Rig->Velocity()) Rig->SetVelocity(speed);
}

void UseTargetJointToMove::FollowStick() {
    InputPlayer* player = Controllers::Ready() ? Controllers::Player(PlayerId) : nullptr;
    Vector2 wanted = ControlSystemManager::GetMovementInput(player) * (MaxJoystickSpeed * 4);
    joystickVelocity = SmoothDamp(joystickVelocity, wanted, velocitySmoothRef, accelerationTime, Time::Delta());
    // The target runs ahead of the lander by the smoothed speed. A full stick of length 1 gives 6
    // * 4 = 24, so in a step of 0.02 s the target lies 24 * 0.4 = 9.6 units ahead. With the stick
    // released it shrinks back to the lander, which is then held in place.
    TargetJoint2D->target = Rig->Position() + joystickVelocity * (20 * Time::Delta());
    TargetJoint2D->SetEnabled(true);
}

void UseTargetJointToMove::FollowDot() {
    Vector2 here = object->Position(), way = ZespanowanaKropka->Position().XY() - here;
    TargetJoint2D->target = ZespanowanaKropka->Position();
    auto brake = [this] { Rig->SetVelocity(Rig->Velocity() * 0.98f); };
    if (Rig->Velocity().Length() > MaxSpeed) brake();
    // At the dot itself there is no direction to look in.
    if (way.Length() < 0.00001f) return;
    // Eight rays fan out from the way to the dot, up to 39.375 degrees off it. Each hit within 15
    // units takes 2 % of the speed, so a wall across them all leaves about 85 % per step, but none
    // brakes at 3 units/s or less.
    for (int i = 0; i < 8; ++i) {
        Vector2 ahead = Direction(AngleOf(way) + static_cast<float>(i) * 5.625f);
        if (Physics::Ray(here, ahead, 15, MaskaBudynkow) && Rig->Velocity().Length() > 3) brake();
    }
}

// --- Upright

void StatekRotDoGround::OnCreate() { Rig = object->Get<Body>(); }

void StatekRotDoGround::OnEnable() {
    AngleSmothVel = VelXVel = 0;
    OldPoz = object->Position();
}

void StatekRotDoGround::PhysicsStep() {
    float delta = Time::Delta();
    if (delta <= 0) return;
    if (StopSterowanie) {
        // Something else moves the lander here, so the speed comes from the change of position
        // rather than from the body. Flying right at 10 units/s leans it towards -10 degrees, and
        // 30 is the most either way.
        float speed = (object->Position().x - OldPoz.x) / delta;
        OldPoz = object->Position();
        SmothAngle = SmoothDamp(SmothAngle, Clamp(-speed, -30, 30), VelXVel, 0.5f, delta);
        if (std::abs(SmothAngle) > 0.1f) Rig->SetAngle(SmothAngle);
        return;
    }
    // Kept up to date here as well, so that the first step after a switch to StopSterowanie
    // doesn't see one huge jump as speed.
    OldPoz = object->Position();
    float angle = Rig->Angle(), wanted;
    if (RayHit ground = Physics::Ray(object->Position(), {0, -1}, Dyst, MaskaZiemi)) {
        // A normal pointing straight up has an angle of 90, which gives 0 for level ground; one at
        // 100 gives a lean of 10 degrees.
        wanted = SmoothDamp(angle, angle + DeltaAngle(angle, AngleOf(ground.normal) - 90), AngleSmothVel, 0.2f, delta);
    } else {
        VelXSmmoth = SmoothDamp(-0.5f * Rig->Velocity().x, 0, VelXVel, 0.5f, delta);
        wanted = Clamp(VelXSmmoth, -30, 30);
    }
    // The torque grows with the distance from the wanted angle, and halving the spin each step
    // keeps the lander from swinging past it again and again.
    Rig->AddTorque(50 * DeltaAngle(angle, wanted));
    Rig->SetAngularVelocity(Rig->AngularVelocity() / 2);
}

// --- By swipes

void StatekMover::OnEnable() {
    Gestures::swiped.Add(this, &StatekMover::OnSwiped);
    Gestures::touchEnded.Add(this, &StatekMover::OnTouchEnded);
}

void StatekMover::OnDisable() {
    Gestures::swiped.Remove(this, &StatekMover::OnSwiped);
    Gestures::touchEnded.Remove(this, &StatekMover::OnTouchEnded);
}

void StatekMover::OnSwiped(const Gesture& gesture) {
    constexpr float Moves = 0.1f;   // pixels a frame
    if (gesture.touchCount != 1 || gesture.overInterface) return;
    Body& body = *object->Get<Body>();
    // A finger that rests on the screen gives no push; it brakes gently, by 1 % for each event.
    if (gesture.delta.Length() <= Moves) return body.SetVelocity(body.Velocity() * 0.99f);
    body.AddForce(gesture.swipe.Normalized() * Accleration);
    // The limit is soft: a push may go past it, and a tenth of the speed is then taken off.
    if (body.Velocity().Length() > MaxSpeed) body.SetVelocity(body.Velocity() * 0.9f);
}

void StatekMover::OnTouchEnded(const Gesture&) {
    Body& body = *object->Get<Body>();
    body.SetVelocity(body.Velocity() * 0.8f);
}
