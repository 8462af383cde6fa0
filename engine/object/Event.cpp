#include "engine/object/Event.h"

#include <mutex>

#include "engine/data/Log.h"

namespace {

std::mutex guard;   // held for a few instructions only

}

Listeners::Token Listeners::Insert(const Key& key, const Ref<Entity>& owner, Call call) {
    List former;   // what listeners hold goes after the lock, since it may call back
    std::lock_guard lock(guard);
    auto changed = std::make_shared<std::vector<Listener>>();
    if (listeners) *changed = *listeners;
    Token token = ++newest;
    changed->push_back({key, owner, static_cast<bool>(owner), token, std::move(call)});
    former = std::exchange(listeners, std::move(changed));
    return token;
}

void Listeners::EraseNewest(const std::function<bool(const Listener&)>& test) {
    List former;
    std::lock_guard lock(guard);
    if (!listeners) return;
    for (size_t i = listeners->size(); i-- > 0;) {
        if (!test((*listeners)[i])) continue;
        auto changed = std::make_shared<std::vector<Listener>>(*listeners);
        changed->erase(changed->begin() + static_cast<std::ptrdiff_t>(i));
        former = std::exchange(listeners, std::move(changed));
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
    former.swap(listeners);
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
