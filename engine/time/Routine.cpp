/*
 * Runs coroutines step by step from one shared list. Start and StartAlone append a routine and run
 * it to its first wait; Suspend notes in its state what it waits for, and Resume, called for a
 * moment of the frame, steps those whose wait is over. A routine that ends or is stopped loses its
 * coroutine frame at once, or after the step it is in, but its entry stays until ForgetEnded, so
 * the loops can go by index while the list grows.
 */
#include "engine/time/Routine.h"

#include <utility>
#include <vector>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"

struct RoutineState {
    // Null once the coroutine frame is destroyed; the state outlives it for handles and waiters.
    std::coroutine_handle<Routine::promise_type> handle;
    Component* owner = nullptr;   // its code runs; its memory is kept
    Component* host = nullptr;    // it ends when this one's object becomes inactive
    RoutineWait wait;
    RoutineHandle part;      // the routine inside it that it waits for; both stop together
    int waitsFrom = 0;       // frame in which the wait began
    double until = 0;
    bool started = false, executing = false, stopped = false, done = false;

    bool Due(Routines::Moment moment) const {
        using For = RoutineWait::For;
        // These two ignore waitsFrom, so an end-of-frame wait begun in frame 7 can be over in
        // frame 7.
        switch (wait.kind) {
            case For::EndOfFrame: return moment == Routines::Moment::EndOfFrame;
            case For::PhysicsStep: return moment == Routines::Moment::PhysicsStep;
            default: break;
        }
        // The other kinds last at least until the next frame: begun in frame 10, Frames(0) is over
        // in 11 and Frames(3) in 13.
        if (moment != Routines::Moment::Frame || Time::Frame() <= waitsFrom) return false;
        switch (wait.kind) {
            case For::Frames: return Time::Frame() - waitsFrom >= wait.frames;
            case For::GameTime: return Time::NowExact() >= until;
            case For::RealTime: return Time::RealNow() >= until;
            case For::Other: return !wait.other.Running();
            // Conditions land here too; Resume asks them itself.
            default: return true;
        }
    }
};

namespace {

std::vector<Shared<RoutineState>> running;

const EngineHook clear(Engine::Moment::ClearState, [] { Routines::StopThoseAlone(); });

// The frame and everything its variables hold goes; the owner may go too.
void Free(RoutineState& state) {
    // A coroutine cannot be destroyed while it executes; Step calls this again once resume
    // returns.
    if (!state.handle || state.executing) return;
    // Emptied first, since destructors in the frame may stop routines and come back here.
    auto handle = std::exchange(state.handle, nullptr);
    handle.destroy();
}

}

Routine::promise_type::promise_type(Component* owner) : state(Shared<RoutineState>::New()) {
    state->handle = std::coroutine_handle<promise_type>::from_promise(*this);
    state->owner = owner;
}

void Routine::promise_type::unhandled_exception() {
    try {
        throw;
    } catch (const std::exception& error) {
        // After this the coroutine reaches its final suspend point, so Step sees it as done.
        Log::Exception(error, state->host);
    }
}

RoutineWait Routine::promise_type::await_transform(Routine inner) {
    if (!state->host) return Frames(0);
    // An inner routine that ends in its first step, or is refused because the host's object is
    // inactive, reads as not running, so the outer one goes on without suspending.
    state->part = Routines::Start(std::move(inner), *state->host);
    return await_transform(state->part);
}

Routine::~Routine() {
    // Start marks the state as started, so the Routine it consumed leaves the frame alone.
    if (state && !state->started) Free(*state);
}

bool RoutineHandle::Running() const { return state && !state->done && !state->stopped; }

void RoutineHandle::Stop() {
    if (!Running()) return;
    state->stopped = true;
    // Copied first, because this handle may itself lie in the frame that Free destroys.
    RoutineHandle part = state->part;
    Free(*state);
    part.Stop();
}

void RoutineWait::Suspend(RoutineState& state) {
    state.wait = std::move(*this);
    state.waitsFrom = Time::Frame();
    if (state.wait.kind == For::GameTime) state.until = Time::NowExact() + state.wait.seconds;
    if (state.wait.kind == For::RealTime) state.until = Time::RealNow() + state.wait.seconds;
}

RoutineHandle Routines::Start(Routine routine, Component& host) {
    RoutineHandle handle;
    if (!host.object->Active()) return handle;
    auto state = routine.state;
    state->started = true;
    state->host = &host;
    ++host.engineSide.routines;
    ++host.engineSide.keepers;
    if (state->owner) ++state->owner->engineSide.keepers;
    handle.state = state;
    // Counted and listed before the first step, since StopAll passes over a host whose count is 0.
    running.push_back(state);
    Step(*state);
    return handle;
}

void Routines::StartAlone(Routine routine) {
    auto state = routine.state;
    state->started = true;
    running.push_back(state);
    Step(*state);
}

void Routines::KeepOwner(Component* owner, bool keep) {
    if (owner) owner->engineSide.keepers += keep ? 1 : -1;
}

void Routines::Step(RoutineState& state) {
    state.executing = true;
    state.handle.resume();
    state.executing = false;
    if (state.handle.done()) state.done = true;
    if (state.done || state.stopped) Free(state);
}

// Whoever waited for a routine goes on in the moment it ended, not a frame later.
void Routines::WakeThoseWaitingFor(const Shared<RoutineState>& ended) {
    for (size_t i = 0, count = running.size(); i < count; ++i) {
        if (running[i]->wait.other.state != ended || !running[i]->handle || running[i]->executing) continue;
        Shared<RoutineState> state = running[i];   // the list may grow on the way
        Step(*state);
        // If A waits for B and B for C, the end of C steps B, and if that ends B, this steps A as
        // well.
        if (!state->handle) WakeThoseWaitingFor(state);
    }
}

void Routines::Resume(Moment moment) {
    // Those started meanwhile already ran up to their first wait.
    for (size_t i = 0, count = running.size(); i < count; ++i) {
        Shared<RoutineState> state = running[i];
        if (!state->handle || state->executing || !state->Due(moment)) continue;
        if (state->wait.condition) {
            bool ready = true;
            try {
                ready = state->wait.condition();
            } catch (const std::exception& error) {   // a condition that cannot be asked ends its routine
                Log::Exception(error, state->host);
                state->stopped = true;
                Free(*state);
            }
            // Asking may have stopped the routine, as the catch above does, and a null handle must
            // not be resumed.
            if (!ready || !state->handle) continue;
        }
        Step(*state);
        if (!state->handle) WakeThoseWaitingFor(state);
    }
    ForgetEnded();
}

void Routines::ForgetEnded() {
    std::erase_if(running, [](const Shared<RoutineState>& state) {
        if (state->handle) return false;
        if (state->host) {
            // The host's counts, raised in Start, fall only here, not when the frame goes.
            --state->host->engineSide.routines;
            --state->host->engineSide.keepers;
        }
        if (state->owner) --state->owner->engineSide.keepers;
        return true;
    });
}

void Routines::StopAll(Component& host) {
    if (host.engineSide.routines == 0) return;
    // Routines that clean-up code starts meanwhile lie beyond count and are left running.
    for (size_t i = 0, count = running.size(); i < count; ++i) {
        if (running[i]->host != &host || !running[i]->handle) continue;
        Shared<RoutineState> state = running[i];
        state->stopped = true;
        Free(*state);
    }
}

void Routines::StopThoseAlone() {
    // Clean-up code may append to the list and move its entries, so this walks a copy.
    auto all = running;
    for (const auto& state : all) {
        if (state->host || !state->handle) continue;
        state->stopped = true;
        Free(*state);
    }
}

// Ended routines are included until ForgetEnded removes them.
int Routines::Count() { return static_cast<int>(running.size()); }
