#pragma once

#include <cstdint>
#include <set>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/ControlType.h"
#include "game/controls/IStopSterowanie.h"

class Body;
class Camera;
class CharacterAnimationController;
class Collider;
class InputPlayer;
class MyFunction;
class PlayerStateMenager;
class TapToMoveController;
class Vector3Var;
struct Gesture;

// Moves the hero as the player asks, under whichever control type is active, and tells where he is and how fast. Speeds
// are world units a second.
class UfoControll : public Component, public IStopSterowanie {
public:
    enum class Direction { Up, Down, Left, Right };

    bool WylaczSterowanie = false;        // the player's control is off
    Ref<Vector3Var> PlayerPoz, PlayerVel; // shared with whoever follows him
    Vector3 MyVelocity;
    Ref<Body> Rig;
    Ref<Camera> WorldCamera;
    float Speed = 0.5f;                   // a stick pushed fully means seven times as much
    float MaxSpeed = 5;                   // of a drag, each way
    Vector2 DeletaPoz, DeletaPozLerp, Vel;
    float ScreenInch = 0, scalingFactor = 0;   // the screen's diagonal; how much a drag counts on it
    float MaxDeltaPozMagnitude = 100;
    Ref<MyFunction> MyFunctionSkr;
    bool WlaczSloMo = false;              // time slows down while a finger is down
    float TimeToSlow = 0.3f;
    bool UseForceToMove = false;          // by forces on the body instead of moving it
    AuthoredEvent<> ZmianaKierunkuSwajpu; // a fast swipe in a new direction
    Direction LastDirection = Direction::Up;
    bool isSwiping = false;
    int playerId = 0;

    // Screen-relative drag: he follows the finger wherever on the screen it is.
    float screenDragReleaseMomentum = 0.25f;        // part of the finger's speed that is kept
    float screenDragMaxReleaseSpeed = 30;
    float screenDragReleaseVelocitySmoothing = 0.5f;

    // Sticks and keys
    float accelerationTime = 0.1f;                  // s to reach the speed, under the older types
    float virtualJoystickSpeedMultiplier = 1;
    float improvedJoystickAccelerationTime = 0.06f;
    float v2AirAccelerationTime = 0.12f, v2AirControl = 0.75f;
    float v2AirBraking = 3;                         // 1/s

    // --- For others
    void iSterowanie(bool Stop) override;           // true: off
    // Is the player steering just now? Asking counts as having noticed it.
    bool HasManualMovementInput();
    void NotifyManualMovementInput();
    Vector2 Push() const;                           // where the player steers him at this moment, at most 1 long
    bool SteersOn() const;                          // aside or up; who pushes down may stand on the ground
    bool Rises() const { return rises; }            // he was last steered up, not down
    uint32_t MovementInputVersion() const { return movementInputVersion; }   // another one after each touch of the controls
    float LastMovementInputTime();                  // game time
    void SetDiningMovementHold(bool hold);          // he sits until the player steers
    bool IsDiningMovementHeld();
    void SetRestMovementHold(bool hold) { SetDiningMovementHold(hold); }
    bool IsRestMovementHeld() { return IsDiningMovementHeld(); }
    // Draws him to a place while the player does nothing; holds for a quarter second. Usable things draw him by themselves.
    void RequestInteractionAttraction(Vector2 targetPosition, float range, float speed, float stopDistance, float inputThreshold);
    void CancelInteractionAttraction();
    bool WasDrawnAside() const;                     // to where he is now, by what he does himself; not once the player has steered
    bool TryApplyInteractionAttraction(Vector2 manualInput, bool requestedOnly);   // true: it moved or held him in this step
    void SetTapToMoveVelocity(Vector2 velocity);
    void Throw(Vector2 velocity, float seconds);    // he flies there, whatever the player steers
    void UpdateSharedMovementData(Vector2 velocity);

    void OnCreate();
    void OnEnable();
    void Start();
    void PhysicsStep();
    void OnDisable();

private:
    ControlType Type() const;
    Vector2 SteeredOnFoot() const;        // by stick, cross or keys
    bool IsTapToMoveActive() const;
    bool IsScreenRelativeDragActive() const { return Type() == ControlType::ScreenRelativeDrag; }
    bool IsImprovedJoystickInputActive() const;
    float GetVirtualJoystickSpeedMultiplier() const;
    bool IsCharacterGrounded() const;
    bool HandIsFree() const;   // drags may move him now

    void OnTouchStarted(const Gesture& gesture);
    void OnTouchHeld(const Gesture& gesture);
    void OnSwiped(const Gesture& gesture);
    void OnSwipeEnded(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    void OnMovementTouchCancelled(const Gesture& gesture);
    void OnFocusChanged(bool) { worldMovementFingers.clear(); }
    void ObserveWorldMovementGesture(const Gesture& gesture, bool isStart);
    void UpdateSwipeDirectionFeedback(const Gesture& gesture);

    void DragStep();
    void ClassicJoystickStep(Vector2 input);
    void UpdateImprovedJoystickMovement(Vector2 input);
    void BeginScreenRelativeDrag(const Gesture& gesture);
    void AccumulateScreenRelativeDrag(const Gesture& gesture);
    void EndScreenRelativeDrag(const Gesture& gesture);
    void UpdateScreenRelativeDragPhysics();
    void ResetScreenRelativeDrag();
    void StopJoystick();

    InputPlayer* player = nullptr;
    Ref<PlayerStateMenager> miningPlayerState;
    Ref<TapToMoveController> tapToMoveController;
    Ref<Collider> hull;                   // how wide he is
    bool rises = true;
    Ref<CharacterAnimationController> characterAnimationController;

    int screenDragFinger = -1;
    Vector2 screenDragPreviousScreenPosition, screenDragPendingWorldDelta;
    Vector2 screenDragReleaseVelocity, screenDragLatestSampleVelocity, screenDragLastReportedVelocity;
    double screenDragLastSampleTime = 0;
    bool screenDragHasFreshSample = false, screenDragGestureActive = false, screenDragReleaseQueued = false;

    Vector2 tapToMoveVelocity;
    float thrownUntil = 0;   // game time
    std::set<int> worldMovementFingers;   // went down outside the interface
    bool diningMovementHold = false;
    float lastMovementInputTime = 0;
    uint32_t movementInputVersion = 0;
    struct Attraction {
        Vector2 position;
        float range = 0, speed = 0, stopDistance = 0, inputThreshold = 0;
        double validUntil = -1;           // real time
    } requestedAttraction;
    float drawnAside = 0;                 // world units to the right since the player last steered
    bool FindAttraction(bool requestedOnly, Attraction& found) const;

    bool isTouch = false;
    int dragFinger = -1;                  // the one that steers him
    Vector2 dragAnchor, dragDirection;    // where it came from, pixels; the way from there, at most 1 long
    Vector2 joystickVelocity, velocitySmoothRef, OldVelocity;
    bool hadV2MovementInput = false;
    Vector3 previousPosition;
    bool Pierniecie = false;              // the swipe's direction has been told
};
