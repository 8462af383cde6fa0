#pragma once

#include <memory>
#include <string>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/object/Component.h"
#include "game/common/fights/DamageInfo.h"

class Body;
class DamageTypeEfectManager;
class EfektRozw;
class MySetColor;
class Pool;

// What burning and freezing look like, once for the scene.
class DamageEffectAssets : public Component {
public:
    static inline Ref<DamageEffectAssets> Instance;
    Ref<Object> EfektPrzypieczkaPref;                 // template of the flames on a burning actor
    Ref<EfektRozw> EfektLoop, EfektPzypieczkiEnd;     // now and then, and at the end
    Ref<EfektRozw> EfektFrozen, EfektFrozenLoop, EfektFrozenEnd;
    void OnCreate();
};

inline constexpr Color Charred{0.36f, 0.27f, 0.33f, 1};   // the tint of who burns: dark, and still to be recognised

// Something a hit does to an actor for a while.
class DamageState {
public:
    virtual ~DamageState() = default;
    virtual void EnterState(DamageTypeEfectManager& target) = 0;
    virtual void ExitState(DamageTypeEfectManager& target) = 0;   // also when it ends by itself

protected:
    DamageState(Ref<Object> target, float duration) : duration(duration), target(std::move(target)) {}
    float duration;                                   // s
    Ref<Object> target;
    RoutineHandle timeline, repeats;
    Tween tint;
};

// Flames, and the actor blackens.
class Przypalenie : public DamageState {
public:
    Przypalenie(Ref<Object> target, float duration);
    void EnterState(DamageTypeEfectManager& target) override;
    void ExitState(DamageTypeEfectManager& target) override;

private:
    Routine Burn(Ref<DamageTypeEfectManager> holder);
    Routine Flicker();
    void ReturnFlames();
    Ref<EfektRozw> EfektPrzypieczka;                  // the flames
    bool exited = false;
};

// Nothing moves it.
class Stopped : public DamageState {
protected:
    Stopped(Ref<Object> target, float duration);
    void Stop();
    void Release();

private:
    std::vector<Ref<Component>> stopped;              // of what moves it
    Ref<Body> Rig;
    float RigDraging = 0;                             // its damping before
};

// Blue and stiff; the next hit is the last.
class Frozen : public Stopped {
public:
    Frozen(Ref<Object> target, float duration);
    void EnterState(DamageTypeEfectManager& target) override;
    void ExitState(DamageTypeEfectManager& target) override;

private:
    Routine Freeze(Ref<DamageTypeEfectManager> holder);
    Routine Crackle();
};

// It can't help it: it sways to the music and forgets what it was about.
class Dancing : public Stopped {
public:
    Dancing(Ref<Object> target, float duration) : Stopped(std::move(target), duration) {}
    void EnterState(DamageTypeEfectManager& target) override;
    void ExitState(DamageTypeEfectManager& target) override;

private:
    Routine Dance(Ref<DamageTypeEfectManager> holder);
    Ref<Object> side;                                 // what sways
    Vector3 upright;                                  // its angles before
};

// Holds the one state an actor is in.
class DamageTypeEfectManager : public Component {
public:
    Ref<::MySetColor> MySetColor;                     // none: the one on its object
    std::unique_ptr<DamageState> _currentState;

    void ZapodajDamageEfekt(DamageType Rodzaj);       // burns and freezes; other hits do nothing
    void ApplyDamage(std::unique_ptr<DamageState> NewState);
    void WylaczEfekt();
    void KoniecEfektu();                              // for the state: it is over

    void OnCreate();
    void OnGivenBack(Pool&) { WylaczEfekt(); }        // before its figure, which would hear nothing while it stands still
    void OnDisable() { WylaczEfekt(); }

    using Component::StartRoutine;                    // states run on it

private:
    std::unique_ptr<DamageState> over;                // until it has returned
    float since = 0;                                  // s, game time: when the present one began
};
