#pragma once

#include "engine/object/Component.h"

struct DamageInfo;

// Of snow: fire hurts it several times as much. Bind DeathEffectManager.OnHitWithReference to Hit.
class Melts : public Component {
public:
    int Times = 3;
    void Hit(DamageInfo& hit);
};
