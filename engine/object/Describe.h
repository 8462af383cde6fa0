#pragma once

#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/object/Type.h"
#include "engine/object/Value.h"

// DESCRIBE(Type, members...) names a type's fields and callable operations, private ones too. It stands once, in the
// type's .cpp. Scene files, copying, saved games, authored events and delayed calls all work from it.
//
//     DESCRIBE(SwingingLamp, stiffness, damping, Push)
//     DESCRIBE_FROM(HeavyLamp, SwingingLamp, weight)    // derived from another described type
//     DESCRIBE_ENUM(LampKind, Round, Long)              // content may use the names
//
// A record may also have, all optional:
//     void AfterRead();                                        // runs whenever it was filled from JSON
//     bool LeavesOut(std::string_view field) const;            // fields that its JSON lacks just now
//     static constexpr std::string_view OnlyWritten[] = {...};   // fields that are written, but not read back

#define DESCRIBE(Type, ...) \
    template struct detail::Description<Type, void, #Type, #__VA_ARGS__ __VA_OPT__(, DESCRIBE_EACH(Type, __VA_ARGS__))>;

#define DESCRIBE_FROM(Type, Base, ...) \
    template struct detail::Description<Type, Base, #Type, #__VA_ARGS__ __VA_OPT__(, DESCRIBE_EACH(Type, __VA_ARGS__))>;

#define DESCRIBE_ENUM(Enum, ...)                                                \
    namespace {                                                                 \
    const bool DESCRIBE_JOIN(describedEnum, __COUNTER__) = [] {                 \
        using enum Enum;                                                        \
        DescribeEnum(typeid(Enum), #__VA_ARGS__, detail::Numbers(__VA_ARGS__)); \
        return true;                                                            \
    }();                                                                        \
    }

// --- How it works ---------------------------------------------------------------------------------------------------

#define DESCRIBE_JOIN(a, b) DESCRIBE_JOIN2(a, b)
#define DESCRIBE_JOIN2(a, b) a##b
#define DESCRIBE_PARENS ()
#define DESCRIBE_EXPAND(...) DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(__VA_ARGS__))))
#define DESCRIBE_EXPAND4(...) DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(__VA_ARGS__))))
#define DESCRIBE_EXPAND3(...) DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(__VA_ARGS__))))
#define DESCRIBE_EXPAND2(...) DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(__VA_ARGS__))))
#define DESCRIBE_EXPAND1(...) __VA_ARGS__
#define DESCRIBE_EACH(Type, ...) DESCRIBE_EXPAND(DESCRIBE_EACH_STEP(Type, __VA_ARGS__))
#define DESCRIBE_EACH_STEP(Type, member, ...) \
    &Type::member __VA_OPT__(, DESCRIBE_EACH_AGAIN DESCRIBE_PARENS(Type, __VA_ARGS__))
#define DESCRIBE_EACH_AGAIN() DESCRIBE_EACH_STEP

namespace detail {

template <size_t N>
struct Literal {
    char text[N]{};
    constexpr Literal(const char (&source)[N]) {   // NOLINT: meant to convert
        for (size_t i = 0; i < N; ++i) text[i] = source[i];
    }
};

template <class... E>
std::vector<int> Numbers(E... values) {
    return {static_cast<int>(values)...};
}

template <class T, class M, class Owner>
uint32_t OffsetOf(M Owner::* member) {
    alignas(T) static char place[sizeof(T)];
    const T* object = reinterpret_cast<const T*>(place);
    return static_cast<uint32_t>(reinterpret_cast<const char*>(&(object->*member)) - place);
}

// --- Operations: arguments travel as addresses

template <class A>
Operation::Argument DescribeArgument() {
    using Plain = std::remove_cvref_t<std::remove_pointer_t<A>>;
    // What can be authored can be read from a file; engine notices (contacts, pointer events) can't.
    if constexpr (SimpleValue<Plain> || std::is_enum_v<Plain>) return {&typeid(Plain), &ValueTypeOf<Plain>()};
    else return {&typeid(Plain), nullptr};
}

template <class A>
std::remove_reference_t<A>& Argument(void* address) {
    return *static_cast<std::remove_cvref_t<A>*>(address);
}

template <class T, auto Function, class R, class... A>
Operation MakeOperation(std::string_view name) {
    return {std::string(name), {DescribeArgument<A>()...}, [](void* self, [[maybe_unused]] void* const* arguments) {
                T* target = static_cast<T*>(self);
                [&]<size_t... I>(std::index_sequence<I...>) {
                    if constexpr (std::is_same_v<R, Routine>) {
                        target->StartRoutine((target->*Function)(Argument<A>(arguments[I])...));
                    } else {
                        (target->*Function)(Argument<A>(arguments[I])...);
                    }
                }(std::index_sequence_for<A...>());
            }};
}
template <class T, auto Function, class R, class Owner, class... A>
Operation OperationOf(std::string_view name, R (Owner::*)(A...)) {
    return MakeOperation<T, Function, R, A...>(name);
}
template <class T, auto Function, class R, class Owner, class... A>
Operation OperationOf(std::string_view name, R (Owner::*)(A...) const) {
    return MakeOperation<T, Function, R, A...>(name);
}

template <class T, auto Member>
void AddMember(Type& type, std::string_view name) {
    if constexpr (std::is_member_function_pointer_v<decltype(Member)>) {
        type.operations.push_back(OperationOf<T, Member>(name, Member));
    } else {
        using Value = std::remove_cvref_t<decltype(std::declval<T&>().*Member)>;
        type.fields.push_back({std::string(name), OffsetOf<T>(Member), &ValueTypeOf<Value>()});
    }
}

// --- Callbacks: found by name

// Deriving from both makes a callback's name ambiguous exactly when T has it.
struct CallbackNames {
#define X(callback, argument) int callback;
    ENGINE_CALLBACKS(X)
#undef X
};
template <class A>
using GivenTo = std::conditional_t<std::is_void_v<A>, int, std::remove_reference_t<A>>;
template <class T>
struct CallbackProbe : T, CallbackNames {};

template <class T>
void AddHandlers(Type& type) {
#define X(callback, argument)                                                                                    \
    if constexpr (!requires { &CallbackProbe<T>::callback; }) {                                                  \
        Type::Handler& handler = type.handlers[static_cast<size_t>(Callback::callback)];                         \
        if constexpr (std::is_void_v<argument>) {                                                                \
            static_assert(requires(T& target) { target.callback(); },                                            \
                          #callback " is the name of a callback: it must be public and take no arguments");      \
            handler = [](Component* self, void*) {                                                               \
                if constexpr (std::is_same_v<decltype(static_cast<T*>(self)->callback()), Routine>) {            \
                    self->StartRoutine(static_cast<T*>(self)->callback());                                       \
                } else {                                                                                         \
                    static_cast<T*>(self)->callback();                                                           \
                }                                                                                                \
            };                                                                                                   \
        } else {                                                                                                 \
            using Given = GivenTo<argument>*;                                                                    \
            static_assert(requires(T& target, Given given) { target.callback(*given); },                         \
                          #callback " is the name of a callback: it must be public and take (" #argument ")");   \
            handler = [](Component* self, void* given) { static_cast<T*>(self)->callback(*static_cast<Given>(given)); }; \
        }                                                                                                        \
    }
    ENGINE_CALLBACKS(X)
#undef X
}

template <class... T>
std::vector<const std::type_info*> TypeInfos(Types<T...>) {
    return {&typeid(T)...};
}

// --- One description

template <class T, class Base, Literal Name, Literal Members, auto... Pointers>
struct Description {
    static bool Register() {
        const std::type_info* base = nullptr;
        if constexpr (!std::is_void_v<Base>) base = &typeid(Base);
        Type& type = Type::Register(Name.text, typeid(T), base);
        type.size = sizeof(T);
        std::string_view names = Members.text;
        auto next = [&names] {
            size_t comma = std::min(names.find(','), names.size());
            std::string_view name = names.substr(0, comma);
            names.remove_prefix(std::min(comma + 1, names.size()));
            while (!name.empty() && name.front() == ' ') name.remove_prefix(1);
            return name;
        };
        (AddMember<T, Pointers>(type, next()), ...);
        if constexpr (std::is_base_of_v<Entity, T> && !std::is_abstract_v<T>) {
            type.create = []() -> Entity* { return new T; };
        }
        if constexpr (std::is_base_of_v<Component, T>) {
            static_assert(!std::is_final_v<T>, "Components are not final: their callbacks are found by deriving");
            // Fields and operations are reached from the component's own address.
            T* probe = reinterpret_cast<T*>(sizeof(T) * 16);
            if (reinterpret_cast<T*>(static_cast<Component*>(probe)) != probe) Type::Refuse(Name.text, "must name Component, or what derives from it, first among its bases");
            type.isComponent = true;
            AddHandlers<T>(type);
            if constexpr (requires { T::Order; }) type.order = T::Order;
            if constexpr (requires { T::OnlyOne; }) type.onlyOne = T::OnlyOne;
            if constexpr (requires { typename T::Needs; }) type.needs = TypeInfos(typename T::Needs());
        } else {
            if constexpr (requires(T& record) { record.AfterRead(); }) {
                type.afterRead = [](void* record) { static_cast<T*>(record)->AfterRead(); };
            }
            if constexpr (requires(const T& record) { record.LeavesOut(Name.text); }) {
                type.leavesOut = [](const void* record, const Field& field) { return static_cast<const T*>(record)->LeavesOut(field.name); };
            }
            if constexpr (requires { T::OnlyWritten; }) {
                for (Field& field : type.fields) field.onlyWritten = std::ranges::count(T::OnlyWritten, field.name) > 0;
            }
        }
        return true;
    }
    static inline const bool registered = Register();
};

}

#include "engine/object/ValueTemplates.h"
