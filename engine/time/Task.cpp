/*
 * Lets tasks wait by means of routines: each wait becomes a routine without a host that resumes
 * the task's frame afterwards, while End resumes those awaiting another task.
 */
#include "engine/time/Task.h"

#include "engine/data/Log.h"
#include "engine/time/Time.h"

namespace {

Routine WakeAfter(RoutineWait wait, std::shared_ptr<TaskFrame> frame) {
    co_await std::move(wait);
    frame->GoOn();
}

}

TaskOutcome::~TaskOutcome() {
    if (!error) return;
    try {
        // OperationCancelled is a std::exception too, so its empty handler must come first.
        std::rethrow_exception(error);
    } catch (const OperationCancelled&) {
    } catch (const std::exception& failure) {
        Log::Exception(failure);
    }
}

void TaskOutcome::Rethrow() {
    // Taken out as it is thrown, so the destructor finds nothing to log.
    if (error) std::rethrow_exception(std::exchange(error, nullptr));
}

void TaskOutcome::End(std::exception_ptr failure) {
    done = true;
    error = std::move(failure);
    // Resumed frames read done and error, so both are set before.
    for (TaskFrame& frame : std::exchange(waiting, {})) frame.GoOn();
}

void TaskWait::await_suspend(std::coroutine_handle<> frame) {
    Routines::StartAlone(WakeAfter(std::move(wait), std::make_shared<TaskFrame>(frame)));
}

TaskPromiseBase::TaskPromiseBase(Component* owner) : owner(owner) { Routines::KeepOwner(owner, true); }
TaskPromiseBase::~TaskPromiseBase() { Routines::KeepOwner(owner, false); }

Task<> Delay(int milliseconds, std::stop_token cancellation) {
    // With 250 ms from 10.0, the first test at or after 10.25 ends the wait.
    double end = Time::RealNow() + milliseconds / 1000.0;
    co_await Until([=] { return cancellation.stop_requested() || Time::RealNow() >= end; });
    if (cancellation.stop_requested()) throw OperationCancelled();
}
