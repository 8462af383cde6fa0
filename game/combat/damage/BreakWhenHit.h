#pragma once

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/fights/Contracts.h"

class AudioEvent_;
class EfektRozw;

// Shatters the thing it lies on after so many hits: into pieces, if it is a destructible prop.
class BreakWhenHit : public Component, public ITakeDamage {
public:
    int hits = 2;
    Ref<Object> warning;       // is on between the last of them and its end; none: it breaks at once
    float burns = 1.2f;        // s of that
    Ref<EfektRozw> effect;
    Ref<AudioEvent_> sound;
    AuthoredEvent<> OnBroken;

    int ID() const override { return 0; }
    int HitPoints() const override { return hits; }
    void TakeDamage(DamageInfo& damageInfo) override;
    void OnEnable();           // burns down anew if it was switched off meanwhile

private:
    Routine BurnDown();
    void Shatter(Vector2 place, Vector2 direction);
};
