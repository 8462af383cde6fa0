/*
 * Lets several holders slow time at once: the slowest scale wins, and the scale from before the
 * first hold returns after the last. From 1, holds of 0.5 and 0.2 give 0.2.
 */
#include "game/flow/TimeHolds.h"

#include <algorithm>
#include <map>

#include "engine/Engine.h"
#include "engine/time/TimeScale.h"

namespace {

std::map<const void*, float> holds;
float before = 1;

const EngineHook clear(Engine::Moment::ClearState, TimeHolds::Forget);

void Apply() {
    float slowest = before;
    for (const auto& [who, scale] : holds) slowest = std::min(slowest, scale);
    TimeScale::SetNow(slowest);
}

}

void TimeHolds::Begin(const void* who, float scale) {
    if (holds.empty()) before = TimeScale::Goal();
    holds[who] = scale;
    Apply();
}

void TimeHolds::End(const void* who) {
    if (holds.erase(who) > 0) Apply();
}

void TimeHolds::Forget() { holds.clear(); }
