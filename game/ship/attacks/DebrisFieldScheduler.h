#pragma once

#include <functional>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Camera;

// Some seconds after a won attack that left no wreckage a field of it drifts near. If the captain is away, it waits for him.
class DebrisFieldScheduler : public Component {
public:
    static inline Ref<DebrisFieldScheduler> instance;
    static Ref<DebrisFieldScheduler> GetOrCreate();

    void ScheduleAfterAttack();

    void OnCreate();
    void OnDestroy();

private:
    void Forget() { StopRoutines(); }   // another game begins
    Routine SpawnSoon();
    Routine TellSoon();
};

namespace DebrisFieldDebugSpawner {

inline constexpr const char* PrefabPath = "ShipEvents/DebrisField/Prefabs/DebrisField";
bool TrySpawn();                        // now; false: there is one already, or no room for it

}

namespace DebrisFieldPlacement {

// A free place beside the ship, out of sight if there is such a one.
bool TryFind(const Bounds& ship, const Bounds& scene, const Bounds& localFootprint, float shipMargin, LayerMask blocking, const Ref<Camera>& camera, int attempts,
             const std::function<float(float, float)>& random, Vector3& position);
bool IsOutsideViewport(const Bounds& bounds, const Ref<Camera>& camera, float margin);   // margin: parts of the view

}
