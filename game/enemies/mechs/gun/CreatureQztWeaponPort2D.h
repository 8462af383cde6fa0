#pragma once

#include "game/combat/damage/DeviceDamage.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/enemies/mechs/Mechs.h"

class CreatureQztBurstProjectile2D;
class EfektRozw;

// A mech's gun. It fires at the point that its warning has locked, and only once that was seen for long enough.
class CreatureQztWeaponPort2D : public CreatureWeaponPort2D {
public:
    static constexpr int Order = MechOrder::Show;

    Ref<CreatureQztBurstProjectile2D> projectile;   // template
    float projectileSpeed = 85;                     // world units/s
    DeviceDamage damage = 8;
    float headRecoilDeltaSpeed = 0.09f;             // 0: none
    Ref<EfektRozw> shotEffect;                      // at the muzzle

    int ShotEffects = 0, Emitted = 0;
    Ref<CreatureQztBurstProjectile2D> LastProjectile;

    bool TryFire(const CreatureShotRequest2D& request) override;
    void ResetWeapon() override;
    void CancelWeapon() override;

    void OnCreate();
    void LateUpdate();

private:
    bool MayFire(const CreatureShotRequest2D& request) const;
    void KickHead(const CreatureShotRequest2D& shot);

    Ref<CreatureAgent2D> brain;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureAgentLife2D> life;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureQztAttackWarning2D> warning;
    Ref<CreatureQztPlayerSensor2D> sensor;
    Ref<Object> headOffset;
    float headKick = 0;
};
