/*
 * Turns a list of member names into a filled Type record when the program starts. The macros write
 * one explicit instantiation of detail::Description, with the names as text and the members as
 * pointers in its template arguments; the language lets such an instantiation name private
 * members, so no type has to befriend anything. Initialising its static member calls Register,
 * which goes through pointers and names side by side: overloads of AddMember tell fields from
 * operations, and the remaining steps depend on whether the type is a component or a plain record.
 */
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

#define DESCRIBE(Type, ...) DESCRIBE_FROM(Type, void __VA_OPT__(, ) __VA_ARGS__)

#define DESCRIBE_FROM(Type, Base, ...) DESCRIBE_AS(DESCRIBE_JOIN(described, __COUNTER__), Type, Base __VA_OPT__(, ) __VA_ARGS__)

#define DESCRIBE_ENUM(Enum, ...)                                                \
    namespace {                                                                 \
    const bool DESCRIBE_JOIN(describedEnum, __COUNTER__) = [] {                 \
        using enum Enum;                                                        \
        DescribeEnum(typeid(Enum), #__VA_ARGS__, detail::Numbers(__VA_ARGS__)); \
        return true;                                                            \
    }();                                                                        \
    }

// --- How it works ---------------------------------------------------------------------------------------------------

// The names are a constant of their own: as template arguments, each of their letters would stand in every symbol.
#define DESCRIBE_AS(names, Type, Base, ...)                    \
    namespace {                                                \
    constexpr const char* names[] = {#Type, #__VA_ARGS__};     \
    }                                                          \
    template struct detail::Description<Type, Base, names __VA_OPT__(, DESCRIBE_EACH(Type, __VA_ARGS__))>;

// Two steps, so that __COUNTER__ becomes a number before the pasting; otherwise each name array in
// a .cpp would be called described__COUNTER__, and two of them would clash.
#define DESCRIBE_JOIN(a, b) DESCRIBE_JOIN2(a, b)
#define DESCRIBE_JOIN2(a, b) a##b
#define DESCRIBE_PARENS ()
// A macro isn't expanded inside its own expansion, so the list is worked off by scanning it again
// and again, with a further member done each time. Four levels of four calls give 4 * 4 * 4 * 4 =
// 256 innermost scans; a list too long for them leaves DESCRIBE_EACH_AGAIN in the code, which
// doesn't compile.
#define DESCRIBE_EXPAND(...) DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(__VA_ARGS__))))
#define DESCRIBE_EXPAND4(...) DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(__VA_ARGS__))))
#define DESCRIBE_EXPAND3(...) DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(__VA_ARGS__))))
#define DESCRIBE_EXPAND2(...) DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(__VA_ARGS__))))
#define DESCRIBE_EXPAND1(...) __VA_ARGS__
#define DESCRIBE_EACH(Type, ...) DESCRIBE_EXPAND(DESCRIBE_EACH_STEP(Type, __VA_ARGS__))
// For (SwingingLamp, stiffness, damping) the first scan gives &SwingingLamp::stiffness, then
// DESCRIBE_EACH_AGAIN () (SwingingLamp, damping). DESCRIBE_PARENS keeps the brackets away from the
// name during that scan, so it is left alone; the next one turns it into DESCRIBE_EACH_STEP for
// damping, and the empty rest ends the list.
#define DESCRIBE_EACH_STEP(Type, member, ...) \
    &Type::member __VA_OPT__(, DESCRIBE_EACH_AGAIN DESCRIBE_PARENS(Type, __VA_ARGS__))
#define DESCRIBE_EACH_AGAIN() DESCRIBE_EACH_STEP

namespace detail {

template <class... E>
std::vector<int> Numbers(E... values) {
    return {static_cast<int>(values)...};
}

// Hands a type its members one by one, with the names that the DESCRIBE line lists.
class Members {
public:
    // names is one text for the whole list, such as "stiffness, damping, Push", so the calls of
    // Add must come in just that order.
    Members(Type& type, std::string_view names) : type(type), names(names) {}
    void Add(uint32_t offset, const ValueType& value);
    void Add(std::initializer_list<Operation::Argument> arguments, decltype(Operation::call) call);

private:
    std::string NextName();
    Type& type;
    std::string_view names;
};

template <class T, class M, class Owner>
uint32_t OffsetOf(M Owner::* member) {
    // Room for a T in which none is ever built: only addresses are worked out. Owner may be a base
    // of T, and the offset still counts from the start of T.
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

// The address must be that of an object of just this type; for a pointer parameter it is the
// address of the pointer. The result is an lvalue, so a parameter taken by value gets a copy.
template <class A>
std::remove_reference_t<A>& Argument(void* address) {
    return *static_cast<std::remove_cvref_t<A>*>(address);
}

template <class T, auto Function, class R, class... A>
void AddOperation(Members& to) {
    // Function is a template argument, so the lambda captures nothing. For parameters (float, int)
    // it reads arguments[0] as a float and arguments[1] as an int: count, order and types have to
    // match the description handed over beside it.
    to.Add({DescribeArgument<A>()...}, [](void* self, [[maybe_unused]] void* const* arguments) {
        T* target = static_cast<T*>(self);
        [&]<size_t... I>(std::index_sequence<I...>) {
            if constexpr (std::is_same_v<R, Routine>) {
                target->StartRoutine((target->*Function)(Argument<A>(arguments[I])...));
            } else {
                (target->*Function)(Argument<A>(arguments[I])...);
            }
        }(std::index_sequence_for<A...>());
    });
}
template <class T, auto Function, class R, class Owner, class... A>
void AddMember(Members& to, R (Owner::*)(A...)) {
    AddOperation<T, Function, R, A...>(to);
}
template <class T, auto Function, class R, class Owner, class... A>
void AddMember(Members& to, R (Owner::*)(A...) const) {
    AddOperation<T, Function, R, A...>(to);
}
// A member function's pointer would fit this form too, but the two overloads above are more
// specialised and win.
template <class T, auto Field, class Value, class Owner>
void AddMember(Members& to, Value Owner::* field) {
    to.Add(OffsetOf<T>(field), ValueTypeOf<std::remove_cv_t<Value>>());
}

// --- Callbacks: found by name

// Deriving from both makes a callback's name ambiguous exactly when T has it.
struct CallbackNames {
#define X(callback, argument) int callback;
    ENGINE_CALLBACKS(X)
#undef X
};
// The callback's argument type doesn't depend on T, so even the branch not taken is checked, and
// reading through a void* would not compile there; int fills the gap.
template <class A>
using GivenTo = std::conditional_t<std::is_void_v<A>, int, std::remove_reference_t<A>>;
template <class T>
struct CallbackProbe : T, CallbackNames {};

// The test sees the name alone, so a callback with the wrong parameters, or a private one, stops
// the build at the static_assert instead of being passed over in silence. Callbacks that T
// inherits are found as well.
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

template <class T, class Base, const char* const* Names, auto... Pointers>
struct Description {
    [[gnu::cold]] static bool Register() {
        // Only the base's typeid is passed, as types in different files register in no fixed order
        // and the base may come later.
        const std::type_info* base = nullptr;
        if constexpr (!std::is_void_v<Base>) base = &typeid(Base);
        Type& type = Type::Register(Names[0], typeid(T), base);
        type.size = sizeof(T);
        // The comma fold below runs from left to right, which keeps each pointer with its name.
        Members members(type, Names[1]);
        (AddMember<T, Pointers>(members, Pointers), ...);
        if constexpr (std::is_base_of_v<Entity, T> && !std::is_abstract_v<T>) {
            type.create = []() -> Entity* { return new T; };
        }
        if constexpr (std::is_base_of_v<Component, T>) {
            static_assert(!std::is_final_v<T>, "Components are not final: their callbacks are found by deriving");
            // Fields and operations are reached from the component's own address.
            T* probe = reinterpret_cast<T*>(sizeof(T) * 16);
            // Nothing is read at the made-up address. It can't be null, since a cast keeps null
            // whatever the offset: with 64 bytes for T it is 1024, and if another base takes the
            // first 8, the Component starts at 1032 and the type is refused.
            if (reinterpret_cast<T*>(static_cast<Component*>(probe)) != probe) Type::Refuse(Names[0], "must name Component, or what derives from it, first among its bases");
            type.isComponent = true;
            AddHandlers<T>(type);
            if constexpr (requires { T::Order; }) type.order = T::Order;
            if constexpr (requires { T::OnlyOne; }) type.onlyOne = T::OnlyOne;
            if constexpr (requires { typename T::Needs; }) type.needs = TypeInfos(typename T::Needs());
        } else {
            // A hook that can't be called from here, such as a private one, counts as absent and
            // raises no error.
            if constexpr (requires(T& record) { record.AfterRead(); }) {
                type.afterRead = [](void* record) { static_cast<T*>(record)->AfterRead(); };
            }
            if constexpr (requires(const T& record) { record.LeavesOut(""); }) {
                type.leavesOut = [](const void* record, const Field& field) { return static_cast<const T*>(record)->LeavesOut(field.name); };
            }
            if constexpr (requires { T::OnlyWritten; }) {
                for (Field& field : type.fields) field.onlyWritten = std::ranges::count(T::OnlyWritten, field.name) > 0;
            }
        }
        return true;
    }
    // The explicit instantiation defines this member too, which is what makes Register run though
    // nobody reads the value.
    static inline const bool registered = Register();
};

}

#include "engine/object/ValueTemplates.h"
