#include "engine/time/TimeScale.h"

#include <algorithm>
#include <vector>

#include "engine/Engine.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"

namespace {

// Never destroyed: windows may outlive it at the program's end.
std::vector<TimeHold*>& Holds() {
    static auto* holds = new std::vector<TimeHold*>;
    return *holds;
}

const EngineHook clear(Engine::Moment::ClearState, [] {
    Holds().clear();
    TimeScale::SetNow(1);
});

}

void TimeScale::MoveTo(float scale, float perSecond) {
    target = scale;
    speed = perSecond;
    moving = true;
}

static constexpr float Creeps = 5;   // s of real time, then it stands still

// Only when something changes does it write Time's scale.
void TimeScale::Apply() {
    if (Holds().empty()) held = 0;
    float slowest = own;
    for (const TimeHold* hold : Holds()) slowest = std::min(slowest, hold->scale);
    Time::SetScale(held < Creeps ? slowest : 0);
}

void TimeScale::SetNow(float scale) {
    moving = false;
    own = scale;
    Apply();
    // Slow motion shortens the steps as well; a run that ended in it must not leave them so.
    if (scale != 1) return;
    Time::SetFixedStep(Time::BaseFixedStep);
    Time::SetLargestDelta(Time::BaseLargestDelta);
}

void TimeScale::Advance(float realSeconds) {
    if (!Holds().empty() && held < Creeps && (held += realSeconds) >= Creeps) Apply();
    if (!moving) return;
    own = ::MoveTowards(own, target, speed * realSeconds);
    if (own == target) SetNow(target);
    else Apply();
}

void TimeHold::Begin(float slow) {
    End();
    scale = slow;
    Holds().push_back(this);
    TimeScale::Apply();
}

void TimeHold::End() {
    if (std::erase(Holds(), this) > 0) TimeScale::Apply();
}
