#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// A number that swings to its goal.
struct Spring {
    float value = 0, goal = 0, velocity = 0;

    // frequency in Hz; damping 1 just doesn't overshoot, 0 swings for ever.
    void Advance(float seconds, float frequency, float damping);
    void Set(float now) { value = goal = now, velocity = 0; }
};

// Moves its object by three springs: after a target, to a goal, or back from a bump.
class SpringPose : public Component {
public:
    enum class Part : uint8_t { Position, LocalPosition, Rotation, Scale };
    Part part = Part::Position;
    Ref<Object> target;          // whose position (rotation, scale) it follows; none: the goal given by MoveTo
    Vector3 offset;
    Vector3 frequency{3, 3, 3};  // Hz, each axis
    Vector3 damping{0.4f, 0.4f, 0.4f};
    bool realTime = false;

    void SetNow(Vector3 value);
    void MoveTo(Vector3 value);
    void Bump(Vector3 velocity);
    Vector3 Value() const { return {x.value, y.value, z.value}; }

    void OnEnable();
    void LateUpdate();

private:
    Vector3 Read(Object& from) const;
    void Write(Vector3 value);
    Spring x, y, z;
};
