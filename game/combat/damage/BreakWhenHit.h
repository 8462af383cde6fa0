#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/combat/damage/Contracts.h"

class AudioEvent_;
class EfektRozw;

// Shatters the thing it lies on after so many hits: into pieces, if it is a destructible prop.
class BreakWhenHit : public Component, public ITakeDamage {
public:
    int hits = 2;
    float burns = 0;           // s from the last of them until it does
    Ref<Object> warning;       // is on meanwhile
    Ref<EfektRozw> effect;
    Ref<AudioEvent_> sound;
    AuthoredEvent<> OnBroken;

    int ID() const override { return 0; }
    int HitPoints() const override { return hits; }
    void TakeDamage(DamageInfo& damageInfo) override;

private:
    Routine BurnDown(Vector2 direction);
    void Shatter(Vector2 place, Vector2 direction);
};
