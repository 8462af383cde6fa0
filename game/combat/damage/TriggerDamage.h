#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/combat/damage/DeviceDamage.h"
#include "game/common/fights/DamageInfo.h"

struct Contact;

// Hurts whatever enters its trigger: spikes, steam, fire.
class OnTriggerDamage : public Component {
public:
    DeviceDamage Damage = 1;
    bool isContactDamage = true;
    LayerMask Wrog;                   // whom it hurts
    ::DamageType DamageType = ::DamageType::Pocisk;
    AuthoredEvent<> NaTrigerEvent;    // after each hit

    void OnTriggerBegin(const Contact& contact);
    float TouchedAt() const { return touchedAt; }   // somebody whom it hurts, last; game time

private:
    Ref<Object> touched;
    float touchedAt = 0;
};

// Hurts its own actor when something enters its trigger: a deadly edge.
class GetDamageOnTrigger : public Component {
public:
    int Damage = 10000;
    LayerMask Warstwa;                        // what does it
    ::DamageType DamageType = ::DamageType::Pocisk;
    Ref<Object> ObiektDoZadaniaObrazen;       // who is hurt; none: its own object

    void OnTriggerBegin(const Contact& contact);
};
