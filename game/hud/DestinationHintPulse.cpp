/*
 * Swings an element's scale and opacity together along a sine of real time. Enabling remembers the
 * scale, each frame is computed from it so that nothing adds up, and disabling restores it, or the
 * next enabling would take a shrunken scale for the base.
 */
#include "game/hud/DestinationHintPulse.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"

DESCRIBE(DestinationHintPulse, pulsujacyElement, canvasGroup, pulsePeriod, scaleAmount, minimumAlpha, maximumAlpha)

void DestinationHintPulse::OnEnable() {
    if (!pulsujacyElement && object->ChildCount() > 0) pulsujacyElement = object->Child(0)->Get<RectTransform>();
    if (!canvasGroup) canvasGroup = object->Get<OpacityGroup>();
    if (pulsujacyElement) baseScale = pulsujacyElement->object->LocalScale();
    Apply(0);
}

void DestinationHintPulse::Update() {
    Apply(static_cast<float>(std::sin(Time::RealNow() * 2 * Pi / pulsePeriod)) * 0.5f + 0.5f);
}

void DestinationHintPulse::OnDisable() {
    if (pulsujacyElement) pulsujacyElement->object->SetLocalScale(baseScale);
    if (canvasGroup) canvasGroup->SetAlpha(maximumAlpha);
}

void DestinationHintPulse::Apply(float pulse) {
    // With scaleAmount 0.09 the scale runs from 0.91 to 1 of the base, never above it.
    if (pulsujacyElement) pulsujacyElement->object->SetLocalScale(baseScale * (1 - scaleAmount + scaleAmount * pulse));
    if (canvasGroup) canvasGroup->SetAlpha(minimumAlpha + Clamp(pulse, 0, 1) * (maximumAlpha - minimumAlpha));
}
