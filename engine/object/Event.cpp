#include "engine/object/Event.h"

#include <atomic>
#include <mutex>

#include "engine/data/Log.h"

namespace {

std::mutex guard;   // held for a few instructions only

}

Listeners::Token Listeners::Insert(const Key& key, const Ref<Entity>& owner, Call call) {
    List former;   // what listeners hold goes after the lock, since it may call back
    std::lock_guard lock(guard);
    Change(former).push_back({key, owner, static_cast<bool>(owner), ++newest, std::move(call)});
    return newest;
}

// A list that somebody goes through stays as it is; thousands come and go with a planet, without a copy for each.
std::vector<Listeners::Listener>& Listeners::Change(List& former) {
    if (!listeners || listeners.use_count() > 1) {
        former = listeners;
        listeners = former ? std::make_shared<std::vector<Listener>>(*former) : std::make_shared<std::vector<Listener>>();
    }
    std::atomic_thread_fence(std::memory_order_acquire);   // whoever went through it has finished
    return *listeners;
}

void Listeners::EraseNewest(const std::function<bool(const Listener&)>& test) {
    List former;
    Listener gone;
    std::lock_guard lock(guard);
    if (!listeners) return;
    for (size_t i = listeners->size(); i-- > 0;) {
        if (!test((*listeners)[i])) continue;
        std::vector<Listener>& all = Change(former);
        gone = std::move(all[i]);
        all.erase(all.begin() + static_cast<std::ptrdiff_t>(i));
        return;
    }
}

void Listeners::Erase(const Key& key) {
    EraseNewest([&](const Listener& one) { return one.key == key; });
}

void Listeners::Remove(Token token) {
    EraseNewest([&](const Listener& one) { return one.token == token; });
}

void Listeners::Clear() {
    List former;
    std::lock_guard lock(guard);
    former = std::exchange(listeners, nullptr);
}

size_t Listeners::Count() const {
    std::lock_guard lock(guard);
    return listeners ? listeners->size() : 0;
}

Listeners::List Listeners::Snapshot() const {
    std::lock_guard lock(guard);
    return listeners;
}

void Listeners::RaiseAll(void* const* arguments, bool guarded) const {
    List now = Snapshot();
    if (!now) return;
    for (const Listener& one : *now) {
        if (one.owned && !one.owner) continue;
        try {
            one.call(arguments);
        } catch (const std::exception& error) {
            if (!guarded) throw;
            Log::Exception(error, one.owner.get());
        }
    }
}
