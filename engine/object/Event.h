#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/data/Log.h"   // many who listen also log
#include "engine/object/Ref.h"

// What all events share, whatever they hand on: the arguments travel as addresses.
class Listeners {
public:
    using Token = uint64_t;

    // An unknown one is no error.
    void Remove(Token token);
    void Clear();
    bool Empty() const { return Count() == 0; }
    size_t Count() const;

protected:
    using Call = std::function<void(void* const* arguments)>;
    struct Key {
        const void* target = nullptr;
        std::byte function[16]{};
        bool operator==(const Key& other) const {
            return target && target == other.target && std::memcmp(function, other.function, sizeof function) == 0;
        }
    };
    template <class T, class F>
    static Key MakeKey(T* target, F function) {
        static_assert(sizeof(F) <= sizeof Key().function);
        Key key{target, {}};
        std::memcpy(key.function, &function, sizeof function);
        return key;
    }
    Token Insert(const Key& key, const Ref<Entity>& owner, Call call);
    void Erase(const Key& key);
    void RaiseAll(void* const* arguments, bool guarded) const;

private:
    struct Listener {
        Key key;
        Ref<Entity> owner;
        bool owned = false;
        Token token = 0;
        Call call;
    };
    using List = std::shared_ptr<const std::vector<Listener>>;

    List Snapshot() const;
    std::vector<Listener>& Change(List& former);
    void EraseNewest(const std::function<bool(const Listener&)>& test);

    std::shared_ptr<std::vector<Listener>> listeners;
    Token newest = 0;
};

// Something that others can listen to. Raising it calls the listeners it has at that moment, in the order in which they
// came; changes on the way count from the next time. Listeners of destroyed objects are skipped. Adding and removing
// work from any thread.
template <class... A>
class Event : public Listeners {
public:
    // A member function, with the event's arguments or with none; the same one twice is called twice.
    template <class T, class R, class Owner, class... B>
    void Add(T* target, R (Owner::*function)(B...)) {
        Ref<Entity> owner;
        if constexpr (std::is_convertible_v<T*, Ref<Entity>>) owner = target;
        Insert(MakeKey(target, function), owner, Unpacked([target, function](A&... a) {
            if constexpr (sizeof...(B) == 0) (target->*function)();
            else (target->*function)(a...);
        }));
    }
    template <class T, class R, class Owner, class... B>
    void Add(const Ref<T>& target, R (Owner::*function)(B...)) {
        Add(target.get(), function);
    }
    // Anything callable; it goes with its owner, or with the token.
    template <class F>
        requires std::invocable<F, A...>
    Token Add(const Ref<Entity>& owner, F function) {
        return Insert({}, owner, Unpacked(std::move(function)));
    }
    template <class F>
        requires std::invocable<F, A...>
    Token Add(F function) {
        return Insert({}, nullptr, Unpacked(std::move(function)));
    }

    // Takes the newest equal one out; an unknown one is no error.
    using Listeners::Remove;
    template <class T, class R, class Owner, class... B>
    void Remove(T* target, R (Owner::*function)(B...)) {
        Erase(MakeKey(target, function));
    }
    template <class T, class R, class Owner, class... B>
    void Remove(const Ref<T>& target, R (Owner::*function)(B...)) {
        if (target) Remove(target.get(), function);
    }

    // A listener that throws ends the raise.
    void Raise(A... a) const { Send(false, a...); }
    void operator()(A... a) const { Send(false, a...); }
    // A listener that throws is logged and the next one called.
    void RaiseGuarded(A... a) const { Send(true, a...); }

private:
    template <class F>
    static Call Unpacked(F function) {
        return [function = std::move(function)](void* const* arguments) mutable {
            [&]<size_t... I>(std::index_sequence<I...>) {
                function(*static_cast<std::remove_reference_t<A>*>(arguments[I])...);
            }(std::index_sequence_for<A...>());
        };
    }
    void Send(bool guarded, A&... a) const {
        void* const arguments[] = {const_cast<void*>(static_cast<const void*>(&a))..., nullptr};
        RaiseAll(arguments, guarded);
    }
};
