#include "engine/time/DelayedCalls.h"

#include <map>

#include "engine/data/Log.h"
#include "engine/object/Component.h"
#include "engine/object/Type.h"
#include "engine/time/Time.h"

namespace {

struct Call {
    Component* component;   // leaves with its calls, so it always lives
    const Operation* operation;
    float period;
    int frame;              // from which it may run: physics steps lie behind the frame they belong to
};
using When = std::pair<double, uint64_t>;   // game time, then the order of scheduling

std::map<When, Call> calls;
uint64_t scheduled = 0;

}

void DelayedCalls::Add(Component& component, const Operation& operation, float delay, float period) {
    ++component.engineSide.calls;
    calls.emplace(When(Time::NowExact() + delay, ++scheduled), Call{&component, &operation, period, delay > 0 ? Time::Frame() + 1 : 0});
}

void DelayedCalls::Cancel(Component& component, std::string_view operation) {
    if (component.engineSide.calls == 0) return;
    std::erase_if(calls, [&](const auto& entry) {
        const Call& call = entry.second;
        if (call.component != &component || (!operation.empty() && call.operation->name != operation)) return false;
        --component.engineSide.calls;
        return true;
    });
}

bool DelayedCalls::Pending(const Component& component, std::string_view operation) {
    if (component.engineSide.calls == 0) return false;
    for (const auto& [when, call] : calls) {
        if (call.component == &component && (operation.empty() || call.operation->name == operation)) return true;
    }
    return false;
}

void DelayedCalls::RunDue() {
    // A call that is scheduled on the way waits for the next frame; a repetition makes up the periods it missed.
    uint64_t newest = scheduled;
    for (auto next = calls.begin(); next != calls.end() && next->first.first <= Time::NowExact();) {
        When when = next->first;
        if (when.second > newest || next->second.frame > Time::Frame()) {
            ++next;
            continue;
        }
        Call call = next->second;
        calls.erase(next);
        if (call.period > 0) calls.emplace(When(when.first + call.period, when.second), call);
        else --call.component->engineSide.calls;
        Ref<Component> component = call.component;
        try {
            call.operation->call(component.get(), nullptr);
        } catch (const std::exception& error) {
            Log::Exception(error, component.get());
        }
        next = calls.begin();
    }
}
