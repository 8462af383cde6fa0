#include "game/combat/damage/BreakWhenHit.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/effects/EfektRozw.h"
#include "game/progress/BombCascade.h"
#include "game/scenery/breaking/BCDestructible2D.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(BreakWhenHit, hits, burns, warning, effect, sound, OnBroken)

void BreakWhenHit::TakeDamage(DamageInfo& damageInfo) {
    if (hits <= 0 || --hits > 0) return;
    if (burns > 0) StartRoutine(BurnDown(damageInfo.Direction));
    else Shatter(damageInfo.HitPoint ? *damageInfo.HitPoint : object->Position().XY(), damageInfo.Direction);
}

Routine BreakWhenHit::BurnDown(Vector2 direction) {
    BombCascade::Inherit(*object, BombCascade::From(*object));   // of the blast that set it off, which is over by then
    if (warning) warning->SetActive(true);
    co_await Seconds(burns);
    if (warning) warning->SetActive(false);
    Shatter(object->Position().XY(), direction);
}

void BreakWhenHit::Shatter(Vector2 place, Vector2 direction) {
    if (Ref<BCDestructible2D> pieces = object->Get<BCDestructible2D>()) pieces->Break(place, direction);
    if (Ref<Collider> shape = object->Get<Collider>()) shape->SetEnabled(false);
    if (Ref<Body> body = object->Get<Body>()) body->SetSimulated(false);
    if (effect) effect->RozwalTo(object->Position());
    if (sound) sound->PlayInPoz(object->Position(), 2, 1);
    OnBroken.Raise();
}
