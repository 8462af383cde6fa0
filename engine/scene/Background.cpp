/*
 * Shares out main-thread time: Turn queues a TaskSource in `waiting`, and Work answers them,
 * oldest first, until mostPerFrame is spent.
 */
#include "engine/scene/Background.h"

#include <chrono>
#include <deque>

#include "engine/Engine.h"
#include "engine/object/Object.h"
#include "engine/scene/ObjectFile.h"

namespace {

std::deque<TaskSource<>> waiting;

const EngineHook clear(Engine::Moment::ClearState, [] { waiting.clear(); });

}

Task<> Background::Turn() {
    waiting.emplace_back();
    return waiting.back().GetTask();
}

Task<Ref<Object>> Background::Template(std::string name) {
    co_await Turn();
    co_return Templates::Find(name);
}

void Background::Work() {
    using Clock = std::chrono::steady_clock;
    Clock::time_point start = Clock::now();
    while (!waiting.empty()) {
        // Taken off before the answer, which may lead to another Turn and so to a new entry.
        TaskSource<> next = std::move(waiting.front());
        waiting.pop_front();
        next.Answer();
        // Checked after answering, so even a limit of 0 lets one through.
        if (std::chrono::duration<float, std::milli>(Clock::now() - start).count() >= mostPerFrame) return;
    }
}
