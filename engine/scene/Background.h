#pragma once

#include <string>

#include "engine/math/Math.h"
#include "engine/object/Asset.h"
#include "engine/time/Task.h"

class Object;

// Work that has time. It runs on the main thread, a few milliseconds of each frame, so that the picture never stands
// still for it. Where nobody watches, as in tests, all of it is done in the next frame.
class Background {
public:
    // `co_await Background::Turn()` between two pieces of work leaves room for the frame.
    static Task<> Turn();

    // What Templates::Find and Assets::Find answer, later; none when it is missing.
    static Task<Ref<Object>> Template(std::string name);
    template <class T>
    static Task<Ref<T>> Data(std::string name) {
        co_await Turn();
        co_return Assets::Find<T>(name);
    }

    // The engine's side.
    static void Work();
    static inline float mostPerFrame = Infinity;   // ms
};
