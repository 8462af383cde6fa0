/*
 * Drifts and spins at random on two separate timers, and heads back when too far from where it was
 * enabled. Update chooses direction and spin; PhysicsStep hands them to the body, and does nothing
 * without one.
 */
#include "game/enemies/ships/AirEnemy.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"

DESCRIBE(AirEnemy, speed, rotationSpeed, boundarySize)

static Vector2 Unit(Vector2 way) { return way.Length() > 1e-5f ? way / way.Length() : Vector2(); }

void AirEnemy::OnCreate() { rb = object->Get<Body>(); }

void AirEnemy::OnEnable() {
    boundaryCenter = object->Position().XY();
    SetRandomDirection();
    SetRandomRotation();
}

void AirEnemy::SetRandomDirection() {
    const float x = Random::Range(-1.0f, 1.0f), y = Random::Range(-1.0f, 1.0f);
    // A roll too close to zero gives no direction, and it stands still until the next one.
    currentDirection = Unit({x, y});
    changeDirectionTimer = Random::Range(2.0f, 5.0f);
}

void AirEnemy::SetRandomRotation() {
    currentRotation = Random::Range(-rotationSpeed, rotationSpeed);
    changeRotationTimer = Random::Range(1.0f, 3.0f);
}

void AirEnemy::Update() {
    if ((changeDirectionTimer -= Time::Delta()) <= 0) SetRandomDirection();
    if ((changeRotationTimer -= Time::Delta()) <= 0) SetRandomRotation();
    const Vector2 home = boundaryCenter - object->Position().XY();
    // Comes last, so it beats a direction rolled in the same frame. With a 10 by 10 boundary it
    // turns back beyond 5 units, and once inside keeps that course until the timer runs out.
    if (home.Length() > std::max(boundarySize.x, boundarySize.y) / 2) currentDirection = Unit(home);
}

void AirEnemy::PhysicsStep() {
    if (!rb) return;
    rb->SetVelocity(currentDirection * speed);
    rb->SetAngularVelocity(currentRotation);
}
