/*
 * Declares the stateless easing curves and poses with which dialogs open and close.
 */
#pragma once

#include "engine/math/Matrix.h"
#include "engine/ui/Canvas.h"

class DialogTheme;

// How panels and cards come and go. `t` runs from 0 to 1.
struct DialogMotion {
    static float Smooth01(float t);
    static float EaseOutCubic(float t);
    static float EaseOutBackSoft(float t);

    static float InitialOpenScale(const DialogTheme& theme);
    static float InitialOpenAngle(const DialogTheme& theme);   // degrees, by chance
    // For the moment before the first step; ApplyOpenPose then takes over with the same
    // startRotation.
    static void ApplyInitialPose(RectTransform& target, const DialogTheme& theme, float startRotation);
    static bool OpensTransparent(const DialogTheme& theme);
    // canvasGroup may be null here and in the functions below; then only scale and rotation
    // change, and the opacity is left out.
    static void ApplyOpenPose(RectTransform& target, const Ref<OpacityGroup>& canvasGroup, const DialogTheme& theme,
                              float t, float startRotation);
    static void ApplyPunchPose(RectTransform& target, const DialogTheme& theme, float t, float startRotation);

    struct Pose {   // in which a closing panel or card was found
        Vector3 scale{1, 1, 1};
        Quaternion rotation;
        float alpha = 1;
        static Pose Of(RectTransform& target, const Ref<OpacityGroup>& canvasGroup);
    };
    static void ApplyClosePose(RectTransform& target, const Ref<OpacityGroup>& canvasGroup, const DialogTheme& theme,
                               const Pose& start, float t);
    // Also needed after a close, which leaves its target shrunk, transparent or both.
    static void ApplyFullPose(RectTransform& target, const Ref<OpacityGroup>& canvasGroup);
};
