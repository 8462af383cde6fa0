#include "game/enemies/steering/PointedGun.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"

DESCRIBE(PointedGun, speed, still, PointAt, HoldStill)

void PointedGun::PointAt(Vector2 place) {
    if (Time::Now() < until) return;
    object->SetAngle(MoveTowardsAngle(object->Angle(), AngleOf(place - object->Position().XY()), speed * Time::Delta()));
}

void PointedGun::HoldStill() { until = Time::Now() + still; }
