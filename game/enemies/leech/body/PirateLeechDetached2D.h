#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class PirateLeechBoss2D;
class PirateLeechDamageEffects2D;
class PirateLeechPart2D;

// What was cut off a leech and can't live: it drifts, tumbles and sparks for some seconds, then bursts. On the head of a
// rear that does live it is only a mark.
class PirateLeechDetached2D : public Component {
public:
    static void Create(const std::vector<Ref<PirateLeechPart2D>>& source, Ref<PirateLeechDamageEffects2D> channels, Vector2 inheritedVelocity,
                       bool physicsPieces);          // these keep their own bodies
    static void MarkLiving(const Ref<PirateLeechBoss2D>& controller);
    const Ref<PirateLeechBoss2D>& LivingBoss() const { return livingBoss; }

    void Update();
    void OnDestroy();

private:
    void Drift(float dt);
    void Burst();
    void Kick();

    std::vector<Ref<PirateLeechPart2D>> parts;
    Ref<PirateLeechDamageEffects2D> damageEffects;
    Vector2 drift;
    float elapsed = 0, nextBurst = 0;
    bool physicsPieces = false;
    Ref<PirateLeechBoss2D> livingBoss;
};
