#include "engine/time/TimeScale.h"

#include "engine/Engine.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"

namespace {

const EngineHook clear(Engine::Moment::ClearState, [] { TimeScale::SetNow(1); });

}

void TimeScale::MoveTo(float scale, float perSecond) {
    target = scale;
    speed = perSecond;
    moving = true;
}

float TimeScale::Goal() { return moving ? target : Time::Scale(); }

void TimeScale::SetNow(float scale) {
    moving = false;
    Time::SetScale(scale);
    // Slow motion shortens the steps as well; a run that ended in it must not leave them so.
    if (scale != 1) return;
    Time::SetFixedStep(Time::BaseFixedStep);
    Time::SetLargestDelta(Time::BaseLargestDelta);
}

void TimeScale::Advance(float realSeconds) {
    if (!moving) return;
    float now = ::MoveTowards(Time::Scale(), target, speed * realSeconds);
    if (now == target) SetNow(target);
    else Time::SetScale(now);
}
