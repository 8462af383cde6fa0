/*
 * Plays a part of the interface in or out with one tween. Show and Disable guard themselves with
 * two flags, so a repeated call starts nothing new, and both go through Begin. Begin picks a
 * getter and a setter for the animation type, then runs the tween between From and To. When a
 * Disable has played out, its completion switches the object off.
 */
#include "game/interface/UITweener.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"

DESCRIBE_ENUM(UIAnimationTypes, Fade, Move, Scale, RecTransMove, RecMoveX)
DESCRIBE(UITweener, objectToAnimate, animationType, easeType, duration, BackWordDuration, deley, startPositionOffset, From, To, showOnEnable,
         workOnDisable, OnDisableComplete, Show, TurnOff)

void UITweener::OnEnable() {
    // An object switched off from outside, without Disable, still has this flag set; left so, the
    // next Show would return at once.
    StartAnimation = false;
    if (!showOnEnable) return;
    _tween.Kill();
    Show();
}

void UITweener::Show() {
    if (StartAnimation) return;
    // Switching it on may show it already: that is one showing, not two.
    if (!object->ActiveSelf()) object->SetActive(true);
    if (StartAnimation) return;
    _tween.Kill();
    StartAnimation = true;
    EndAnimation = false;
    Begin(true, nullptr);
}

void UITweener::Disable(std::function<void()> OnComplete) {
    if (EndAnimation) return;
    StartAnimation = false;
    EndAnimation = true;
    Begin(false, [this, OnComplete] {
        // The callback runs while the object is still on; OnDisableComplete is raised only after
        // it is off.
        if (OnComplete) OnComplete();
        object->SetActive(false);
        OnDisableComplete.Raise();
    });
}

void UITweener::TurnOff() {
    if (workOnDisable) Disable(nullptr);
}

void UITweener::Begin(bool in, std::function<void()> done) {
    // Without a target no tween starts and done is not called.
    if (!objectToAnimate) {
        Log::Error("No object to animate", this);
        return;
    }
    std::function<Vector3()> get;
    std::function<void(Vector3)> set;
    Ref<Object> target = objectToAnimate;
    Ref<RectTransform> rect = target->Get<RectTransform>();
    switch (animationType) {
        case UIAnimationTypes::Fade: {
            Ref<OpacityGroup> group = target->GetOrAdd<OpacityGroup>();
            // The opacity travels in x, so a fade reads only From.x and To.x.
            get = [group] { return Vector3(group->Alpha(), 0); };
            set = [group](Vector3 value) { group->SetAlpha(value.x); };
            break;
        }
        case UIAnimationTypes::Move:
            get = [target] { return target->LocalPosition(); };
            set = [target](Vector3 value) { target->SetLocalPosition(value); };
            break;
        case UIAnimationTypes::Scale:
            get = [target] { return target->LocalScale(); };
            set = [target](Vector3 value) { target->SetLocalScale(value); };
            break;
        case UIAnimationTypes::RecTransMove:
        case UIAnimationTypes::RecMoveX: {
            bool onlyX = animationType == UIAnimationTypes::RecMoveX;
            get = [rect] { return Vector3(rect->AnchoredPosition()); };
            set = [rect, onlyX](Vector3 value) { rect->SetAnchoredPosition({value.x, onlyX ? rect->AnchoredPosition().y : value.y}); };
            break;
        }
        default: return;
    }
    bool fade = animationType == UIAnimationTypes::Fade;
    // Other types without this jump start from where the target stands, so turning round halfway
    // goes on from there.
    if (fade || (in && startPositionOffset)) set(From);
    // With duration 0.3, BackWordDuration 0.2 and deley 0.1, a move comes in within 0.3 s after
    // waiting 0.1 s, and leaves within 0.2 s at once. A fade takes 0.3 s after 0.1 s in both
    // directions.
    _tween = Tweens::To(this, get, set, in || fade ? To : From, in || fade ? duration : BackWordDuration);
    _tween.SetEase(easeType).SetRealTime().SetDelay(in || fade ? deley : 0);
    if (done) _tween.OnComplete(std::move(done));
}
