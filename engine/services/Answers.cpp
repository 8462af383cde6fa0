/*
 * Keeps calls together with the real time they still have to wait; Deliver runs those whose time
 * is up. The list is shared between threads under guard, but the calls themselves run outside the
 * lock.
 */
#include "engine/services/Answers.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/time/Time.h"

namespace {

struct Waiting {
    std::function<void()> call;
    double left;   // s of real time
};
std::mutex guard;
std::vector<Waiting> waiting;

const EngineHook clear(Engine::Moment::ClearState, [] { Answers::Clear(); });

}

void Answers::Later(std::function<void()> call, float realSeconds) {
    std::lock_guard lock(guard);
    waiting.push_back({std::move(call), realSeconds});
}

void Answers::Deliver() {
    std::vector<Waiting> due;
    {
        std::lock_guard lock(guard);
        std::vector<Waiting> later;
        for (Waiting& one : waiting) {
            one.left -= Time::RealDelta();
            (one.left <= 0 ? due : later).push_back(std::move(one));
        }
        waiting = std::move(later);
    }
    // Without the lock, because a call may use Later itself, which would lock guard a second time.
    // What it adds waits for the next Deliver.
    for (const Waiting& one : due) {
        try {
            one.call();
        } catch (const std::exception& error) {
            Log::Exception(error);
        }
    }
}

void Answers::Clear() {
    std::vector<Waiting> dropped;   // what they hold goes after the lock
    std::lock_guard lock(guard);
    dropped.swap(waiting);
}
