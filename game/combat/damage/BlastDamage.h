#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/combat/damage/DeviceDamage.h"
#include "game/common/fights/DamageInfo.h"

class Collider;

// Hurts everybody around its place at once, and throws them outwards.
class BlastDamage : public Component {
public:
    DeviceDamage Damage = 4;
    float radius = 2.5f;
    float push = 8;                   // knockback
    LayerMask Wrog;                   // whom
    LayerMask stopsAt;                // it strikes nobody behind these
    LayerMask ground;                 // the one piece of it beside the blast is hit, too
    ::DamageType DamageType = ::DamageType::Pocisk;

    void Hurt();

private:
    void Strike(const Collider& one, Vector2 way) const;
};
