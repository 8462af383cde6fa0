/*
 * Turns physics contacts into firings of effects. Collisions are filtered by speed and screen
 * position, triggers by layer and tag, and what passes calls RozwalTo with a place.
 */
#include "game/effects/ContactEffects.h"

#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(OnColisionEfect, MyFunctionSkr, MocKolizji, TylkoJesliNaWkranie, W_miejscuKolizji, Efekt)
DESCRIBE(OnTrigerEfekt, MaskaNaKtoraReaguje, TagNaKtoryReaguje, OnEnter, Efekt)

void OnColisionEfect::EfektNaKol(Vector3 position) {
    for (const Ref<EfektRozw>& effect : Efekt) effect->RozwalTo(position);
}

void OnColisionEfect::OnCollisionBegin(const Contact& contact) {
    if (contact.relativeVelocity.Length() < MocKolizji) return;
    Vector3 own = object->Position(), at(own.x, own.y, 0);
    // Without a contact point the place stays the object's own, at z = 0.
    if (W_miejscuKolizji && contact.pointCount > 0) at = contact.points[0];
    if (TylkoJesliNaWkranie) {
        // The object's own place is tested, even when the effects fire at the contact; exactly 0
        // or 1 counts as outside.
        float x = MyFunctionSkr->PozWKamerze(own).x;
        if (x <= 0 || x >= 1) return;
    }
    EfektNaKol(at);
}

void OnTrigerEfekt::OnTriggerBegin(const Contact& contact) {
    if (!MaskaNaKtoraReaguje.Has(contact.Layer()) || (!TagNaKtoryReaguje.empty() && contact.Tag() != TagNaKtoryReaguje)) return;
    for (const Ref<EfektRozw>& effect : Efekt) effect->RozwalTo(object->Position());
    OnEnter.Raise();
}
