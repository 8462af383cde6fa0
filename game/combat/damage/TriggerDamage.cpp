/*
 * Turns trigger contacts into hits, in two directions: OnTriggerDamage hurts whoever touches it,
 * GetDamageOnTrigger hurts its own object or a chosen one.
 */
#include "game/combat/damage/TriggerDamage.h"

#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/time/Time.h"
#include "game/common/fights/Contracts.h"

DESCRIBE_ENUM(DamageType, Pocisk, Rozerwanie, Przypieczka, WylaczBezEfektu, Frozen)
DESCRIBE(OnTriggerDamage, Damage, isContactDamage, Wrog, DamageType, NaTrigerEvent)
DESCRIBE(GetDamageOnTrigger, Damage, Warstwa, DamageType, ObiektDoZadaniaObrazen)

void OnTriggerDamage::OnTriggerBegin(const Contact& contact) {
    // The receiver must sit on the touched object itself.
    Ref<ITakeDamage> receiver = Wrog.Has(contact.object->layer) ? contact.object->Get<ITakeDamage>() : nullptr;
    if (!receiver) return;
    constexpr float Flickers = 0.4f;   // s: where it's narrow two bodies part and meet again many times, and that is one touch
    // Compares with the previous body and time before both are replaced. Ignored touches renew the
    // time too: of touches at 0, 0.3 and 0.6 s only the first hurts. Another body in between makes
    // the next touch count again.
    const bool again = std::exchange(touched, contact.object) == contact.object && Time::Now() - touchedAt < Flickers;
    touchedAt = Time::Now();
    if (again) return;
    DamageInfo hit(object, Damage, 0, {0, -1}, 5, DamageType);
    hit.IsContactDamage = isContactDamage;
    receiver->TakeDamage(hit);
    NaTrigerEvent.Raise();
}

// Has no such pause, so each new contact on the layer hurts.
void GetDamageOnTrigger::OnTriggerBegin(const Contact& contact) {
    if (!Warstwa.Has(contact.object->layer)) return;
    Object& victim = ObiektDoZadaniaObrazen ? *ObiektDoZadaniaObrazen : *object;
    Ref<ITakeDamage> receiver = victim.Get<ITakeDamage>();
    if (!receiver) return Log::Warning("Nie znaleziono komponentu ITakeDamage + " + victim.name, this);
    DamageInfo hit(object, Damage, 0, {0, -1}, 5, DamageType);
    receiver->TakeDamage(hit);
}
