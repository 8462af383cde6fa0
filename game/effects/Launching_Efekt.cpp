/*
 * Shakes the target as soon as the component is enabled. A routine jitters its position by a
 * growing amount while a tween changes its x scale, then EndShake fires the closing effects and
 * springs the scale back.
 */
#include "game/effects/Launching_Efekt.h"

#include <utility>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(Launching_Efekt, initialIntensity, intensityIncrease, target, ShakeDuration, ObjektDoWlaczenia, EfektNaWlaczenie, AnimToScale)

void Launching_Efekt::OnCreate() { OryginalScale = target->LocalScale(); }

void Launching_Efekt::StartLauching() {
    originalPosition = target->LocalPosition();
    StartRoutine(Shake());
}

Routine Launching_Efekt::Shake() {
    currentIntensity = initialIntensity;
    shaking = true;
    // AnimToScale is the x scale itself, not a factor of the old one.
    tween = Tweens::Scale(target, Vector3(AnimToScale, OryginalScale.y, OryginalScale.z), ShakeDuration).SetEase(Ease::InOutSine);
    for (float elapsed = 0; elapsed < ShakeDuration;) {
        elapsed += Time::Delta();
        currentIntensity += intensityIncrease * Time::Delta();
        // Offsets start from the saved position, so they don't add up to a drift.
        target->SetLocalPosition(originalPosition + Random::InUnitSphere() * currentIntensity);
        co_await NextFrame();
    }
    shaking = false;
    EndShake();
}

void Launching_Efekt::EndShake() {
    if (ObjektDoWlaczenia) ObjektDoWlaczenia->SetActive(true);
    if (EfektNaWlaczenie) EfektNaWlaczenie->RozwalTo(EfektNaWlaczenie->object->Position());
    target->SetLocalPosition(originalPosition);
    tween.Kill();
    tween = Tweens::Scale(target, OryginalScale, 1.1f).SetEase(Ease::OutElastic);
}

void Launching_Efekt::OnDisable() {
    tween.Complete();
    target->SetLocalScale(OryginalScale);
    // The position is put back only when a shake was cut short; after a finished one EndShake has
    // already done it.
    if (std::exchange(shaking, false)) target->SetLocalPosition(originalPosition);
}
