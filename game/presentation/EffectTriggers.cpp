/*
 * Small components that answer a collision, a trigger or being switched on with effects, a return
 * to the pool or restarted text. The first two test the contact and then hand a place to their
 * effects; the others act after a delay and so check first that their object is still on.
 */
#include "game/presentation/EffectTriggers.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Contact.h"
#include "engine/ui/Typewriter.h"
#include "game/presentation/EfektRozw.h"
#include "game/save/MyFunction.h"

DESCRIBE(OnColisionEfect, MyFunctionSkr, MocKolizji, TylkoJesliNaWkranie, W_miejscuKolizji, Efekt)
DESCRIBE(OnTrigerEfekt, MaskaNaKtoraReaguje, TagNaKtoryReaguje, OnEnter, Efekt)
DESCRIBE(UsunZPooliPoCzasie, PoolName, TimeToDespawen, RandomTime, Usun)
DESCRIBE(OnEnableResetTextAnimations, ResetTextAnimation)

void OnColisionEfect::EfektNaKol(Vector3 position) {
    for (const Ref<EfektRozw>& effect : Efekt) effect->RozwalTo(position);
}

void OnColisionEfect::OnCollisionBegin(const Contact& contact) {
    if (contact.relativeVelocity.Length() < MocKolizji) return;
    Vector3 own = object->Position(), at(own.x, own.y, 0);
    // The first contact point serves; without any, its own place at depth 0 is kept.
    if (W_miejscuKolizji && contact.pointCount > 0) at = contact.points[0];
    if (TylkoJesliNaWkranie) {
        // Its own place decides, even when the effect goes to the contact. Height isn't tested.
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

void UsunZPooliPoCzasie::OnEnable() {
    // Drawn anew each time: 2 with RandomTime 0.5 waits between 2 and 2.5 s.
    TimeToDespaweTTn = Random::Range(TimeToDespawen, TimeToDespawen + RandomTime);
    StartRoutine(Poczekaj());
}

Routine UsunZPooliPoCzasie::Poczekaj() {
    co_await Seconds(TimeToDespaweTTn);
    Usun();
}

void UsunZPooliPoCzasie::Usun() {
    Pool* pool = Pools::Find(PoolName);
    // The object may have been switched off or returned during the wait.
    if (object->Active() && pool && pool->Gave(object)) pool->GiveBack(object);
}

void OnEnableResetTextAnimations::ResetTextAnimation() {
    if (object->Active()) object->Get<Typewriter>()->Restart();
}
