/*
 * Small scene behaviours that share no state with one another and work on the objects their fields
 * refer to. Some follow something frame by frame: a target, the touches on the screen or the main
 * camera's distance. Others act when they are switched on or off, or when a timeline or event
 * calls them. Blinking runs as a routine over many frames, and a colour tween goes on through a
 * step callback after the call has returned.
 */
#include "game/flow/components/SmallComponents.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/data/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/save/MyFunction.h"

DESCRIBE(AddTuTurnOffWhenOffScreen, MyFunctionSkr, ObiektDoSprawdzenia)
DESCRIBE(AimToTarget, target, Offset)
DESCRIBE(AnimFromTimeline, skeleton, Anim, AnimName1, AnimName2, AnimName3, AnimName4, AnimName5, AnimName6, fedback1, PlayAnim1, PlayAnim2, PlayAnim3,
         PlayAnim4, PlayAnim5, PlayAnim6, PlayFeedback1)
DESCRIBE(AttractPoint, target, attractStartDistance, maxAttractDistance, frequency, damping, attractStrength)
DESCRIBE(BlinkAndDespawn, ObjToBlink, PoolName, BlinkDuration, StartBlinkingAfter)
DESCRIBE(ChangeLayerWhenTouching, MyDefaultLayer, MyNewLayer)
DESCRIBE(ColorChanger, renderers, ChangeColor, UpdateColor, TweenColor)
DESCRIBE(OnEnableDisable_Event, WlaczNaDisableToCoWlaczone, WylaczNaOnEnable, OnEnableEvent, OnDisableEvent)
DESCRIBE(FixCameraLight2d, MainKam, cam2D, Mnoznik, FixCam2dIsHome)

void AddTuTurnOffWhenOffScreen::OnEnable() {
    auto& list = MyFunctionSkr->ObjToTurnOffWhenOffScreen;
    // Looks for itself first, so that the list holds this component once and OnDisable leaves
    // nothing behind.
    if (std::find(list.begin(), list.end(), Ref<AddTuTurnOffWhenOffScreen>(this)) == list.end()) list.emplace_back(this);
}

void AddTuTurnOffWhenOffScreen::OnDisable() { std::erase(MyFunctionSkr->ObjToTurnOffWhenOffScreen, Ref<AddTuTurnOffWhenOffScreen>(this)); }

void AimToTarget::Update() {
    Vector3 angles = object->EulerAngles();
    // The angle is measured from the x axis, but the up axis is to point at the target, hence the
    // 90 degrees less. A target straight to the right with Offset 0 gives -90.
    object->SetEulerAngles({angles.x, angles.y, AngleOf(target->Position() - object->Position()) + Offset - 90});
}

// --- Animations by name

void AnimFromTimeline::PlayAnim1() { Anim->Play(AnimName1, 0); }
void AnimFromTimeline::PlayAnim2() { Anim->Play(AnimName2, 0); }
void AnimFromTimeline::PlayAnim3() { Anim->Play(AnimName3, 0); }
void AnimFromTimeline::PlayAnim4() { skeleton->Play(AnimName4); }
void AnimFromTimeline::PlayAnim5() { skeleton->Play(AnimName5); }
void AnimFromTimeline::PlayAnim6() { skeleton->Play(AnimName6); }
void AnimFromTimeline::PlayFeedback1() { fedback1->Play(); }

// --- Attracted point

void AttractPoint::Start() {
    // The resting place is fixed here; Update measures from it and lets the follower return to it.
    home = object->Position();
    follower.emplace(frequency, damping, attractStrength, home);
}

void AttractPoint::Update() {
    Vector3 position = object->Position();
    Vector2 now = position, wanted = target->Position();
    float distance = Distance(now, wanted);
    if (distance <= maxAttractDistance) {
        // Close to the target the spring is left out: the point goes maxAttractDistance away from
        // home, in the target's direction. With home at (0, 0), the target at (0, 2) and a limit
        // of 3 it lands on (0, 3). A target exactly at home has no direction, so the point then
        // stays at home.
        Vector2 way = wanted - home;
        float length = way.Length();
        Vector2 edge = home + (length > 1e-5f ? way * (maxAttractDistance / length) : Vector2());
        object->SetPosition({edge.x, edge.y, 0});
        return;
    }
    // From attractStartDistance on, the goal is home; nearer, it is the place maxAttractDistance
    // short of the target. At distance 4 with limits 5 and 3, that is one unit towards the target.
    Vector2 goal = distance >= attractStartDistance ? home : wanted - (wanted - now) * (maxAttractDistance / distance);
    float seconds = Time::Delta();
    // The goal's speed is divided by this time, so a frame without elapsed time must end here.
    if (seconds <= 0) return;
    Vector2 next = follower->Update(seconds, goal, (goal - now) / seconds);
    object->SetPosition({next.x, next.y, position.z});
}

// --- Blinking

Routine BlinkAndDespawn::BlinkAndDespawnRoutine() {
    Log::Message("BlinkAndDespawnRoutine", this);
    co_await Seconds(StartBlinkingAfter);
    float interval = 0.1f, since = 0;
    for (double end = Time::Now() + BlinkDuration; Time::Now() < end;) {
        // Each switch makes the next interval shorter: 0.1 s, then about 0.083, then 0.069. There
        // is at most one switch a frame, so the frame rate limits how fast it gets.
        if (since >= interval) {
            ObjToBlink->SetEnabled(!ObjToBlink->Enabled());
            since = 0;
            interval /= 1.2f;
        }
        since += Time::Delta();
        co_await NextFrame();
    }
    // The blinking may end on a hidden frame; without this the object would go back to its pool
    // invisible.
    ObjToBlink->SetEnabled(true);
    if (Pool* pool = Pools::Find(PoolName)) {
        pool->GiveBack(object);
        co_return;
    }
    Log::Error("Pool '" + PoolName + "' not found. Cannot despawn object.", this);
    object->SetActive(false);
}

// --- Layers, colours, switches

void ChangeLayerWhenTouching::Update() {
    bool now = false;
    for (const Touch& touch : Input::Touches()) now |= touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled;
    // The layer is written only on a change, so until the first touch the object keeps the layer
    // it already had.
    if (now == touched) return;
    touched = now;
    object->layer = now ? MyNewLayer : MyDefaultLayer;
}

void ChangeLayerWhenTouching::OnDisable() { touched = false; }

void ColorChanger::UpdateColor(Color color) {
    static const ShaderName Tint("_Color");
    for (const Ref<Renderer>& renderer : renderers) {
        // Starts from the renderer's present values, so that setting the tint keeps the others.
        ShaderValues values = renderer->Values();
        values.Set(Tint, color);
        renderer->SetValues(values);
    }
}

void ColorChanger::TweenColor(Color startColor, Color endColor, float duration) {
    // A member rather than a local, since the steps read it after this call has returned.
    shown = startColor;
    Tweens::To(this, shown, endColor, duration).OnStep([this] { UpdateColor(shown); });
}

void OnEnableDisable_Event::OnEnable() {
    // Raised before the switching, so listeners still find the listed objects as they were.
    OnEnableEvent.Raise();
    for (const Ref<Object>& one : WylaczNaOnEnable) one->SetActive(false);
}

void OnEnableDisable_Event::OnDisable() {
    OnDisableEvent.Raise();
    if (!WlaczNaDisableToCoWlaczone) return;
    // Switches on each object still there, even one that was already off before OnEnable.
    for (const Ref<Object>& one : WylaczNaOnEnable) {
        if (one) one->SetActive(true);
    }
}

void FixCameraLight2d::LateUpdate() {
    // A camera at z -27 gives a half height of 10 with the factor 2.7, and 13.5 with 2. The factor
    // must be above zero, as it divides.
    if (MainKam && cam2D && Mnoznik > 0) cam2D->halfHeight = std::fabs(MainKam->Position().z) / Mnoznik;
}
