/*
 * Moves points with a spring that chases a goal, and uses it for things that dodge a tracked
 * position and for a plain follower. A RepelPoint registers with the single RepelPointManager when
 * enabled. The manager tests sleeping points a few per frame, puts those that must move on a
 * second list, and ticks that list until ManagedTick reports rest. SecondOrderDemo owns its spring
 * and needs no manager.
 */
#include "game/scenery/hanging/SecondOrderDynamics.h"

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/common/Values.h"

DESCRIBE(RepelPoint, target, maxRepelDistance, frequency, damping, repelStrength, PinPoint, onTargetEnter)
DESCRIBE(RepelPointManager, proximityRefreshInterval)
DESCRIBE(SecondOrderDemo, target, f, z, r, OnEnableReset, OnDisableReset)

SecondOrderDynamics::SecondOrderDynamics(float f, float z, float r, Vector2 x0) : xp(x0), y(x0) {
    float w = 2 * Pi * f;
    k1 = z * f / Pi;
    // f must be above zero, since w is a divisor here and below. An f of 0.5 gives w = Pi and k2
    // of about 0.101; an f of 1 gives about 0.025, a much stronger pull.
    k2 = 1 / (w * w);
    k3 = r * z / w;
}

Vector2 SecondOrderDynamics::Update(float T, Vector2 x, std::optional<Vector2> xd) {
    if (!xd) {
        // Without a given velocity it is estimated from the goal's shift since the last call, so T
        // must not be zero; the callers return early in that case.
        xd = (x - xp) / T;
        xp = x;
    }
    float k2stable = std::max({k2, T * T / 2 + T * k1 / 2, T * k1});   // a long step must not make it burst
    // The position moves first, with the old velocity; the new velocity is then worked out from
    // the moved position. Swapping the two lines changes how the spring behaves.
    y += yd * T;
    yd += (x + *xd * k3 - y - yd * k1) * (T / k2stable);
    return y;
}

// --- A point

Vector3 RepelPoint::GetPinWorldPosition() const {
    // The offset is kept in the pin's space, so the rest place moves and turns with the pin.
    return _usesRuntimePinOffset ? PinPoint->PointToWorld(_runtimePinLocalOffset) : PinPoint->Position();
}

bool RepelPoint::IsTargetInside(Vector2 origin) const {
    float radius = std::max(maxRepelDistance, 0.0f);
    // Strictly less, so a radius of zero or below never has the target inside.
    return (target->position.XY() - origin).LengthSquared() < radius * radius;
}

// Squared: at rest means within 0.01 units of the pin.
bool RepelPoint::IsAtRest() const { return (object->Position().XY() - _originalPosition).LengthSquared() <= 0.0001f; }

void RepelPoint::ResetSimulation() {
    if (!PinPoint) return;
    Vector3 rest = GetPinWorldPosition();
    object->SetPosition(rest);
    _originalPosition = _targetPosition = rest;
    // A new spring drops the old speed and takes up changed settings.
    _dynamics.emplace(frequency, damping, repelStrength, rest);
    _settledFrames = 0;
    _targetInsideRange = false;
}

void RepelPoint::SetRuntimePin(Ref<Object> pinPoint, Vector3 restWorldPosition) {
    bool active = ActiveAndEnabled();
    // Register ignores a point that is already listed, so it has to leave first to be tested
    // against its new pin.
    if (active) RepelPointManager::Unregister(this);
    PinPoint = pinPoint;
    _usesRuntimePinOffset = static_cast<bool>(pinPoint);
    _runtimePinLocalOffset = pinPoint ? pinPoint->PointToLocal(restWorldPosition) : Vector3();
    ResetSimulation();
    if (active) RepelPointManager::Register(this);
}

void RepelPoint::SetInsideState(bool inside) {
    // Compared before the flag is overwritten, so the event is raised on entering and not on each
    // test while inside.
    bool entered = inside && !_targetInsideRange;
    _targetInsideRange = inside;
    if (entered) onTargetEnter.Raise();
}

bool RepelPoint::RefreshProximity() {
    if (!IsReady()) return false;
    _originalPosition = GetPinWorldPosition();
    bool inside = IsTargetInside(_originalPosition);
    SetInsideState(inside);
    // A point also wakes when its pin has moved away from it, because the rest place was read anew
    // above.
    return inside || !IsAtRest();
}

bool RepelPoint::ManagedTick(float deltaTime) {
    if (deltaTime <= 0 || !IsReady()) return false;
    if (!_dynamics) _dynamics.emplace(frequency, damping, repelStrength, object->Position());
    _originalPosition = GetPinWorldPosition();
    Vector2 tracked = target->position;
    bool inside = IsTargetInside(_originalPosition);
    SetInsideState(inside);
    _targetPosition = _originalPosition;
    if (inside) {
        Vector2 away = object->Position() - Vector3(tracked);
        // Away from the target as seen from the object; if they coincide, as seen from the rest
        // place; if that fails too, straight up. Normalizing a zero vector would give no
        // direction.
        if (away.LengthSquared() <= 1e-6f) away = _originalPosition - tracked;
        if (away.LengthSquared() <= 1e-6f) away = {0, 1};
        _settledFrames = 0;
        // With a radius of 5 and the target 2 from the rest place, the goal lies 3 units off it;
        // at the edge of the range the push fades to 0.
        _targetPosition += away.Normalized() * (maxRepelDistance - Distance(_originalPosition, tracked));
    }
    object->SetPosition(Vector3(_dynamics->Update(deltaTime, _targetPosition), object->Position().z));
    if (inside) return true;
    if (!IsAtRest()) {
        _settledFrames = 0;
        return true;
    }
    // A spring may just be swinging through its rest place, so only the third tick in a row at
    // rest snaps it there and ends the simulation.
    if (++_settledFrames <= 2) return true;
    object->SetPosition(Vector3(_originalPosition, object->Position().z));
    return false;
}

void RepelPoint::OnEnable() {
    // Reset comes first: registering may already find the target inside and set the flag that a
    // reset would clear.
    ResetSimulation();
    RepelPointManager::Register(this);
}

void RepelPoint::OnDisable() {
    RepelPointManager::Unregister(this);
    _targetInsideRange = false;
}

void RepelPoint::OnDestroy() { RepelPointManager::Unregister(this); }

// --- All of them

Ref<RepelPointManager> RepelPointManager::_instance;

Ref<RepelPointManager> RepelPointManager::GetOrCreate() {
    if (_instance) return _instance;
    if (Ref<RepelPointManager> present = FindAny<RepelPointManager>()) return _instance = present;
    return Object::Create("RepelPointManager")->Add<RepelPointManager>();
}

void RepelPointManager::OnCreate() {
    if (_instance && _instance != this) {
        Destroy(Ref<Object>(object));
        return;
    }
    _instance = this;
    Scenes::Keep(object);
}

void RepelPointManager::Register(Ref<RepelPoint> point) {
    if (!point || !Engine::Playing()) return;
    Ref<RepelPointManager> manager = GetOrCreate();
    if (std::find(manager->_registered.begin(), manager->_registered.end(), point) != manager->_registered.end()) return;
    manager->_registered.push_back(point);
    if (point->RefreshProximity()) manager->AddToSimulation(point);
}

void RepelPointManager::Unregister(Ref<RepelPoint> point) {
    if (!point || !_instance) return;
    std::erase(_instance->_registered, point);
    _instance->RemoveFromSimulation(point);
    // The list may have shrunk below the scan position.
    if (_instance->_scanIndex >= _instance->_registered.size()) _instance->_scanIndex = 0;
}

void RepelPointManager::AddToSimulation(Ref<RepelPoint> point) {
    if (std::find(_simulated.begin(), _simulated.end(), point) == _simulated.end()) _simulated.push_back(point);
}

void RepelPointManager::ScanSleepingPoints(float deltaTime) {
    size_t count = _registered.size();
    if (count == 0) return;
    // Spreads the tests over the interval: 100 points at 0.08 s and a frame of 0.016 s make 20
    // tests. Three points make 0.6, so none now and one next frame, with the fraction carried
    // over.
    _scanAccumulator += static_cast<float>(count) * deltaTime / std::max(proximityRefreshInterval, 0.02f);
    // After a long frame each point is still tested at most once.
    size_t owed = std::min(count, static_cast<size_t>(_scanAccumulator));
    _scanAccumulator -= std::floor(_scanAccumulator);
    for (; owed > 0 && !_registered.empty(); --owed) {
        if (_scanIndex >= _registered.size()) _scanIndex = 0;
        Ref<RepelPoint> point = _registered[_scanIndex];
        if (!point) {
            // The next point slides into this index, so the index stays.
            _registered.erase(_registered.begin() + static_cast<std::ptrdiff_t>(_scanIndex));
            continue;
        }
        ++_scanIndex;
        bool moving = std::find(_simulated.begin(), _simulated.end(), point) != _simulated.end();
        if (!moving && point->RefreshProximity()) AddToSimulation(point);
    }
}

void RepelPointManager::SimulateActivePoints(float deltaTime) {
    // Backwards, so that removing the current point does not shift those still to be visited.
    for (size_t i = _simulated.size(); i-- > 0;) {
        if (i >= _simulated.size()) continue;   // others left on the way
        // A copy, not a reference, because the tick can raise an event that changes the list.
        Ref<RepelPoint> point = _simulated[i];
        if (point && !point->ManagedTick(deltaTime)) RemoveFromSimulation(point);
    }
    std::erase_if(_simulated, [](const Ref<RepelPoint>& point) { return !point; });
}

void RepelPointManager::Update() {
    if (Time::Delta() <= 0) return;
    // Scanning first lets a woken point move in the same frame.
    ScanSleepingPoints(Time::Delta());
    SimulateActivePoints(Time::Delta());
}

// --- A follower

void SecondOrderDemo::SetPozToTransform(Vector3 position) {
    // The spring begins anew at this position; the settings are remembered so that Update notices
    // a change and restarts it.
    dynamics.emplace(f, z, r, position);
    lastF = f;
    lastZ = z;
    lastR = r;
}

void SecondOrderDemo::Start() { SetPozToTransform(object->Position()); }

void SecondOrderDemo::OnEnable() {
    if (OnEnableReset) SetPozToTransform(object->Position());
}

void SecondOrderDemo::OnDisable() {
    if (OnDisableReset && target) target->SetPosition(object->Position());
}

void SecondOrderDemo::Update() {
    if (f != lastF || z != lastZ || r != lastR) SetPozToTransform(object->Position());
    if (Time::Delta() <= 0) return;
    // The spring works in the plane; the target keeps its own z.
    target->SetPosition(Vector3(dynamics->Update(Time::Delta(), object->Position()), target->Position().z));
}
