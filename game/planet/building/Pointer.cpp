/*
 * Moves the object that marks a building place, by one dragging finger or by the two sticks of the
 * first controller. TouchStarted claims a finger and notes where finger and object were, TouchHeld
 * shifts the object by the finger's travel, and TouchEnded lets go; touches of other fingers are
 * ignored meanwhile. Update adds the push of the sticks on its own. KamPoz's object follows at
 * once while a stick pushes, but after a drag only when the finger lifts.
 */
#include "game/planet/building/Pointer.h"

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/scenery/Anchors.h"

DESCRIBE(Pointer)

void Pointer::OnEnable() {
    Gestures::touchStarted.Add(this, &Pointer::TouchStarted);
    Gestures::touchHeld.Add(this, &Pointer::TouchHeld);
    Gestures::touchEnded.Add(this, &Pointer::TouchEnded);
    // A drag that was cut off by switching this off would otherwise still own its finger, and no
    // new one could start.
    finger = -1;
    if (Ref<CameraRig> rig = MyFunction::Shared()->CameraRig(); rig && KamPoz::instance) {
        rig->RemoveAllTargets();
        rig->AddTarget(KamPoz::instance->object);
    }
}

void Pointer::OnDisable() {
    Gestures::touchStarted.Remove(this, &Pointer::TouchStarted);
    Gestures::touchHeld.Remove(this, &Pointer::TouchHeld);
    Gestures::touchEnded.Remove(this, &Pointer::TouchEnded);
}

void Pointer::Update() {
    constexpr float Speed = 14, Least = 0.2f;   // world units/s, with the stick all the way; how far it has to be
    const InputPlayer* player = Controllers::Player(0);
    if (!player) return;
    // Both sticks add up: two pushed fully the same way give a length of 2, which is cut to 1
    // below, so 14 units/s stays the limit. A push of 0.5 gives 7 units/s, and one under 0.2
    // counts as rest.
    const Vector2 aim(player->Axis("Look Horizontal"), player->Axis("Look Vertical")), way(player->Axis("Move Horizontal"), player->Axis("Move Vertical"));
    const Vector2 push = aim + way;
    if (push.Length() < Least) return;
    object->SetPosition(object->Position() + Vector3(push.Normalized() * std::min(push.Length(), 1.0f) * Speed * Time::Delta()));
    if (KamPoz::instance) KamPoz::instance->object->SetPosition(object->Position());
}

Vector3 Pointer::UnderFinger(const Gesture& touch) { return MyFunction::Shared()->WorldCamera()->ScreenToPlane(touch.position); }

void Pointer::TouchStarted(const Gesture& touch) {
    // A finger that comes down on the interface never gets to drag, even if it slides off later,
    // since only this method claims one.
    if (finger >= 0 || touch.overInterface) return;
    finger = touch.finger;
    fingerStart = UnderFinger(touch);
    start = Vector3(object->Position().XY());
    object->Get<Body>()->SetVelocity({});
}

void Pointer::TouchHeld(const Gesture& touch) {
    // Only the travel counts, so the object doesn't jump under the finger: from start (10, 5), a
    // finger that went from (2, 2) to (5, 3) puts it at (13, 6).
    if (touch.finger == finger) object->SetPosition(start + UnderFinger(touch) - fingerStart);
}

void Pointer::TouchEnded(const Gesture& touch) {
    if (touch.finger != finger) return;
    finger = -1;
    object->Get<Body>()->SetVelocity({});
    if (KamPoz::instance) KamPoz::instance->object->SetPosition(object->Position());
}
