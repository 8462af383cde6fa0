#include "game/combat/damage/BreakWhenHit.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/effects/EfektRozw.h"
#include "game/scenery/breaking/BCDestructible2D.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(BreakWhenHit, hits, effect, sound, OnBroken)

void BreakWhenHit::TakeDamage(DamageInfo& damageInfo) {
    if (hits <= 0 || --hits > 0) return;
    Vector2 place = damageInfo.HitPoint ? *damageInfo.HitPoint : object->Position().XY();
    if (Ref<BCDestructible2D> pieces = object->Get<BCDestructible2D>()) pieces->Break(place, damageInfo.Direction);
    if (Ref<Collider> shape = object->Get<Collider>()) shape->SetEnabled(false);
    if (Ref<Body> body = object->Get<Body>()) body->SetSimulated(false);
    if (effect) effect->RozwalTo(object->Position());
    if (sound) sound->PlayInPoz(object->Position(), 2, 1);
    OnBroken.Raise();
}
