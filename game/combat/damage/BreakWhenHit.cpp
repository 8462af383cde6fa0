/*
 * Counts hits and breaks the object at the last one, either at once or after a warning has burned
 * down. Both ways end in Shatter, which runs the effects, takes the object out of physics and
 * raises OnBroken.
 */
#include "game/combat/damage/BreakWhenHit.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/common/AudioEvent_.h"
#include "game/effects/BombCascade.h"
#include "game/effects/EfektRozw.h"
#include "game/scenery/breaking/BCDestructible2D.h"

DESCRIBE(BreakWhenHit, hits, warning, burns, effect, sound, OnBroken)

void BreakWhenHit::TakeDamage(DamageInfo& damageInfo) {
    // With hits at 2, the first hit leaves 1 and returns, the second reaches 0 and goes on. Later
    // ones stop at the first test, so it can't break or be lit twice.
    if (hits <= 0 || --hits > 0) return;
    if (!warning) return Shatter(damageInfo.HitPoint ? *damageInfo.HitPoint : object->Position().XY(), damageInfo.Direction);
    BombCascade::Inherit(*object, BombCascade::From(*object));   // of the blast that set it off, which is over when it breaks
    warning->SetActive(true);
    StartRoutine(BurnDown());
}

void BreakWhenHit::OnEnable() {
    // A warning that is still on shows that the burning was cut short, since BurnDown switches it
    // off at its end. The full time runs again.
    if (warning && warning->ActiveSelf()) StartRoutine(BurnDown());
}

Routine BreakWhenHit::BurnDown() {
    co_await Seconds(burns);
    // Off before it shatters, so that a later OnEnable doesn't burn it down a second time.
    warning->SetActive(false);
    Shatter(object->Position().XY(), {});
}

void BreakWhenHit::Shatter(Vector2 place, Vector2 direction) {
    if (Ref<BCDestructible2D> pieces = object->Get<BCDestructible2D>()) pieces->Break(place, direction);
    // The object itself stays; only its shape and body stop taking part, so the pieces and the
    // effects don't collide with it.
    if (Ref<Collider> shape = object->Get<Collider>()) shape->SetEnabled(false);
    if (Ref<Body> body = object->Get<Body>()) body->SetSimulated(false);
    if (effect) effect->RozwalTo(object->Position());
    if (sound) sound->PlayInPoz(object->Position(), 2, 1);
    OnBroken.Raise();
}
