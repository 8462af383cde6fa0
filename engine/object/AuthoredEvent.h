#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/Event.h"
#include "engine/object/Value.h"

class Component;
struct Operation;

// The listeners that a scene or template file names:
//     "clicked": [ { "target": "../Door", "call": "DoorDrive.Open" }, { "target": ".", "call": "Label.SetText", "value": "!" } ]
class AuthoredCalls {
public:
    struct Listener {
        Ref<Component> target;
        const Operation* operation = nullptr;
        std::shared_ptr<void> value;   // the fixed argument; none hands on what the event was raised with
    };
    std::vector<Listener> authored;

protected:
    void RaiseAuthored(void* const* arguments, const std::type_info* const* types, size_t count) const;
};

class AuthoredCallsValue final : public ValueType {
public:
    AuthoredCallsValue(const std::type_info& cpp, size_t size) : ValueType(cpp, size, false) { refers = true; }
    void Copy(void* to, const void* from) const override;   // the authored ones; what code added stays with the source
    void Redirect(void* value) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;
    void Resolve(const Json& from, void* value, Reading& reading) const override;
};

// An event whose listeners can be authored as well as added by code. Authored ones come first, in their order.
template <class... A>
class AuthoredEvent : public AuthoredCalls {
public:
    Event<A...> listeners;

    template <class... L>
    auto Add(L&&... listener) {
        return listeners.Add(std::forward<L>(listener)...);
    }
    template <class... L>
    void Remove(L&&... listener) {
        listeners.Remove(std::forward<L>(listener)...);
    }
    void RemoveAllCode() { listeners.Clear(); }

    void Raise(A... a) const {
        if (!authored.empty()) {
            void* arguments[] = {const_cast<void*>(static_cast<const void*>(&a))..., nullptr};
            const std::type_info* types[] = {&typeid(std::remove_cvref_t<A>)..., nullptr};
            RaiseAuthored(arguments, types, sizeof...(A));
        }
        listeners.Raise(a...);
    }
    void operator()(A... a) const { Raise(a...); }

    static const ValueType& OwnValue() {
        static const AuthoredCallsValue type(typeid(AuthoredEvent), sizeof(AuthoredEvent));
        return type;
    }
};
