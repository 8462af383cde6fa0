/*
 * Turns a scale from 0 to 1 into a place in an animation clip and glides there with a tween, whose
 * steps go through Show.
 */
#include "game/ship/machines/SkalaWzrostuAnim.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"

DESCRIBE(SkalaWzrostuAnim, Anim, AnimClipName, SetAnim)

void SkalaWzrostuAnim::SetAnim(float Skala) {
    constexpr float Seconds = 0.3f;
    const float goal = std::clamp(Skala, 0.0f, Full);
    // Without this, an earlier glide would go on writing its places over the new ones.
    way.Kill();
    if (goal == 0) return Show(0);
    way = Tweens::To(this, [this] { return CurrentTimAnim; }, [this](float now) { Show(now); }, goal, Seconds).SetEase(Ease::InOutQuad).SetRealTime();
}

void SkalaWzrostuAnim::Show(float place) {
    CurrentTimAnim = place;
    if (Anim) Anim->Play(AnimClipName, 0, place);
}
