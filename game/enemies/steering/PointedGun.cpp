/*
 * Turns the object towards a target at a limited rate; PointAt must still be called after
 * HoldStill, which only freezes the target for a while.
 */
#include "game/enemies/steering/PointedGun.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"

DESCRIBE(PointedGun, speed, still, PointAt, HoldStill)

void PointedGun::PointAt(Vector2 place) {
    constexpr float Quick = 4;
    const bool holds = Time::Now() < until;
    if (!holds) target = place;
    // By default 200 degrees/s, and 800 while it holds.
    object->SetAngle(MoveTowardsAngle(object->Angle(), AngleOf(target - object->Position().XY()), (holds ? Quick : 1) * speed * Time::Delta()));
}

void PointedGun::HoldStill() { until = Time::Now() + still; }
