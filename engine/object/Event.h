#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <mutex>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/data/Log.h"
#include "engine/object/Ref.h"

// Something that others can listen to. Raising it calls the listeners it has at that moment, in the order in which they
// came; changes on the way count from the next time. Listeners of destroyed objects are skipped. Adding and removing
// work from any thread.
template <class... A>
class Event {
public:
    using Token = uint64_t;

    // A member function, with the event's arguments or with none; the same one twice is called twice.
    template <class T, class R, class Owner, class... B>
    void Add(T* target, R (Owner::*function)(B...)) {
        Insert(MakeKey(target, function), target, [target, function](A... a) {
            if constexpr (sizeof...(B) == 0) (target->*function)();
            else (target->*function)(a...);
        });
    }
    template <class T, class R, class Owner, class... B>
    void Add(const Ref<T>& target, R (Owner::*function)(B...)) {
        Add(target.get(), function);
    }
    // Anything callable; it goes with its owner, or with the token.
    template <class F>
        requires std::invocable<F, A...>
    Token Add(Ref<Entity> owner, F function) {
        return Insert({}, owner, std::move(function));
    }
    template <class F>
        requires std::invocable<F, A...>
    Token Add(F function) {
        return Insert({}, nullptr, std::move(function));
    }

    // Takes the newest equal one out; an unknown one is no error.
    template <class T, class R, class Owner, class... B>
    void Remove(T* target, R (Owner::*function)(B...)) {
        Key key = MakeKey(target, function);
        Erase([&](const Listener& one) { return one.key == key; });
    }
    template <class T, class R, class Owner, class... B>
    void Remove(const Ref<T>& target, R (Owner::*function)(B...)) {
        if (target) Remove(target.get(), function);
    }
    void Remove(Token token) {
        Erase([&](const Listener& one) { return one.token == token; });
    }
    void Clear() {
        List former;   // what listeners hold goes after the lock, since it may call back
        std::lock_guard lock(guard);
        former.swap(listeners);
    }
    bool Empty() const { return Count() == 0; }
    size_t Count() const {
        std::lock_guard lock(guard);
        return listeners ? listeners->size() : 0;
    }

    // A listener that throws ends the raise.
    void Raise(A... a) const {
        List now = Snapshot();
        if (!now) return;
        for (const Listener& one : *now) {
            if (one.Alive()) one.call(a...);
        }
    }
    void operator()(A... a) const { Raise(a...); }

    // A listener that throws is logged and the next one called.
    void RaiseGuarded(A... a) const {
        List now = Snapshot();
        if (!now) return;
        for (const Listener& one : *now) {
            if (!one.Alive()) continue;
            try {
                one.call(a...);
            } catch (const std::exception& error) {
                Log::Exception(error, one.owner.get());
            }
        }
    }

private:
    struct Key {
        const void* target = nullptr;
        std::byte function[16]{};
        bool operator==(const Key& other) const {
            return target && target == other.target && std::memcmp(function, other.function, sizeof function) == 0;
        }
    };
    struct Listener {
        Key key;
        Ref<Entity> owner;
        bool owned;
        Token token;
        std::function<void(A...)> call;
        bool Alive() const { return !owned || owner; }
    };
    using List = std::shared_ptr<const std::vector<Listener>>;

    template <class T, class F>
    static Key MakeKey(T* target, F function) {
        static_assert(sizeof(F) <= sizeof Key().function);
        Key key{target, {}};
        std::memcpy(key.function, &function, sizeof function);
        return key;
    }
    template <class T>
    Token Insert(Key key, T owner, std::function<void(A...)> call) {
        Ref<Entity> entity;
        if constexpr (std::is_convertible_v<T, Ref<Entity>>) entity = owner;
        std::lock_guard lock(guard);
        auto changed = std::make_shared<std::vector<Listener>>();
        if (listeners) *changed = *listeners;
        Token token = ++newest;
        changed->push_back({key, entity, static_cast<bool>(entity), token, std::move(call)});
        listeners = std::move(changed);
        return token;
    }
    template <class Test>
    void Erase(Test test) {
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
    List Snapshot() const {
        std::lock_guard lock(guard);
        return listeners;
    }

    static inline std::mutex guard;   // held for a few instructions only
    List listeners;
    Token newest = 0;
};
