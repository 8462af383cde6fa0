#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;

// Drifts about the place where it was switched on, and slowly turns.
class AirEnemy : public Component {
public:
    float speed = 5;                    // units/s
    float rotationSpeed = 100;          // degrees/s at most, either way
    Vector2 boundarySize{10, 10};       // it stays within half of the longer side

    void OnCreate();
    void OnEnable();
    void Update();
    void PhysicsStep();

private:
    void SetRandomDirection();
    void SetRandomRotation();
    Ref<Body> rb;
    Vector2 boundaryCenter, currentDirection;
    float changeDirectionTimer = 0, changeRotationTimer = 0;   // s
    float currentRotation = 0;          // degrees/s
};
