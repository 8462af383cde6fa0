#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class LineRenderer;
class SpriteRenderer;
struct DamageInfo;

// Shows for a moment which enemy has hurt the captain: a ring closes round it, and a streak leads from there to him. Bind
// DeathEffectManager.OnHitWithReference to Show.
class ShowsAttacker : public Component {
public:
    Ref<SpriteRenderer> Ring;
    Ref<LineRenderer> Streak;

    void Show(DamageInfo& hit);
    bool HasJustHurtHim() const;
    void LateUpdate();

private:
    Ref<Object> attacker;       // may fall meanwhile
    bool fellBefore = false;    // the hit
    Vector3 place;              // of the ring
    float since = 1000;         // s
};
