#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/object/Callbacks.h"

class Component;
class Entity;
class Json;
class JsonWriter;
class Object;
class ValueType;

struct Field {
    std::string name;
    uint32_t offset;
    const ValueType* value;
    bool onlyWritten = false;   // stands in a record's JSON, but is not taken from there
};

// Something that can be called by name: authored events, delayed calls, buttons, animation events, timelines.
struct Operation {
    struct Argument {
        const std::type_info* cpp;
        const ValueType* value;   // none when it cannot be authored
    };

    std::string name;
    std::vector<Argument> arguments;
    void (*call)(void* self, void* const* arguments);
};

// What the engine knows of a component, data asset or record: its fields, what can be called on it, its callbacks.
// One DESCRIBE line in the type's .cpp makes it.
class Type {
public:
    using Handler = void (*)(Component*, void* argument);

    std::string name;
    const std::type_info* cpp = nullptr;
    const Type* base = nullptr;
    uint32_t size = 0;
    std::vector<Field> fields;           // the base's first
    std::vector<Operation> operations;   // the base's first; a later one of the same name hides it
    std::array<Handler, static_cast<size_t>(Callback::Count)> handlers{};
    int order = 0;                                // rules every phase; lower runs earlier
    bool isComponent = false;                     // can be on an object
    bool onlyOne = false;                         // at most one on an object
    std::vector<const std::type_info*> needs;     // components it brings along
    Entity* (*create)() = nullptr;                // none for records and abstract types
    void (*afterRead)(void*) = nullptr;           // runs after a record was filled from JSON
    bool (*leavesOut)(const void*, const Field&) = nullptr;   // fields that a record keeps out of its JSON just now
    int number = 0;                               // its place among all types, steady from run to run

    const Field* FindField(std::string_view name) const;
    const Operation* FindOperation(std::string_view name) const;
    bool Is(const Type& other) const;
    Handler operator[](Callback callback) const { return handlers[static_cast<size_t>(callback)]; }

    static const Type* Find(std::string_view name);
    static const Type* Find(const std::type_info& cpp);
    static const Type& Of(const std::type_info& cpp);   // logs and ends the program when it was never described
    static const std::vector<const Type*>& All();       // by order, then by name

    [[noreturn]] static void Refuse(std::string_view name, std::string_view why);
    static Type& Register(std::string_view name, const std::type_info& cpp, const std::type_info* base);
};

template <class T>
const Type& TypeOf() {
    static const Type& type = Type::Of(typeid(T));
    return type;
}
