/*
 * Moves the hero by what steers him: fingers, a stick or keys, a way that TapToMoveController
 * leads, or a gentle pull towards something usable. Gesture handlers run on events and keep
 * fingers, anchors and velocities in shared fields; a plain swipe also moves the body at once.
 * PhysicsStep then lets one source rule the step, in a fixed order: a throw, mining, a hold, a
 * tapped way, a screen-relative drag, a plain drag or locked controls, and last the stick. What a
 * mode leaves in the shared fields must be cleared when another takes over, or he jumps or glides
 * on from old values.
 */
#include "game/captain/UfoControll.h"

#include "engine/Engine.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/Openings.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/TapToMoveController.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/save/GameSettingsService.h"

DESCRIBE(UfoControll, PlayerPoz, PlayerVel, Speed, MaxSpeed, MaxDeltaPozMagnitude, MyFunctionSkr, WlaczSloMo, TimeToSlow, UseForceToMove,
         ZmianaKierunkuSwajpu, playerId, screenDragReleaseMomentum, screenDragMaxReleaseSpeed, screenDragReleaseVelocitySmoothing,
         accelerationTime, virtualJoystickSpeedMultiplier, improvedJoystickAccelerationTime, v2AirAccelerationTime, v2AirControl,
         v2AirBraking)

namespace {

constexpr float StickSpeed = 7;                   // a full stick, in `Speed`s
// Diagonal in inches at which a swipe counts unscaled. It also stands in where the density is
// unknown, so the scale is then 1.
constexpr float BaseScreenInch = 6;
constexpr double SampleTimeout = 0.1;             // s after which a resting finger counts as still
// A request lapses by itself in real time, so whoever pulls him must ask again before it runs out.
constexpr double AttractionRequestLife = 0.25;    // s

}

// --- Life ------------------------------------------------------------------------------------------------------------

void UfoControll::OnCreate() {
    Rig = object->Get<Body>();
    hull = object->Get<Collider>();
    characterAnimationController = object->Get<CharacterAnimationController>();
    miningPlayerState = object->Get<PlayerStateMenager>();
    lastMovementInputTime = Time::Now();
    tapToMoveController = object->Get<TapToMoveController>();
    // Only a hero whose state says that he is the player gets a controller added; one that the
    // object already has is kept in any case. Others stay without, so the uses below test the
    // pointer.
    if (!tapToMoveController && miningPlayerState && miningPlayerState->isPlayer) tapToMoveController = object->Add<TapToMoveController>();
}

void UfoControll::Start() {
    player = Controllers::Player(playerId);
    // The camera may not be there yet; AccumulateScreenRelativeDrag asks again when it is missing.
    WorldCamera = Camera::Main();
}

void UfoControll::OnEnable() {
    Gestures::touchStarted.Add(this, &UfoControll::OnTouchStarted);
    Gestures::touchHeld.Add(this, &UfoControll::OnTouchHeld);
    Gestures::swiped.Add(this, &UfoControll::OnSwiped);
    Gestures::swipeEnded.Add(this, &UfoControll::OnSwipeEnded);
    Gestures::touchEnded.Add(this, &UfoControll::OnTouchEnded);
    Gestures::touchCancelled.Add(this, &UfoControll::OnMovementTouchCancelled);
    Engine::focusChanged.Add(this, &UfoControll::OnFocusChanged);
    // A screen that doesn't tell its density counts as a common phone's.
    float diagonal = Screen::Size().Length();
    // Measured only on enabling, so a screen that changes later keeps the old value until the next
    // time.
    ScreenInch = Screen::dotsPerInch > 0 ? diagonal / Screen::dotsPerInch : BaseScreenInch;
    isTouch = false;
}

// Takes back the subscriptions of OnEnable one for one; a handler added there needs its removal
// here. The fingers are forgotten too, because their end is no longer heard and they would count
// as steering for good.
void UfoControll::OnDisable() {
    if (miningPlayerState) miningPlayerState->CancelMiningStep();
    Gestures::touchStarted.Remove(this, &UfoControll::OnTouchStarted);
    Gestures::touchHeld.Remove(this, &UfoControll::OnTouchHeld);
    Gestures::swiped.Remove(this, &UfoControll::OnSwiped);
    Gestures::swipeEnded.Remove(this, &UfoControll::OnSwipeEnded);
    Gestures::touchEnded.Remove(this, &UfoControll::OnTouchEnded);
    Gestures::touchCancelled.Remove(this, &UfoControll::OnMovementTouchCancelled);
    Engine::focusChanged.Remove(this, &UfoControll::OnFocusChanged);
    worldMovementFingers.clear();
    ResetScreenRelativeDrag();   // the finger may be lifted meanwhile
    diningMovementHold = false;
}

// --- What steers -----------------------------------------------------------------------------------------------------

ControlType UfoControll::Type() const { return ControlSystemManager::ActiveType(); }
bool UfoControll::IsTapToMoveActive() const { return tapToMoveController && tapToMoveController->Leads(); }

// This decides more than how he speeds up: while it holds, HandIsFree keeps fingers from dragging
// him, and locking the controls stops him at once.
bool UfoControll::IsImprovedJoystickInputActive() const {
    return ControlSystemManager::IsVirtualJoystickV2InputActive() || Type() == ControlType::PhysicJoystickV2 || Type() == ControlType::KeyboardMouseV2;
}

float UfoControll::GetVirtualJoystickSpeedMultiplier() const {
    return ControlSystemManager::UsesVirtualJoystick(Type()) ? virtualJoystickSpeedMultiplier : 1;
}

// Without an animation controller he counts as standing, so the improved stick stops him on
// release instead of letting him glide.
bool UfoControll::IsCharacterGrounded() const { return !characterAnimationController || characterAnimationController->isGrounded; }

// Up on a gamepad's cross throws a gadget. While he has any, it does no more.
Vector2 UfoControll::SteeredOnFoot() const {
    Vector2 way = ControlSystemManager::GetMovementInput(player);
    const bool throws = ControlSystemManager::UsesPhysicalJoystick() && player && player->Held("Gadget") && ExtraWeapon_Manager::HasAny();
    // The height is taken from the stick's own axis rather than set to zero, so he can still go up
    // and down by stick while the cross throws.
    if (throws) way.y = player->Axis("Stick Vertical");
    return way;
}

// More than a question: a yes also notes the input, which ends a dining hold and drops a requested
// pull. The stick counts from a length of 0.01, since 0.0001 is its square.
bool UfoControll::HasManualMovementInput() {
    bool input = !worldMovementFingers.empty() || SteeredOnFoot().LengthSquared() > 0.0001f ||
                 (tapToMoveController && tapToMoveController->HasMovementIntent());
    if (input) NotifyManualMovementInput();
    return input;
}

// The version grows with each notice, so once per physics step while a stick is held. Compare it
// for being different; it doesn't count separate pushes.
void UfoControll::NotifyManualMovementInput() {
    ++movementInputVersion;
    lastMovementInputTime = Time::Now();
    diningMovementHold = false;
    drawnAside = 0;
    CancelInteractionAttraction();
}

Vector2 UfoControll::Push() const {
    if (WylaczSterowanie) return {};
    if (IsTapToMoveActive()) return tapToMoveVelocity.Normalized();   // first: a tap sends him with every control
    // dragDirection keeps its last value when the finger is lifted, so it counts only while that
    // finger is still among those that steer.
    if (Type() == ControlType::Drag || IsScreenRelativeDragActive()) return worldMovementFingers.contains(dragFinger) ? dragDirection : Vector2();
    return SteeredOnFoot();
}

bool UfoControll::SteersOn() const {
    constexpr float Meant = 0.3f;   // part of a full push
    const Vector2 push = Push();
    // The height keeps its sign, so a push downwards alone doesn't count. (0, -1) gives the larger
    // of -1 and 0, which is 0 and too little; (-0.4, 0) gives 0.4 and is enough.
    return std::max(push.y, std::fabs(push.x)) > Meant;
}

// Asks for input first, so a stick that is held right now gives the present time and not that of
// the last physics step.
float UfoControll::LastMovementInputTime() {
    HasManualMovementInput();
    return lastMovementInputTime;
}

// Unlocking changes nothing but the flag. Locking stops him at once only with the improved
// controls; with the others his velocity is left to the next PhysicsStep.
void UfoControll::iSterowanie(bool Stop) {
    WylaczSterowanie = Stop;
    if (!Stop) return;
    if (miningPlayerState) miningPlayerState->CancelMiningStep();
    if (!IsImprovedJoystickInputActive()) return;
    StopJoystick();
    if (Rig) Rig->SetVelocity({});
    UpdateSharedMovementData({});
}

// The four belong together. A leftover velocitySmoothRef would carry the old change of speed into
// the next push, OldVelocity would start the classic glide, and hadV2MovementInput would make the
// next step look like a release.
void UfoControll::StopJoystick() {
    joystickVelocity = velocitySmoothRef = OldVelocity = {};
    hadV2MovementInput = false;
}

// A hold is refused while he is steered. Once taken, it clears the speeds of the stick, the swipe,
// the drag and the tapped way, so that none of them carries him off when the hold ends.
void UfoControll::SetDiningMovementHold(bool hold) {
    diningMovementHold = hold && !HasManualMovementInput();
    if (!diningMovementHold) return;
    ResetScreenRelativeDrag();
    StopJoystick();
    tapToMoveVelocity = DeletaPoz = DeletaPozLerp = Vel = {};
    isTouch = false;
    if (Rig) Rig->SetVelocity({});
    UpdateSharedMovementData({});
}

bool UfoControll::IsDiningMovementHeld() {
    HasManualMovementInput();
    return diningMovementHold;
}

// Only publishes: the velocity is what the caller wants others to see and isn't set on the body.
// PlayerVel carries it in its `position`.
void UfoControll::UpdateSharedMovementData(Vector2 velocity) {
    if (PlayerPoz) PlayerPoz->position = Rig ? Rig->Position() : object->Position().XY();
    if (PlayerVel) PlayerVel->position = velocity;
    MyVelocity = velocity;
}

void UfoControll::SetTapToMoveVelocity(Vector2 velocity) {
    tapToMoveVelocity = velocity;
    UpdateSharedMovementData(velocity);
}

// The time is game time, and a second throw replaces both the velocity and the end of the first,
// even with an earlier end.
void UfoControll::Throw(Vector2 velocity, float seconds) {
    if (!Rig) return;
    thrownUntil = Time::Now() + seconds;
    Rig->SetVelocity(velocity);
}

// --- Each physics step -----------------------------------------------------------------------------------------------

void UfoControll::PhysicsStep() {
    if (!Rig) return;
    // Stands before all else so that no other branch of this step overwrites the velocity of the
    // throw.
    if (Time::Now() < thrownUntil) return UpdateSharedMovementData(Rig->Velocity());
    if (miningPlayerState) {
        if (WylaczSterowanie) miningPlayerState->CancelMiningStep();
        // When digging takes the step, what the stick and the drag had gathered is dropped;
        // otherwise he would make up for it in one go after the dig.
        if (miningPlayerState->TryApplyMiningStep()) {
            StopJoystick();
            DeletaPozLerp = screenDragPendingWorldDelta = screenDragReleaseVelocity = {};
            screenDragHasFreshSample = false;
            return UpdateSharedMovementData({});
        }
    }
    HasManualMovementInput();   // steering ends a hold
    if (diningMovementHold) {
        Rig->SetVelocity({});
        return UpdateSharedMovementData({});
    }
    if (IsTapToMoveActive()) {
        // This branch only reports the velocity and doesn't move the body. With locked controls it
        // reports standing still.
        if (WylaczSterowanie) tapToMoveVelocity = {};
        return UpdateSharedMovementData(tapToMoveVelocity);
    }
    if (IsScreenRelativeDragActive()) return UpdateScreenRelativeDragPhysics();
    // The control was changed in the middle of a drag. Without this the waiting distance or
    // release would be carried out when that control comes back.
    if (screenDragGestureActive || screenDragReleaseQueued || screenDragPendingWorldDelta.LengthSquared() > 0) ResetScreenRelativeDrag();
    // Locked controls end here with every control that gets this far, so the stick isn't read.
    if (Type() == ControlType::Drag || WylaczSterowanie) return DragStep();

    Vector2 input = SteeredOnFoot();
    if (TryApplyInteractionAttraction(input, false)) return;
    // Remembers the last clear push up or down for SteerThrough. After 0.5 it is up, a nearly
    // level 0.1 leaves it so, and -0.4 turns it down.
    if (std::fabs(input.y) > 0.3f) rises = input.y > 0;
    if (hull && input != Vector2()) input = SteerThrough(*hull, input, rises);
    if (IsImprovedJoystickInputActive()) UpdateImprovedJoystickMovement(input);
    else ClassicJoystickStep(input);
}

void UfoControll::DragStep() {
    if (!isTouch && TryApplyInteractionAttraction({}, false)) return;
    // He loses a hundredth per step, so after 50 steps about 60% of his speed is left. The loss
    // goes by steps and not by seconds.
    Rig->SetVelocity(Rig->Velocity() * 0.99f);
    if (PlayerPoz) PlayerPoz->position = Rig->Position();
    Vector3 moved = Rig->Velocity();
    if (isTouch) {
        if (!UseForceToMove) {
            Rig->SetVelocity({});
            Rig->gravityScale = 0;   // the finger holds him
        }
        // Under a finger the body's velocity may be zero though swipes move him, so his speed
        // comes from the way made: 0.1 units in a step of 0.02 s is 5. OnTouchStarted sets
        // previousPosition, or the first step would measure from an old place.
        moved = (object->Position() - previousPosition) / Time::Delta();
        previousPosition = object->Position();
    }
    MyVelocity = moved;
    if (PlayerVel) PlayerVel->position = moved;
}

// He glides while the stick is held, and a little on when it is let go.
void UfoControll::ClassicJoystickStep(Vector2 input) {
    // With a `Speed` of 2 and a multiplier of 1 a full stick aims at 14 units a second, and half a
    // stick at 7.
    Vector2 target = input * (Speed * StickSpeed * GetVirtualJoystickSpeedMultiplier());
    joystickVelocity = SmoothDamp(joystickVelocity, target, velocitySmoothRef, accelerationTime, Time::Delta());
    bool held = input.Length() > 0.01f;
    if (!held) {
        // On release the body takes over the stick's speed if that was greater. From an
        // OldVelocity of 10 and a body at rest it gets 9.1, and the braking below makes that about
        // 7.7 in the same step.
        if (OldVelocity.Length() > Rig->Velocity().Length()) {
            Rig->SetVelocity(OldVelocity * 0.91f);
            OldVelocity = {};
        }
        Rig->SetVelocity(Rig->Velocity() * 0.85f);
    }
    if (UseForceToMove) Rig->AddForce(joystickVelocity);
    else if (held) Rig->MoveTo(Rig->Position() + joystickVelocity * Time::Delta());
    UpdateSharedMovementData(joystickVelocity);
    // While the stick is held this keeps the greatest speed. After a release it takes up the
    // fading stick speed again, so the body may be given it once more while it is the slower one.
    if (joystickVelocity.Length() > OldVelocity.Length()) OldVelocity = joystickVelocity;
}

void UfoControll::UpdateImprovedJoystickMovement(Vector2 input) {
    bool grounded = IsCharacterGrounded(), keys = Type() == ControlType::KeyboardMouseV2;
    // The virtual stick keeps the ground's acceleration time in the air; pads and keys get their
    // own.
    bool steersInAir = Type() != ControlType::VirtualJoystickV2 && !grounded;
    isTouch = isSwiping = Pierniecie = false;
    DeletaPoz = DeletaPozLerp = {};
    Vector2 told;
    float step = Time::Delta();
    bool hasInput = input.LengthSquared() > 0.0001f;
    if (hasInput) {
        // Less control in the air means a longer time: 0.2 s with a control of 0.5 becomes 0.4 s.
        // The lower bound of 0.1 keeps a zero from dividing and limits the stretch to ten times.
        float time = steersInAir ? v2AirAccelerationTime / std::max(v2AirControl, 0.1f) : keys ? 0.035f : improvedJoystickAccelerationTime;
        joystickVelocity = SmoothDamp(joystickVelocity, input * (Speed * StickSpeed * GetVirtualJoystickSpeedMultiplier()), velocitySmoothRef, time, step);
        if (UseForceToMove) Rig->AddForce(joystickVelocity);
        else Rig->MoveTo(Rig->Position() + joystickVelocity * step);
        told = joystickVelocity;
    } else if (grounded) {
        // On the ground there is no glide: he reports zero at once. Only a stick that moves him by
        // force lets the body run out, at 80% per step.
        joystickVelocity = velocitySmoothRef = {};
        Rig->SetVelocity(keys || !UseForceToMove ? Vector2() : Rig->Velocity() * 0.8f);
    } else {
        // He glides to a stop in the air, up and down too, and falls only then.
        velocitySmoothRef = {};
        // In the first step after release the body's own velocity is wiped, and joystickVelocity
        // alone carries the glide. A speed above 1 found in a later step therefore came from
        // elsewhere, and the glide yields to it.
        if (hadV2MovementInput && !UseForceToMove) Rig->SetVelocity({});
        else if (Rig->Velocity().LengthSquared() > 1) joystickVelocity = {};   // a blast or a geyser throws him
        constexpr float InAShaft = 8;   // times as hard: he wants to go up or down there
        const float braking = v2AirBraking * (joystickVelocity != Vector2() && hull && IsAtHatch(*hull) ? InAShaft : 1);
        // The exponent makes the braking the same per second whatever the step. With a braking of
        // 5 and a step of 0.02 s he keeps about 90%, in a shaft, at 40, about 45%. The momentum
        // from the settings counts once, in the first step after release.
        const float kept = std::exp(-braking * step) * (hadV2MovementInput ? GameSettingsService::GetAirMomentum(Type()) : 1);
        joystickVelocity *= kept;
        // Braking by a share never soon reaches zero. Below 0.01 the glide is ended, so that the
        // last branch can leave him to the body's own velocity.
        if (joystickVelocity.LengthSquared() < 0.0001f) joystickVelocity = {};
        if (UseForceToMove) {
            Rig->SetVelocity(Rig->Velocity() * kept);
            told = Rig->Velocity();
        } else if (joystickVelocity.LengthSquared() > 0) {
            Rig->MoveTo(Rig->Position() + joystickVelocity * step);
            told = joystickVelocity;
        } else {
            told = Rig->Velocity();
        }
    }
    // Set only after the branches above, which need to know about the step before.
    hadV2MovementInput = hasInput;
    OldVelocity = {};
    UpdateSharedMovementData(told);
}

// --- Fingers ---------------------------------------------------------------------------------------------------------

void UfoControll::OnMovementTouchCancelled(const Gesture& gesture) { worldMovementFingers.erase(gesture.finger); }

// Fingers on the interface don't steer.
void UfoControll::ObserveWorldMovementGesture(const Gesture& gesture, bool isStart) {
    // A finger that slides onto the interface stops steering and doesn't start again when it
    // slides off, because only a new touch puts it into the set.
    if (gesture.overInterface) {
        worldMovementFingers.erase(gesture.finger);
        return;
    }
    if (isStart) worldMovementFingers.insert(gesture.finger);
    if (worldMovementFingers.contains(gesture.finger)) NotifyManualMovementInput();
}

// Whether a finger may drag him now. Digging forbids it except in a screen-relative drag. A way
// that he was merely sent on does not, which lets OnSwiped break it off.
bool UfoControll::HandIsFree() const {
    bool digs = miningPlayerState && miningPlayerState->IsMiningMovementHeld() && !IsScreenRelativeDragActive();
    const bool taps = tapToMoveController && tapToMoveController->IsSelected();
    return !digs && !diningMovementHold && !IsImprovedJoystickInputActive() && !taps;
}

void UfoControll::OnTouchStarted(const Gesture& gesture) {
    // Must be asked before the new finger is noted. While the first finger pushes, a second one
    // doesn't take over the anchor; if the first rests without a direction, it does.
    const bool steers = !IsTapToMoveActive() && Push() != Vector2();   // another finger
    ObserveWorldMovementGesture(gesture, true);
    if (!steers && !gesture.overInterface) dragFinger = gesture.finger, dragAnchor = gesture.position, dragDirection = {};
    if (!HandIsFree()) return;
    if (IsScreenRelativeDragActive()) return BeginScreenRelativeDrag(gesture);
    if (WylaczSterowanie) return;
    if (WlaczSloMo && MyFunctionSkr) MyFunctionSkr->SlowMooo(TimeToSlow, 0.1f);
    scalingFactor = BaseScreenInch / ScreenInch;
    DeletaPozLerp = DeletaPoz = Vel = {};
    previousPosition = object->Position();
    if (Rig) Rig->SetVelocity({});
}

void UfoControll::OnTouchHeld(const Gesture& gesture) {
    ObserveWorldMovementGesture(gesture, false);
    if (!HandIsFree()) return;
    if (IsScreenRelativeDragActive()) return AccumulateScreenRelativeDrag(gesture);
    if (WylaczSterowanie) return;
    isTouch = true;
    if (!UseForceToMove && Rig) Rig->SetVelocity({});
}

void UfoControll::OnSwiped(const Gesture& gesture) {
    ObserveWorldMovementGesture(gesture, false);
    // Asked before CancelRoute. A swipe on the interface must not break off the way he was sent
    // on, so such a swipe ends here.
    const bool wasSent = IsTapToMoveActive();
    if (!HandIsFree() || WylaczSterowanie || (wasSent && gesture.overInterface)) return;
    if (wasSent) tapToMoveController->CancelRoute(false);
    isSwiping = true;
    constexpr float Way = 40;   // pixels that the anchor stays behind
    if (gesture.finger == dragFinger) {
        // The anchor trails the finger by at most 40 pixels. A finger 20 pixels to the right gives
        // 0.5 and leaves the anchor; at 100 pixels the push is 1 and the anchor follows to 40
        // behind, so turning back is felt without returning to where the touch began.
        dragDirection = ClampLength((gesture.position - dragAnchor) / Way, 1);
        dragAnchor = gesture.position - dragDirection * Way;
    }
    if (IsScreenRelativeDragActive()) return UpdateSwipeDirectionFeedback(gesture);
    if (!ControlSystemManager::UsesTouch(Type())) return;
    UpdateSwipeDirectionFeedback(gesture);
    // Bounded twice, first by length, then on each axis. With limits of 10 and 5 a swipe of (8, 6)
    // passes the first and becomes (5, 5) in the second.
    DeletaPoz = ClampLength(gesture.delta * scalingFactor, MaxDeltaPozMagnitude);
    DeletaPoz = {Clamp(DeletaPoz.x, -MaxSpeed, MaxSpeed), Clamp(DeletaPoz.y, -MaxSpeed, MaxSpeed)};
    DeletaPozLerp = SmoothDamp(DeletaPozLerp, DeletaPoz, Vel, 0.1f, Time::Delta());
    if (!Rig) return;
    if (UseForceToMove) {
        if (DeletaPoz.Length() >= 0.1f) Rig->AddForce(DeletaPozLerp.Normalized() * (Speed * 50));
        return;
    }
    Rig->SetVelocity({});
    // The swipe itself moves him, outside PhysicsStep, hence the fixed step's length. DragStep
    // afterwards only measures the way.
    Rig->MoveTo(Rig->Position() + DeletaPozLerp * (Time::FixedStep() * Speed));
}

void UfoControll::OnSwipeEnded(const Gesture&) {
    if (!IsImprovedJoystickInputActive() && !IsTapToMoveActive()) isSwiping = Pierniecie = false;
}

void UfoControll::OnTouchEnded(const Gesture& gesture) {
    // Lifting the finger still counts as steering, so the time of the last input is that of the
    // release.
    if (worldMovementFingers.erase(gesture.finger) > 0) NotifyManualMovementInput();
    if (!HandIsFree()) {
        isTouch = false;
        return;
    }
    if (IsScreenRelativeDragActive()) return EndScreenRelativeDrag(gesture);
    if (WlaczSloMo && MyFunctionSkr) MyFunctionSkr->SlowMooo(1, 0.1f);
    isTouch = false;
    if (WylaczSterowanie) return;
    DeletaPoz = {};
    // He glides on with 90% of the smoothed swipe, and DragStep slows him from there.
    if (Rig) Rig->SetVelocity(DeletaPozLerp * 0.9f);
}

void UfoControll::UpdateSwipeDirectionFeedback(const Gesture& gesture) {
    Direction now = gesture.direction == SwipeDirection::Left    ? Direction::Left
                    : gesture.direction == SwipeDirection::Right ? Direction::Right
                    : gesture.direction == SwipeDirection::Down  ? Direction::Down
                                                                 : Direction::Up;
    // The event is raised once and then waits for a change of direction. After a long swipe right,
    // the first one left only clears the flag, and the next one left of more than 15 pixels raises
    // it again.
    if (!Pierniecie && gesture.delta.Length() > 15) {
        Pierniecie = true;
        ZmianaKierunkuSwajpu.Raise();
    }
    if (now == LastDirection) return;
    LastDirection = now;
    Pierniecie = false;
}

// --- Screen-relative drag --------------------------------------------------------------------------------------------

void UfoControll::BeginScreenRelativeDrag(const Gesture& gesture) {
    if (WylaczSterowanie || gesture.overInterface || worldMovementFingers.size() > 1 || screenDragGestureActive) return;   // a thumb on the gun's button doesn't count
    ResetScreenRelativeDrag();
    screenDragFinger = gesture.finger;
    screenDragPreviousScreenPosition = gesture.position;
    screenDragLastSampleTime = Time::RealNow();
    screenDragGestureActive = isTouch = true;
    if (WlaczSloMo && MyFunctionSkr) MyFunctionSkr->SlowMooo(TimeToSlow, 0.1f);
    if (Rig) Rig->SetVelocity({});
}

void UfoControll::AccumulateScreenRelativeDrag(const Gesture& gesture) {
    if (WylaczSterowanie || !screenDragGestureActive || gesture.finger != screenDragFinger) return;
    // The position is taken over before the ways out below, so a drag that paused for a second
    // finger goes on from where the finger is now, without a jump.
    Vector2 before = std::exchange(screenDragPreviousScreenPosition, gesture.position);
    if (worldMovementFingers.size() > 1) {
        screenDragReleaseVelocity = {};
        return;
    }
    if (!WorldCamera) WorldCamera = Camera::Main();
    if (!WorldCamera || !Rig) return;
    float depth = object->Position().z;
    // Both points lie on the plane at his depth, so at a sensitivity of 1 he covers the finger's
    // way in world units however near the camera is. Several events may come before a physics
    // step, hence the sum.
    Vector2 delta = WorldCamera->ScreenToPlane(gesture.position, depth) - WorldCamera->ScreenToPlane(before, depth);
    delta *= GameSettingsService::ScreenRelativeDragSensitivity();
    screenDragPendingWorldDelta += delta;
    // The time has a floor, so a gesture with no time of its own doesn't divide by zero: 0.1 units
    // then give 24 a second.
    screenDragLatestSampleVelocity = delta / std::max(gesture.deltaTime, 1 / 240.0f);
    screenDragLastSampleTime = Time::RealNow();
    screenDragHasFreshSample = true;
    // Blended over the samples, so that a single jerk at the end doesn't decide how he flies off.
    screenDragReleaseVelocity = Lerp(screenDragReleaseVelocity, screenDragLatestSampleVelocity, screenDragReleaseVelocitySmoothing);
}

void UfoControll::EndScreenRelativeDrag(const Gesture& gesture) {
    if (!screenDragGestureActive || gesture.finger != screenDragFinger) return;
    // The last bit of way must be added while the drag still counts as active, because afterwards
    // it would be refused. The release is only queued here, and the physics step carries it out.
    AccumulateScreenRelativeDrag(gesture);
    screenDragGestureActive = false;
    screenDragReleaseQueued = true;
    screenDragFinger = -1;
    isTouch = isSwiping = Pierniecie = false;
    if (WlaczSloMo && MyFunctionSkr) MyFunctionSkr->SlowMooo(1, 0.1f);
}

void UfoControll::ResetScreenRelativeDrag() {
    screenDragFinger = -1;
    screenDragGestureActive = screenDragReleaseQueued = screenDragHasFreshSample = false;
    screenDragPendingWorldDelta = screenDragReleaseVelocity = screenDragLatestSampleVelocity = screenDragLastReportedVelocity = {};
    screenDragLastSampleTime = 0;
}

void UfoControll::UpdateScreenRelativeDragPhysics() {
    if (WylaczSterowanie) {
        ResetScreenRelativeDrag();
        return UpdateSharedMovementData({});
    }
    // Waiting way goes first, so a queued release comes in a later step with nothing left to move.
    // Less than 0.001 units stays in the sum and adds up.
    if (screenDragPendingWorldDelta.LengthSquared() > 0.000001f) {
        Vector2 delta = std::exchange(screenDragPendingWorldDelta, {});
        Rig->MoveTo(Rig->Position() + delta);
        screenDragHasFreshSample = false;
        screenDragLastReportedVelocity = delta / std::max(Time::Delta(), 0.0001f);
        return UpdateSharedMovementData(screenDragLastReportedVelocity);
    }
    // A pull works only once the finger is up, and it then drops the queued release as well.
    if (!screenDragGestureActive && TryApplyInteractionAttraction({}, false)) return ResetScreenRelativeDrag();
    if (screenDragReleaseQueued) {
        // A gathered velocity of 10 with a momentum of 0.5 lets him go at 5, or at the maximum if
        // that is less.
        Vector2 velocity = ClampLength(screenDragReleaseVelocity * screenDragReleaseMomentum, screenDragMaxReleaseSpeed);
        Rig->SetVelocity(velocity);
        screenDragLastReportedVelocity = velocity;
        screenDragReleaseQueued = false;
        screenDragReleaseVelocity = {};
        return UpdateSharedMovementData(velocity);
    }
    if (!screenDragGestureActive) return UpdateSharedMovementData(Rig->Velocity());   // he coasts
    Rig->SetVelocity({});
    if (std::exchange(screenDragHasFreshSample, false)) screenDragLastReportedVelocity = screenDragLatestSampleVelocity;
    // The last velocity goes on being reported between samples, so a short gap between touch
    // events doesn't look like a stop; a longer rest does.
    if (Time::RealNow() - screenDragLastSampleTime > SampleTimeout) screenDragLastReportedVelocity = {};
    UpdateSharedMovementData(screenDragLastReportedVelocity);
}

// --- A gentle pull ---------------------------------------------------------------------------------------------------

void UfoControll::RequestInteractionAttraction(Vector2 targetPosition, float range, float speed, float stopDistance, float inputThreshold) {
    // A request from too far away changes nothing, and an earlier one stays valid. A good one
    // replaces it.
    if (range <= 0 || speed <= 0 || !Rig || Distance(Rig->Position(), targetPosition) > range) return;
    // The bounds on the threshold mean that a push of half a stick is enough to resist any
    // requested pull.
    requestedAttraction = {targetPosition, range, speed, std::max(stopDistance, 0.0f), Clamp(inputThreshold, 0.01f, 0.5f),
                           Time::RealNow() + AttractionRequestLife};
}

void UfoControll::CancelInteractionAttraction() { requestedAttraction.validUntil = -1; }

// The sum has a sign, so pulls to the left and right cancel out, and it starts anew whenever he is
// steered.
bool UfoControll::WasDrawnAside() const {
    constexpr float Far = 0.5f;   // world units
    return std::fabs(drawnAside) > Far;
}

// What was asked for, or something usable that is nearer.
bool UfoControll::FindAttraction(bool requestedOnly, Attraction& found) const {
    float distance = Distance(Rig->Position(), requestedAttraction.position);
    // The range is checked again because he may have moved since the request.
    bool requested = Time::RealNow() <= requestedAttraction.validUntil && distance <= requestedAttraction.range;
    Attraction thing;
    bool drawn = !requestedOnly && OnEnableAddToObiektyInteractable::TryGetClosestPlayerAttractor(Rig->Position(), thing.position, thing.speed, thing.stopDistance, thing.inputThreshold);
    // The nearer one wins, and on a tie the usable thing: with the request 3 away and the thing 2
    // away he goes to the thing.
    if (drawn && (!requested || Distance(Rig->Position(), thing.position) <= distance)) {
        found = thing;
        return true;
    }
    // Filled in even when the answer is no, so callers must look at the answer first.
    found = requestedAttraction;
    return requested;
}

bool UfoControll::TryApplyInteractionAttraction(Vector2 manualInput, bool requestedOnly) {
    Attraction wanted;
    if (WylaczSterowanie || diningMovementHold || !Rig || !FindAttraction(requestedOnly, wanted)) return false;
    if (manualInput.LengthSquared() >= wanted.inputThreshold * wanted.inputThreshold) return false;
    Rig->SetVelocity({});
    Vector2 way = wanted.position - Rig->Position();
    // Standing 2 away with a stop distance of 0.5 leaves 1.5 to go; at a speed of 3 and a step of
    // 0.02 s he moves 0.06. The smaller of the two is taken, so he never overshoots. With nothing
    // left he is held still, and the step still counts as used.
    float left = way.Length() - wanted.stopDistance;
    Vector2 move = left > 0 ? way.Normalized() * std::min(wanted.speed * Time::Delta(), left) : Vector2();
    if (left > 0) Rig->MoveTo(Rig->Position() + move);
    drawnAside += move.x;
    StopJoystick();
    SetTapToMoveVelocity(move / Time::Delta());
    return true;
}
