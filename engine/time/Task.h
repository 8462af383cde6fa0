#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <stdexcept>
#include <stop_token>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/time/Routine.h"

// A function that waits and answers later, without a host: it goes on whatever becomes of objects and scenes.
//
//     Task<bool> Save() { … co_await RealSeconds(1); … co_return true; }
//
// Calling it runs it up to its first wait. Tasks await each other and whatever routines wait for; routines await tasks.
// Parameters by value only. It runs on the main thread; the memory of a component whose function it is stays until then.
template <class T = void>
class Task;

// A waiting coroutine. Its frame goes with whoever would have gone on with it.
class TaskFrame {
public:
    explicit TaskFrame(std::coroutine_handle<> handle) : handle(handle) {}
    TaskFrame(TaskFrame&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    ~TaskFrame() {
        if (handle) handle.destroy();
    }
    void GoOn() { std::exchange(handle, nullptr).resume(); }

private:
    std::coroutine_handle<> handle;
};

// What all tasks share, whatever they answer.
class TaskOutcome : public AsyncOperation {
public:
    ~TaskOutcome() override;   // a failure that nobody looked at is logged
    bool Done() const override { return done; }
    void Rethrow();
    void End(std::exception_ptr failure = nullptr);   // those who wait go on at once
    void Wait(std::coroutine_handle<> frame) { waiting.emplace_back(frame); }

private:
    bool done = false;
    std::exception_ptr error;
    std::vector<TaskFrame> waiting;
};

template <class T>
class TaskAnswer : public TaskOutcome {
public:
    std::optional<T> value;
};
template <>
class TaskAnswer<void> : public TaskOutcome {};

// Lets a task wait as a routine does.
struct TaskWait {
    RoutineWait wait;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<> frame);
    void await_resume() const noexcept {}
};

class TaskPromiseBase {
public:
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    TaskWait await_transform(RoutineWait wait) { return {std::move(wait)}; }
    template <class U>
    Task<U> await_transform(Task<U> other) {
        return other;
    }

protected:
    explicit TaskPromiseBase(Component* owner = nullptr);
    ~TaskPromiseBase();

private:
    Component* owner;
};

template <class T>
class TaskPromise : public TaskPromiseBase {
public:
    std::shared_ptr<TaskAnswer<T>> answer = std::make_shared<TaskAnswer<T>>();

    TaskPromise() = default;
    template <class Self, class... Rest>
    explicit TaskPromise(Self& self, Rest&&...) : TaskPromiseBase(OwnerOf(&self)) {}

    Task<T> get_return_object() { return Task<T>(answer); }
    void unhandled_exception() { answer->End(std::current_exception()); }

private:
    template <class Self>
    static Component* OwnerOf(Self* self) {
        if constexpr (std::is_convertible_v<Self*, Component*>) return self;
        else return nullptr;
    }
};

template <class T>
class TaskPromiseReturning : public TaskPromise<T> {
public:
    using TaskPromise<T>::TaskPromise;
    void return_value(T value) {
        this->answer->value = std::move(value);
        this->answer->End();
    }
};
template <>
class TaskPromiseReturning<void> : public TaskPromise<void> {
public:
    using TaskPromise<void>::TaskPromise;
    void return_void() { answer->End(); }
};

template <class T>
class Task {
public:
    using promise_type = TaskPromiseReturning<T>;

    explicit Task(std::shared_ptr<TaskAnswer<T>> answer) : answer(std::move(answer)) {}

    bool Done() const { return answer->Done(); }
    // Once it is done. Throws what it failed with.
    T Result() const {
        answer->Rethrow();
        if constexpr (!std::is_void_v<T>) return answer->value.value();
    }
    operator std::shared_ptr<AsyncOperation>() const { return answer; }   // NOLINT: for routines

    bool await_ready() const { return Done(); }
    void await_suspend(std::coroutine_handle<> frame) const { answer->Wait(frame); }
    T await_resume() const { return Result(); }

private:
    std::shared_ptr<TaskAnswer<T>> answer;
};

// A task that somebody answers by hand, once.
template <class T = void>
class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(answer); }
    bool Done() const { return answer->Done(); }
    template <class... A>
    bool Answer(A&&... value) const {   // false when it is answered already
        if (Done()) return false;
        if constexpr (!std::is_void_v<T>) answer->value.emplace(std::forward<A>(value)...);
        answer->End();
        return true;
    }
    bool Fail(std::exception_ptr error) const {
        if (Done()) return false;
        answer->End(std::move(error));
        return true;
    }

private:
    std::shared_ptr<TaskAnswer<T>> answer = std::make_shared<TaskAnswer<T>>();
};

// What a task throws that was called off. Nobody logs it.
struct OperationCancelled : std::runtime_error {
    OperationCancelled() : std::runtime_error("called off") {}
};

// Whole milliseconds of real time; ends at once with OperationCancelled when it is called off.
Task<> Delay(int milliseconds, std::stop_token cancellation = {});
