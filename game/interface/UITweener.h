#pragma once

#include <functional>

#include "engine/animation/Tween.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

enum class UIAnimationTypes { Fade, Move, Scale, RecTransMove /* anchored position */, RecMoveX };

// Slides, fades or grows a part of the interface in and out, also while the game stands still. It is switched off once it
// is out.
class UITweener : public Component {
public:
    Ref<Object> objectToAnimate;
    UIAnimationTypes animationType = UIAnimationTypes::Fade;
    Ease easeType = Ease::Default;
    float duration = 0, BackWordDuration = 0, deley = 0;   // s: in, out, before it comes in
    bool startPositionOffset = false;   // jumps to From first
    Vector3 From, To;                   // alpha, place or scale, out and in; a fade goes this way both times
    bool showOnEnable = false;
    bool workOnDisable = false;         // TurnOff hides it
    AuthoredEvent<> OnDisableComplete;  // it is out and off
    bool StartAnimation = false, EndAnimation = false;   // it is in, or out, or on the way there

    void Show();                                        // nothing when it is in
    void Disable(std::function<void()> OnComplete);     // nothing, and no callback, when it is out
    void TurnOff();

    void OnEnable();

private:
    void Begin(bool in, std::function<void()> done);
    Tween _tween;
};
