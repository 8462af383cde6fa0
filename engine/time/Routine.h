#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/data/Shared.h"

class Component;
struct RoutineState;

// A running (or ended) routine. Cheap to copy; an ended one reads as not running.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool Running() const;
    explicit operator bool() const { return Running(); }
    void Stop();   // its clean-up code runs; one that stops itself still finishes its current step

private:
    friend class Routines;
    Shared<RoutineState> state;
};

// Something that goes on by itself and ends once: a scene load, a download.
class AsyncOperation {
public:
    virtual ~AsyncOperation() = default;
    virtual bool Done() const = 0;
};

// What a routine waits for; made by the functions below.
struct RoutineWait {
    enum class For : uint8_t { Frames, GameTime, RealTime, EndOfFrame, PhysicsStep, Condition, Other };
    For kind = For::Frames;
    int frames = 1;
    double seconds = 0;
    std::function<bool()> condition;
    RoutineHandle other;

    bool await_ready() const noexcept { return kind == For::Other && !other.Running(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
        Suspend(*handle.promise().state);
    }
    void await_resume() const noexcept {}

private:
    void Suspend(RoutineState& state);
};

inline RoutineWait NextFrame() { return {}; }
inline RoutineWait Frames(int count) { return {RoutineWait::For::Frames, count}; }
inline RoutineWait Seconds(float seconds) { return {RoutineWait::For::GameTime, 1, seconds}; }
inline RoutineWait RealSeconds(float seconds) { return {RoutineWait::For::RealTime, 1, seconds}; }
inline RoutineWait EndOfFrame() { return {RoutineWait::For::EndOfFrame}; }
inline RoutineWait NextPhysicsStep() { return {RoutineWait::For::PhysicsStep}; }
inline RoutineWait Until(std::function<bool()> condition) {   // tested once a frame
    return {RoutineWait::For::Condition, 1, 0, std::move(condition)};
}

// A function that can wait: `Routine Blink(int times) { ... co_await Seconds(0.2f); ... }`. Component::StartRoutine runs
// it. Parameters by value only. Inside one routine, `co_await Another(...)` runs that to its end first.
class Routine {
public:
    struct promise_type {
        Shared<RoutineState> state;

        promise_type() : promise_type(nullptr) {}
        // Member functions hand over their object, whose memory then stays until the routine is done.
        template <class Self, class... Rest>
        explicit promise_type(Self& self, Rest&&...) : promise_type(OwnerOf(&self)) {}

        Routine get_return_object() { return Routine(state); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception();

        RoutineWait await_transform(RoutineWait wait) { return wait; }
        RoutineWait await_transform(RoutineHandle other) {
            return {RoutineWait::For::Other, 1, 0, {}, std::move(other)};
        }
        RoutineWait await_transform(std::shared_ptr<AsyncOperation> operation) {
            return Until([operation] { return !operation || operation->Done(); });
        }
        RoutineWait await_transform(Routine inner);

    private:
        explicit promise_type(Component* owner);
        template <class Self>
        static Component* OwnerOf(Self* self) {
            if constexpr (std::is_convertible_v<Self*, Component*>) return self;
            else return nullptr;
        }
    };

    Routine(Routine&&) = default;
    Routine& operator=(Routine&&) = default;
    ~Routine();   // one that was never started is dropped

private:
    friend class Routines;
    explicit Routine(Shared<RoutineState> state) : state(std::move(state)) {}
    Shared<RoutineState> state;
};

// The engine's side: who is resumed when.
class Routines {
public:
    enum class Moment { Frame, PhysicsStep, EndOfFrame };
    static RoutineHandle Start(Routine routine, Component& host);
    static void StartAlone(Routine routine);   // without a host: only the program's end, or a test's, ends it
    static void KeepOwner(Component* owner, bool keep);   // the memory of a component whose code waits
    static void Resume(Moment moment);
    static void StopAll(Component& host);
    static void ForgetEnded();   // lets go of the components they kept
    static void StopThoseAlone();
    static int Count();

private:
    static void Step(RoutineState& state);
    static void WakeThoseWaitingFor(const Shared<RoutineState>& ended);
};
