/*
 * Implements a component's switch and its calls by name, mostly by handing them to the life cycle,
 * the delayed calls and the routines. Operations and callbacks are looked up in the component's
 * described type, so that type must be set before they are used. A name counts only if its
 * operation takes no arguments; otherwise an error is logged and nothing runs.
 */
#include "engine/object/Component.h"

#include "engine/data/Log.h"
#include "engine/object/LifeCycle.h"
#include "engine/object/Type.h"
#include "engine/time/DelayedCalls.h"

Component::~Component() = default;

void Component::SetEnabled(bool on) {
    if (engineSide.enabled == on) return;
    // Set before LifeCycle acts, so code run from there reads the new state, and setting the same
    // state again returns at once.
    engineSide.enabled = on;
    if (on) LifeCycle::EnableComponent(*this);
    else LifeCycle::DisableComponent(*this);
}

void Component::CallLater(std::string_view name, float delay, float period) {
    // A dying component takes on no new calls, and says nothing about it.
    if (engineSide.dying) return;
    const Operation* operation = engineSide.type->FindOperation(name);
    if (operation && operation->arguments.empty()) DelayedCalls::Add(*this, *operation, delay, period);
    else Log::Error(engineSide.type->name + " has no operation " + std::string(name) + " without arguments to call later", this);
}

void Component::CancelCalls(std::string_view name) { DelayedCalls::Cancel(*this, name); }
void Component::CancelCalls() { DelayedCalls::Cancel(*this); }
bool Component::CallPending(std::string_view name) const { return DelayedCalls::Pending(*this, name); }
// Reads a counter instead of searching the pending calls, so it is cheap to ask often.
bool Component::CallPending() const { return engineSide.calls > 0; }

RoutineHandle Component::StartRoutine(Routine routine) { return Routines::Start(std::move(routine), *this); }
void Component::StopRoutines() { Routines::StopAll(*this); }

void Component::Call(std::string_view name) {
    const Operation* operation = engineSide.type->FindOperation(name);
    if (operation && operation->arguments.empty()) operation->call(this, nullptr);
    else Log::Error(engineSide.type->name + " has no operation " + std::string(name) + " without arguments", this);
}

void Component::Notify(Callback callback, void* argument) {
    // A type without this callback has an empty entry, and the notification is dropped silently.
    if (Type::Handler handler = (*engineSide.type)[callback]) CallGuarded(*this, handler, argument);
}
