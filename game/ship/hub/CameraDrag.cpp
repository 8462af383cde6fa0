/*
 * Lets the player look around the ship freely: a dragging finger, a pinch or the sticks move the
 * camera while the follow camera is switched off. A drag shifts the view at once and leaves a
 * speed behind, a pinch only sets a wished depth; Update then pans, coasts, zooms towards targetZ
 * and brings the result back within the limits. Other code takes the view over with a lock, a hold
 * or a glide, and inputLocked and isCameraMoving keep Update and the finger drags waiting
 * meanwhile. OnSelectedMoveCamera uses the glide to bring something selected without the pointer
 * into sight.
 */
#include "game/ship/hub/CameraDrag.h"

#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/EventSystem.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/places/view/PlaceView.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/windows/UI_OknoRoom.h"

DESCRIBE(OnSelectedMoveCamera)
DESCRIBE(CameraDrag, decelerationRate, velocityMultiplier, allowZoomInZoomOut, minFOV, maxFOV, zoomSpeed, useBoundaries)

void CameraDrag::OnEnable() {
    inputLocked = false;
    StopCameraMovement();
    Gestures::touchStarted.Add(this, &CameraDrag::OnTouchStarted);
    Gestures::touchHeld.Add(this, &CameraDrag::OnTouchHeld);
    Gestures::touchEnded.Add(this, &CameraDrag::OnTouchEnded);
    if (allowZoomInZoomOut) Gestures::pinched.Add(this, &CameraDrag::OnPinched);
    cameraRig = MyFunction::Shared()->CameraRig();
    if (cameraRig) {
        if (!cam) cam = cameraRig->object->Get<Camera>();
        Log::Message("CameraRig " + cameraRig->object->name);
        ForceEndAllTargetTransitions();
    }
    if (!cam) return;
    // A depth, so it is negative: an UprightScale of 1.5 gives -45. OnPinched stretches its far
    // limit by the same factor.
    targetZ = -30 * PlaceView::UprightScale();
    Log::Message("targetFOV: " + std::to_string(targetZ));
}

void CameraDrag::Start() {
    cam = Camera::Main();
    if (!cam) {
        Log::Error("Main Camera not found. Please ensure there is a camera tagged as 'MainCamera'.");
        return;
    }
    cameraRig = cam->object->Get<CameraRig>();
    if (cameraRig) {
        cameraRig->SetEnabled(false);
        // Fetched only if useBoundaries is set by now. Without numericBoundaries,
        // ClosestAllowedWorldPosition hands positions back unchanged.
        if (useBoundaries) numericBoundaries = cameraRig->object->Get<CameraBoundaries>();
    } else {
        Log::Warning("The main camera has no CameraRig", cam->object);
    }
    targetZ = MosthPozZ = cam->object->Position().z;
}

void CameraDrag::OnDisable() {
    // Update sets stickIsTaken anew as it runs, so its last value has to be cleared here or the
    // stick would stay taken.
    inputLocked = EventSystem::stickIsTaken = false;
    StopCameraMovement();
    Gestures::touchStarted.Remove(this, &CameraDrag::OnTouchStarted);
    Gestures::touchHeld.Remove(this, &CameraDrag::OnTouchHeld);
    Gestures::touchEnded.Remove(this, &CameraDrag::OnTouchEnded);
    if (allowZoomInZoomOut) Gestures::pinched.Remove(this, &CameraDrag::OnPinched);
    if (!cameraRig || !cam) return;
    cam->SetEnabled(true);
    cameraRig->SetEnabled(true);
    cameraRig->MoveTo(cam->object->Position());   // following goes on from where the player left the view
}

// --- Fingers ---------------------------------------------------------------------------------------------------------

bool CameraDrag::Ignores(const Gesture& gesture) const {
    const bool tapToMove = ControlSystemManager::ActiveType() == ControlType::TapToMove;
    return !cam || inputLocked || tapToMove || ControlSystemManager::IsVirtualJoystickV2InputActive() || isCameraMoving ||
           gesture.touchCount != 1 || gesture.overInterface;
}

Vector3 CameraDrag::UnderFinger(const Gesture& gesture) const { return gesture.WorldPoint(*cam, cam->object->Position().z); }

void CameraDrag::OnTouchStarted(const Gesture& gesture) {
    if (Ignores(gesture)) return;
    previousPosition = UnderFinger(gesture);
    dragging = true;
    // Ends the coasting, so a finger put down and lifted without a drag brings the view to rest.
    dragVelocity = {};
}

void CameraDrag::OnTouchHeld(const Gesture& gesture) {
    if (Ignores(gesture) || !dragging) return;
    Vector3 delta = (previousPosition - UnderFinger(gesture)).XY();
    if (delta.Length() <= 0.01f) return;   // slow movements add up
    MoveTo(cam->object->Position() + delta);
    // Only the last step of a drag decides how the view coasts: 0.5 units at a multiplier of 0.1
    // go on as 0.05 units in a 60th of a second.
    dragVelocity = delta * velocityMultiplier;
    // Measured again because the camera has just moved, perhaps less than asked at a limit. The
    // point from before the move would count that movement a second time.
    previousPosition = UnderFinger(gesture);
}

void CameraDrag::OnTouchEnded(const Gesture&) {
    // Doesn't ask Ignores: a finger lifted over the interface or during a lock must end the drag
    // too, or Update would not coast.
    if (!ControlSystemManager::IsVirtualJoystickV2InputActive()) dragging = false;
}

void CameraDrag::OnPinched(const Gesture& gesture) {
    if (inputLocked || !allowZoomInZoomOut || !cam) return;
    targetZ += gesture.pinch / 20;
    float farthest = maxFOV * PlaceView::UprightScale();
    // Depths are negative, so the farthest is the lowest number. With limits of -60 and -10, a
    // wish of -70 becomes -60 and one of -5 becomes -10. The camera itself moves later, in Update.
    targetZ = targetZ < farthest ? farthest : std::min(targetZ, minFOV);
    Log::Message("pinchRatio: " + std::to_string(gesture.pinch));
    Log::Message("targetZ: " + std::to_string(targetZ));
}

// --- Each frame ------------------------------------------------------------------------------------------------------

void CameraDrag::MoveTo(Vector3 position) { cam->object->SetPosition(ClosestAllowedWorldPosition(position)); }

// As fast on the screen from wherever he looks.
void CameraDrag::Pan(Vector2 input) {
    // Rests only if both axes are nearly still; with (0.05, 0.3) the small value counts as well.
    if (std::fabs(input.x) <= 0.1f && std::fabs(input.y) <= 0.1f) return;
    constexpr float Near = 20;   // world units that he sees across
    const float across = cam->ScreenToPlane(Vector2(static_cast<float>(Screen::width), 0)).x - cam->ScreenToPlane(Vector2()).x;
    // Seeing 40 units across doubles the pan: a full stick at a multiplier of 0.1 moves 0.2 units
    // in a 60th of a second, 12 in a second. Below 20 units across the factor stays 1.
    MoveTo(cam->object->Position() + input * velocityMultiplier * std::max(across / Near, 1.0f) * (Time::RealDelta() * 60));
}

void CameraDrag::Update() {
    if (inputLocked || isCameraMoving || !cam) return;
    if (ControlSystemManager::IsVirtualJoystickV2InputActive()) {
        dragging = false;
        dragVelocity = {};
    }
    const InputPlayer* player = Controllers::Player(0);
    if (player && !ControlSystemManager::IsKeyboardMouseV2Active()) {
        Pan({player->Axis("Look Horizontal"), player->Axis("Look Vertical")});
    }
    bool steersView = MyShip_Manager::instance && MyShip_Manager::instance->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujStatkiem;
    bool upgradeCard = UI_OknoRoom::instance && UI_OknoRoom::instance->CzyWlaczoneOkno();
    // The stick belongs to the view only while the ship is steered, no upgrade card is open and
    // EventSystem::First() gives nothing.
    EventSystem::stickIsTaken = steersView && !upgradeCard && !EventSystem::First();
    const bool stick = player && player->LastActive() && player->LastActive()->kind == ControllerKind::Joystick;
    if (EventSystem::stickIsTaken) Pan(stick ? Vector2(player->Axis("Stick Horizontal"), player->Axis("Stick Vertical")) : ControlSystemManager::GetMovementInput(player));

    float frames = Time::RealDelta() * 60;   // as fast at any frame rate
    if (!dragging) {
        MoveTo(cam->object->Position() + dragVelocity * frames);
        // The power makes the slowing independent of the frame rate: at 30 frames a second the
        // speed is multiplied by 0.95 twice, 0.9025, as in two frames at 60. It would never quite
        // reach zero, hence the cut below 0.01.
        dragVelocity *= std::pow(decelerationRate, frames);
        if (dragVelocity.Length() < 0.01f) dragVelocity = {};
    }
    if (allowZoomInZoomOut) {
        Vector3 position = cam->object->Position();
        if (std::fabs(position.z - targetZ) > 0.01f) {
            // Covers a share of what is left: from -30 to -40 at speed 10 and 60 frames a second
            // it is a sixth, to about -31.67. The last 0.01 is skipped by setting targetZ itself.
            MosthPozZ = Lerp(position.z, targetZ, Time::Delta() * zoomSpeed);
            position.z = MosthPozZ;
        } else {
            position.z = targetZ;
        }
        cam->object->SetPosition(position);
    }
    // Also without any input, so that a view left outside by narrower limits is brought back in.
    MoveTo(cam->object->Position());
}

// --- Where others want the view --------------------------------------------------------------------------------------

Vector3 CameraDrag::ClosestAllowedWorldPosition(Vector3 position) const {
    // Limits x and y only, each edge by its own switch; the depth passes through. If the edges
    // cross, right and top win, being applied last.
    if (!useBoundaries || !numericBoundaries) return position;
    const CameraBoundaries& edges = *numericBoundaries;
    if (edges.useLeft) position.x = std::max(position.x, edges.left);
    if (edges.useRight) position.x = std::min(position.x, edges.right);
    if (edges.useBottom) position.y = std::max(position.y, edges.bottom);
    if (edges.useTop) position.y = std::min(position.y, edges.top);
    return position;
}

// Unlocking stops a movement just as locking does.
void CameraDrag::SetInputLocked(bool locked) {
    inputLocked = locked;
    StopCameraMovement();
}

// A glide clears isCameraMoving only when it runs to its end. If it is stopped halfway, the flag
// has to be cleared here, or Update and drags would stay blocked. The callback of such a glide
// isn't called.
void CameraDrag::StopCameraMovement() {
    gliding.Stop();
    tween.Kill();
    dragging = isCameraMoving = false;
    dragVelocity = {};
}

void CameraDrag::ForceEndAllTargetTransitions() {
    if (!cameraRig) return;
    cameraRig->RemoveAllTargets();
    cameraRig->SetEnabled(false);
}

void CameraDrag::HoldCameraAtWorldPosition(Vector3 position) {
    SetInputLocked(true);
    ForceEndAllTargetTransitions();
    if (!cam) return;
    // Keeps the present depth as the goal, so that no zoom starts once the input is unlocked. The
    // limits aren't applied to this position.
    targetZ = cam->object->Position().z;
    cam->object->SetPosition({position.x, position.y, targetZ});
    if (cameraRig) cameraRig->ResetMovement();
}

void CameraDrag::RestoreDefaultPlayerZoom() {
    if (!cameraRig || !cam) return;
    StopCameraMovement();
    cameraRig->SetEnabled(true);
    constexpr float Glides = 0.4f;   // s
    cameraRig->ZoomTo(cameraRig->StartScreenSize().y / 2, Glides);
    if (Ref<CameraZoomToFit> zoom = cameraRig->object->Get<CameraZoomToFit>()) zoom->ResetSize();
    cameraRig->ResetMovement();
    targetZ = MosthPozZ = cam->object->Position().z;
}

// While locked the request is dropped and OnComplete isn't called. A new glide replaces a running
// one together with its callback. The target is limited beforehand, since the tween moves the
// camera past MoveTo.
void CameraDrag::MoveCameraToWorldPosition(Vector3 newPos, float durationOfMovement, std::function<void()> OnComplete) {
    if (inputLocked || !cam) return;
    gliding.Stop();
    NaKoniecPrzesuwania = std::move(OnComplete);
    isCameraMoving = true;
    gliding = StartRoutine(Glide(ClosestAllowedWorldPosition(newPos), durationOfMovement));
}

Routine CameraDrag::Glide(Vector3 target, float duration) {
    target.z = allowZoomInZoomOut ? targetZ : cam->object->Position().z;   // one movement, not a glide and then a zoom
    dragging = false;
    tween.Kill();
    tween = Tweens::Move(cam->object, target, duration).SetEase(Ease::InOutQuad);
    co_await Seconds(duration);
    tween.Kill();
    // Puts the camera exactly on the target, wherever the last step of the tween left it.
    cam->object->SetPosition(target);
    previousPosition = target;
    isCameraMoving = false;
    dragging = true;   // the speed from before the glide doesn't come back
    // Runs a copy, because a callback that asks for another glide replaces the member.
    if (std::function<void()> done = NaKoniecPrzesuwania) done();
}

void OnSelectedMoveCamera::OnSelect(SelectEvent& event) {
    if (event.byPointer || !EventSystem::KeysInUse() || !MyShip_Manager::instance || !MyShip_Manager::instance->KamDrag) return;
    const Ref<Camera> camera = Camera::Main();
    if (camera && camera->ShownRect().Contains(object->Position().XY())) return;
    MyShip_Manager::instance->KamDrag->MoveCameraToWorldPosition(object->Position(), 0.2f);
}
