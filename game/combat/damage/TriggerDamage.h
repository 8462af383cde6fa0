#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/combat/damage/DamageInfo.h"

struct Contact;

// Hurts whatever enters its trigger: spikes, steam, fire.
class OnTriggerDamage : public Component {
public:
    int Damage = 1;
    bool isContactDamage = true;
    LayerMask Wrog;                   // whom it hurts
    ::DamageType DamageType = ::DamageType::Pocisk;
    AuthoredEvent<> NaTrigerEvent;    // after each hit

    void OnTriggerBegin(const Contact& contact);
};
