/*
 * Pushes the body along the hit between OnBegin and OnDone; a hit without direction raises both
 * but pushes nothing.
 */
#include "game/combat/damage/KnockbackFeedback.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"

DESCRIBE(KnockbackFeedback, StopVelOnFinish, rig2d, extraStrengtd, delay, OnBegin, OnDone, PlayFeedback, Reset)

void KnockbackFeedback::PlayFeedback(DamageInfo& damageInfo) {
    float strength = damageInfo.KnockbackStrenght;
    // A new hit restarts the delay, or the earlier Reset would cut it short.
    CancelCalls("Reset");
    OnBegin.Raise();
    if (rig2d && damageInfo.Direction.Length() > 1e-5f) {
        Vector2 way = damageInfo.Direction.Normalized();
        float push = strength + Random::Range(-strength / 5, strength / 5) + extraStrengtd;
        // Many pellets at once throw nobody farther than one.
        rig2d->AddImpulse(way * std::max(0.0f, push - rig2d->Mass() * std::max(0.0f, Dot(rig2d->Velocity(), way))));
    }
    CallLater("Reset", delay);
}

void KnockbackFeedback::Reset() {
    if (StopVelOnFinish && rig2d) rig2d->SetVelocity({});
    OnDone.Raise();
}
