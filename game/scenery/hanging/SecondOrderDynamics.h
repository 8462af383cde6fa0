#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class Vector3Var;

// A point that follows a moving goal with a springy motion.
class SecondOrderDynamics {
public:
    SecondOrderDynamics(float f, float z, float r, Vector2 x0);   // Hz, damping, response, where it begins
    Vector2 Update(float T, Vector2 x, std::optional<Vector2> xd = {});   // s, the goal, the goal's velocity

    Vector2 xp, y, yd;
    float k1, k2, k3;
};

// Rests on its pin and springs out of the way of the tracked position (the hero, as a rule).
class RepelPoint : public Component {
public:
    Ref<Vector3Var> target;
    float maxRepelDistance = 5, frequency = 0.5f, damping = 0.5f, repelStrength = 2;
    Ref<Object> PinPoint;
    AuthoredEvent<> onTargetEnter;

    bool IsReady() const { return ActiveAndEnabled() && target && PinPoint; }
    void ResetSimulation();
    void SetRuntimePin(Ref<Object> pinPoint, Vector3 restWorldPosition);
    bool RefreshProximity();              // true: it has to move
    Vector3 GetPinWorldPosition() const;
    bool IsTargetInside(Vector2 origin) const;
    void SetInsideState(bool inside);
    bool IsAtRest() const;
    bool ManagedTick(float deltaTime);    // true: go on

    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    std::optional<SecondOrderDynamics> _dynamics;
    Vector2 _originalPosition, _targetPosition;
    Vector3 _runtimePinLocalOffset;
    bool _targetInsideRange = false, _usesRuntimePinOffset = false;
    int _settledFrames = 0;
};

// Drives all repel points: tests the sleeping ones in turn and moves the disturbed ones.
class RepelPointManager : public Component {
public:
    static constexpr float DefaultProximityRefreshInterval = 0.08f;
    float proximityRefreshInterval = DefaultProximityRefreshInterval;   // s in which each is tested once

    static void Register(Ref<RepelPoint> point);
    static void Unregister(Ref<RepelPoint> point);
    static Ref<RepelPointManager> GetOrCreate();

    void AddToSimulation(Ref<RepelPoint> point);
    void RemoveFromSimulation(const Ref<RepelPoint>& point) { std::erase(_simulated, point); }
    void ScanSleepingPoints(float deltaTime);
    void SimulateActivePoints(float deltaTime);
    size_t SimulatedCount() const { return _simulated.size(); }

    void OnCreate();
    void Update();

private:
    static Ref<RepelPointManager> _instance;
    std::vector<Ref<RepelPoint>> _registered, _simulated;
    float _scanAccumulator = 0;
    size_t _scanIndex = 0;
};

// Drags a target after itself.
class SecondOrderDemo : public Component {
public:
    Ref<Object> target;
    float f = 1, z = 0.5f, r = 0.3f;
    bool OnEnableReset = false, OnDisableReset = false;

    void SetPozToTransform(Vector3 position);
    void Start();
    void OnEnable();
    void OnDisable();
    void Update();

private:
    std::optional<SecondOrderDynamics> dynamics;
    float lastF = 0, lastZ = 0, lastR = 0;
};
