/*
 * Computes scale, rotation and opacity of a panel or card for a moment of its opening or closing
 * and sets them at once. Nothing is remembered between calls: the caller advances t, keeps the
 * start angle for an opening, and takes a Pose before a closing. ApplyFullPose ends either of them
 * in the resting state.
 */
#include "game/dialogs/views/DialogMotion.h"

#include "engine/math/Random.h"
#include "game/dialogs/themes/DialogTheme.h"

// Slow at both ends: 0.25 gives about 0.16 and 0.5 gives 0.5.
float DialogMotion::Smooth01(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}
// Fast at first, then slowing down: 0.5 already gives 0.875.
float DialogMotion::EaseOutCubic(float t) {
    float left = 1 - Clamp01(t);
    return 1 - left * left * left;
}
// Runs from 0 to 1 but goes a little over on the way: 0.5 gives about 1.02.
float DialogMotion::EaseOutBackSoft(float t) {
    float u = Clamp01(t) - 1;
    return 1 + 2.15f * u * u * u + 1.15f * u * u;
}

float DialogMotion::InitialOpenScale(const DialogTheme& theme) {
    bool grows =
        theme.OpenAnimation == DialogOpenAnimation::ScaleFade || theme.OpenAnimation == DialogOpenAnimation::Punch;
    return grows ? Clamp01(theme.StartScale) : 1;
}
// Draws a new angle on each call, so ask once per opening and pass the same value to every pose.
float DialogMotion::InitialOpenAngle(const DialogTheme& theme) {
    return theme.RandomStartRotation ? Random::Range(-theme.StartRotationRange, theme.StartRotationRange) : 0;
}
bool DialogMotion::OpensTransparent(const DialogTheme& theme) {
    return theme.OpenAnimation == DialogOpenAnimation::Fade || theme.OpenAnimation == DialogOpenAnimation::ScaleFade;
}
// Leaves the opacity alone; a caller that opens transparent has to set it.
void DialogMotion::ApplyInitialPose(RectTransform& target, const DialogTheme& theme, float startRotation) {
    target.object->SetLocalScale(InitialOpenScale(theme));
    target.object->SetLocalRotation(
        Quaternion::AroundZ(theme.OpenAnimation == DialogOpenAnimation::Punch ? startRotation : 0));
}

void DialogMotion::ApplyPunchPose(RectTransform& target, const DialogTheme& theme, float t, float startRotation) {
    constexpr float Grown = 0.48f, Back = 0.78f, Dip = 0.985f;   // over the full size, a little below it, then exactly
    float overshoot = std::max(1.0f, theme.PunchOvershoot), start = Clamp01(theme.StartScale);
    // Each stretch starts where the last one ended, so the scale does not jump. With a start of
    // 0.8 and an overshoot of 1.1 it is 0.95 at t 0.24, 1.1 at 0.48, 0.985 at 0.78 and 1 at the
    // end.
    float scale = t < Grown  ? start + Smooth01(t / Grown) * (overshoot - start)
                  : t < Back ? overshoot + Smooth01((t - Grown) / 0.3f) * (Dip - overshoot)
                             : Dip + Smooth01((t - Back) / 0.22f) * (1 - Dip);
    target.object->SetLocalScale(scale);
    target.object->SetLocalRotation(Quaternion::AroundZ(startRotation * (1 - EaseOutCubic(t))));
}

void DialogMotion::ApplyOpenPose(RectTransform& target, const Ref<OpacityGroup>& canvasGroup, const DialogTheme& theme,
                                 float t, float startRotation) {
    if (canvasGroup) canvasGroup->SetAlpha(OpensTransparent(theme) ? Smooth01(t) : 1);
    if (theme.OpenAnimation == DialogOpenAnimation::Punch) return ApplyPunchPose(target, theme, t, startRotation);
    float start = InitialOpenScale(theme);
    // The clamp cuts off what the easing goes over 1, so full size is reached at about t 0.47 and
    // held.
    target.object->SetLocalScale(start + Clamp01(EaseOutBackSoft(t)) * (1 - start));
    target.object->SetLocalRotation({});
}

DialogMotion::Pose DialogMotion::Pose::Of(RectTransform& target, const Ref<OpacityGroup>& canvasGroup) {
    return {target.object->LocalScale(), target.object->LocalRotation(), canvasGroup ? canvasGroup->Alpha() : 1};
}

// Works from the pose found at the start, so a close that interrupts an opening goes on from there
// without a jump. A start opacity of 0.5 is 0.25 halfway through a fade.
void DialogMotion::ApplyClosePose(RectTransform& target, const Ref<OpacityGroup>& canvasGroup, const DialogTheme& theme,
                                  const Pose& start, float t) {
    t = Clamp01(t);
    float s = Smooth01(t), end = Clamp01(theme.CloseEndScale), alpha = start.alpha;
    Vector3 scale = start.scale, shrunk = Lerp(start.scale, Vector3(end, end, end), s);
    switch (theme.CloseAnimation) {
        case DialogCloseAnimation::Fade:
            alpha *= 1 - s;
            break;
        case DialogCloseAnimation::Scale:
            scale = shrunk;
            break;
        case DialogCloseAnimation::ScaleFade:
            alpha *= 1 - s;
            scale = shrunk;
            break;
        // Grows for the first quarter, then shrinks to the end scale. Only scale.x is read, which
        // supposes an even scale.
        case DialogCloseAnimation::PunchOut: {
            float overshoot = std::max(1.0f, theme.ClosePunchOvershoot);
            float k = t < 0.25f ? start.scale.x + Smooth01(4 * t) * (overshoot - start.scale.x)
                                : overshoot + Smooth01((t - 0.25f) / 0.75f) * (end - overshoot);
            scale = {k, k, k};
            break;
        }
        // Without an animation of its own the target vanishes at the first call, whatever t is.
        default:
            alpha = 0;
    }
    if (canvasGroup) canvasGroup->SetAlpha(alpha);
    target.object->SetLocalScale(scale);
    target.object->SetLocalRotation(Slerp(start.rotation, {}, s));
}

void DialogMotion::ApplyFullPose(RectTransform& target, const Ref<OpacityGroup>& canvasGroup) {
    target.object->SetLocalScale(1);
    target.object->SetLocalRotation({});
    if (canvasGroup) canvasGroup->SetAlpha(1);
}
