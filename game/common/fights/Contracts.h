#pragma once

#include "game/common/fights/DamageInfo.h"

// What shooters, targets, sights and health bars promise each other. A dealer looks for them on the object it touched.

class ITakeDamage {
public:
    virtual ~ITakeDamage() = default;
    virtual int ID() const = 0;                       // its own side
    virtual int HitPoints() const = 0;                // left
    virtual void TakeDamage(DamageInfo& damageInfo) = 0;
};

class ISetDamage {
public:
    virtual ~ISetDamage() = default;
    virtual void SetupDamage(int Demage) = 0;
};

class ISetID {
public:
    virtual ~ISetID() = default;
    virtual void SetupID(int ID) = 0;
};

class ISpeed {
public:
    virtual ~ISpeed() = default;
    virtual void SetupSpeed(float Speed) = 0;         // base and current
    virtual void AddVToSpeed(float SpeedToAdd) = 0;   // current = base + this
};

class IFire {
public:
    virtual ~IFire() = default;
    virtual void FireAction(bool Fire) = 0;           // presses or releases the trigger
};

// Fire input, from whatever steers.
class IInputControlFire {
public:
    virtual ~IInputControlFire() = default;
    virtual void OnFireStart(bool CzyPlayer) = 0;     // the person at the controls
    virtual void OnFireHold(bool CzyPlayer) = 0;
    virtual void OnFireRelase(bool CzyPlayer) = 0;
};

// A sight.
class I_CzyWidze {
public:
    virtual ~I_CzyWidze() = default;
    bool CzyWidze = false;         // a target is in view
    bool CzyMogeStrzelac = false;  // the gun may shoot now
};

class IHealthObserver {
public:
    virtual ~IHealthObserver() = default;
    virtual Ref<Object> ZespamowanyHealthBar() const = 0;   // the bar's own object
    virtual Ref<Object> Target_() const = 0;                // what it follows
    virtual void SetTarget(Ref<Object> Target) = 0;
    virtual void SetOffset(float offsetY) = 0;
    // The new life as part of the full one, the new life, what was lost, whether life was added.
    virtual void SetHealth(float proc, int Life, int Demage, bool DodajeT) = 0;
};

class I_CzyMamJeszczeJednostki {
public:
    virtual ~I_CzyMamJeszczeJednostki() = default;
    virtual bool CzyMamJeszczeJednostki() const = 0;        // a spawner has units left
};

class I_TurnOn_TurnOff {
public:
    virtual ~I_TurnOn_TurnOff() = default;
    virtual void TurnOn() = 0;
    virtual void TurnOff() = 0;
};
