#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/fights/DamageInfo.h"

class Body;

// Pushes an enemy back when it is hit: bind DeathEffectManager.OnHitWithReference to PlayFeedback. Who moves it otherwise
// waits from OnBegin to OnDone.
class KnockbackFeedback : public Component {
public:
    bool StopVelOnFinish = false;
    Ref<Body> rig2d;
    float extraStrengtd = 16;         // impulse on top of the weapon's; the small ones have less, or a rifle would blow them away
    float delay = 0.15f;              // s it lasts
    AuthoredEvent<> OnBegin, OnDone;

    void PlayFeedback(DamageInfo& damageInfo);

    void OnEnable() { OnDone.Raise(); }   // listeners start from there
    void OnDisable() { CancelCalls(); }

private:
    void Reset();
};
