#pragma once

#include <functional>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"

class Camera;
class CameraBoundaries;
class CameraRig;
struct Gesture;

// The free view of the player's ship: one finger drags it, a pinch or the wheel zooms, sticks pan. While it is active the
// follow camera rests. Depths are the camera's z, in front of the plane z = 0.
class CameraDrag : public Component {
public:
    float decelerationRate = 0.95f;      // of the speed after letting go, in a 60th of a second
    float velocityMultiplier = 0.1f;     // of a drag; and world units a stick pans in a 60th of a second seen from near
    Vector3 dragVelocity, previousPosition;
    bool dragging = false;
    bool allowZoomInZoomOut = true;
    float minFOV = 15, maxFOV = 90;      // the nearest and the farthest depth: both negative, maxFOV the lower one
    float zoomSpeed = 10;                // 1/s
    bool isCameraMoving = false;         // glides to a place
    bool inputLocked = false;
    bool useBoundaries = false;          // pans stay within those of the follow camera
    Ref<CameraBoundaries> numericBoundaries;
    Ref<Camera> cam;
    Ref<CameraRig> cameraRig;
    float targetZ = 0, MosthPozZ = 0;    // the depth it goes to, the one it has
    std::function<void()> NaKoniecPrzesuwania;   // after a glide

    bool IsInputLocked() const { return inputLocked; }
    void SetInputLocked(bool locked);
    void StopCameraMovement();
    void HoldCameraAtWorldPosition(Vector3 position);   // and locks the input
    void RestoreDefaultPlayerZoom();                    // gives the view back to the follow camera
    void MoveCameraToWorldPosition(Vector3 newPos, float durationOfMovement, std::function<void()> OnComplete = nullptr);
    Vector3 ClosestAllowedWorldPosition(Vector3 position) const;
    void ForceEndAllTargetTransitions();

    void OnEnable();
    void Start();
    void Update();
    void OnDisable();

private:
    bool Ignores(const Gesture& gesture) const;
    void OnTouchStarted(const Gesture& gesture);
    void OnTouchHeld(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    void OnPinched(const Gesture& gesture);
    void Pan(Vector2 input);
    void MoveTo(Vector3 position);
    Vector3 UnderFinger(const Gesture& gesture) const;
    Routine Glide(Vector3 target, float duration);

    RoutineHandle gliding;
    Tween tween;
};

// The view of the ship glides to it, unless it is in sight.
class OnSelectedMoveCamera : public Component {
public:
    void OnSelect(SelectEvent& event);
};
