#pragma once

#include <memory>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class CameraRig;
class MyFunction;
struct CameraTarget;
struct Gesture;

// Chooses what the camera keeps in view besides the hero: enemies near him, and the two nearest of up to five bosses.
class CameraControll : public Component {
public:
    struct BossTargetLease {
        bool Tracking = false;
        Ref<Object> Target, Owner;
        Ref<CameraRig> Camera;                 // where it is shown, together with the next one
        std::shared_ptr<CameraTarget> Added;
    };
    using Lease = std::shared_ptr<BossTargetLease>;
    static constexpr size_t MostBosses = 5;
    static inline Ref<CameraControll> instance;

    Ref<MyFunction> myFunction;
    float detectionRange = 20;                 // of enemies
    float FallowSmothWhenTouch = 100, FallowSmothWhenNotTouch = 0.15f;   // s that the camera lags behind
    std::vector<Ref<Object>> ListaDodanych;    // enemies in view because of this

    // Keep the lease to release it. None when there are too many.
    Lease RegisterBossTarget(Ref<Object> target, Ref<Object> owner);
    void ReleaseBossTarget(const Lease& lease);
    void BeginBossTracking(const Ref<Object>& owner);   // its fight starts
    void ResumeBossTracking();                 // all of them
    bool IsBossTarget(const Ref<Object>& target) const;

    void Sprawdzaj();                          // on
    void ZatrzymajSprawdzanie();               // off; leases stay
    void OnTouchStarted(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();

private:
    void Track(const Ref<Object>& owner, bool all);
    void RefreshBosses();
    static void TakeOut(BossTargetLease& lease);
    Routine WatchBosses();
    Routine WatchEnemies();
    void CheckEnemies(CameraRig& rig);
    bool Ready() const;
    void Smooth(float seconds);
    Tween tween1, tween2;
    bool Wylazcone = false;
    std::vector<Lease> bossTargets;
    RoutineHandle bossRoutine, CoJakisCzasKont;
};

// A point on the ground below the hero, for the camera.
class PlayerGroundPoint : public Component {
public:
    Ref<MyFunction> myFunction;
    LayerMask GroundLayer = LayerMask(0);
    Ref<Object> GroundPoint;
    void DodajDOKamery();                      // listed there without pull
    void OnEnable();
    void OnDisable();
    void Update();
};

// Leaves the camera when it is switched off.
class OnDisableWylaczZKamery : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnDisable();
};

class OnEnableAddRoomToList : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDisable();
};
