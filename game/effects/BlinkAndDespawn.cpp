/*
 * Returns objects to a named pool after a delay. One component waits, toggles a sprite at a rising
 * rate and gives its object back; the other draws its delay, waits and calls Usun. Both start
 * their routine in OnEnable, so a reused object goes through it again.
 */
#include "game/effects/BlinkAndDespawn.h"

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Layers.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"

DESCRIBE(BlinkAndDespawn, ObjToBlink, PoolName, BlinkDuration, StartBlinkingAfter)
DESCRIBE(UsunZPooliPoCzasie, PoolName, TimeToDespawen, RandomTime, Usun)

Routine BlinkAndDespawn::BlinkAndDespawnRoutine() {
    Log::Message("BlinkAndDespawnRoutine", this);
    ObjToBlink->SetEnabled(true);   // its last life may have ended in the dark
    co_await Seconds(StartBlinkingAfter);
    float interval = 0.1f, since = 0;
    for (double end = Time::Now() + BlinkDuration; Time::Now() < end;) {
        // The intervals run 0.1, 0.083, 0.069 s and so on. Once they are shorter than a frame, the
        // sprite toggles once a frame.
        if (since >= interval) {
            ObjToBlink->SetEnabled(!ObjToBlink->Enabled());
            since = 0;
            interval /= 1.2f;
        }
        since += Time::Delta();
        co_await NextFrame();
    }
    ObjToBlink->SetEnabled(true);
    if (Pool* pool = Pools::Find(PoolName)) {
        pool->GiveBack(object);
        co_return;
    }
    Log::Error("Pool '" + PoolName + "' not found. Cannot despawn object.", this);
    object->SetActive(false);
}

void UsunZPooliPoCzasie::OnEnable() {
    TimeToDespaweTTn = Random::Range(TimeToDespawen, TimeToDespawen + RandomTime);
    StartRoutine(Poczekaj());
}

Routine UsunZPooliPoCzasie::Poczekaj() {
    co_await Seconds(TimeToDespaweTTn);
    Usun();
}

void UsunZPooliPoCzasie::Usun() {
    Pool* pool = Pools::Find(PoolName);
    // During the wait the object may have been switched off, so its state is checked only now.
    if (object->Active() && pool && pool->Gave(object)) pool->GiveBack(object);
}
