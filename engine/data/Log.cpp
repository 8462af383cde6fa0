/*
 * Builds one line of text, prints it to stderr when its kind is high enough and passes it to the
 * registered handlers. Write calls the handlers while it holds the lock, so lines from several
 * threads go out one at a time. AddHandler and RemoveHandler change the same list under the same
 * lock.
 */
#include "engine/data/Log.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Object.h"

namespace {

struct Listener {
    uint64_t token;
    Log::Handler handler;
};
// Recursive, because a handler that logs enters Write again on the thread that already holds the
// lock.
std::recursive_mutex guard;   // answers from other threads log too
std::vector<Listener> listeners;
uint64_t newest = 0;
thread_local std::vector<uint64_t> speaking;   // handlers at work on this thread

std::string NameOf(const Entity* about) {
    if (auto* object = dynamic_cast<const Object*>(about)) return object->name;
    if (auto* asset = dynamic_cast<const Asset*>(about)) return asset->name;
    if (auto* component = dynamic_cast<const Component*>(about)) {
        return component->object->name + "/" + component->GetType().name;
    }
    return {};
}

}

void Log::Write(Kind kind, const std::string& text, const Entity* about) {
    if (kind < lowest) return;
    std::string line = about ? text + " [" + NameOf(about) + "]" : text;
    std::lock_guard lock(guard);
    // Indexed by Kind, so the order must follow that enum.
    constexpr const char* Marks[] = {"", "warning: ", "error: ", "error: "};
    if (kind >= shown) std::fprintf(stderr, "%s%s\n", Marks[static_cast<int>(kind)], line.c_str());
    // Runs over a copy, since a handler may add or remove handlers meanwhile; one removed during
    // the loop still gets this line.
    for (const Listener& one : std::vector(listeners)) {
        if (std::find(speaking.begin(), speaking.end(), one.token) != speaking.end()) continue;
        speaking.push_back(one.token);
        one.handler(kind, line);
        speaking.pop_back();
    }
}

void Log::Exception(const std::exception& error, const Entity* about) { Write(Kind::Exception, error.what(), about); }

uint64_t Log::AddHandler(Handler handler) {
    std::lock_guard lock(guard);
    listeners.push_back({++newest, std::move(handler)});
    return newest;
}

void Log::RemoveHandler(uint64_t token) {
    std::lock_guard lock(guard);
    std::erase_if(listeners, [token](const Listener& one) { return one.token == token; });
}

std::string ReadableName(const std::type_info& type) {
    int status = 0;
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string name = status == 0 ? readable : type.name();
    // The buffer comes from malloc; on failure it is null, which free accepts.
    std::free(readable);
    return name;
}
