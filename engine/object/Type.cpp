/*
 * Collects the described types and answers look-ups by name or C++ type. Register merely stores a
 * type, as it may run during static initialisation in any order. The first look-up goes through
 * Complete, which fills the indexes, lets each type inherit from its base and numbers them all;
 * the registry is fixed from then on. Mistakes in the descriptions end the program through Refuse.
 */
#include "engine/object/Type.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <typeindex>
#include <unordered_map>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"

namespace {

struct Registry {
    // Held by pointer, so that the addresses given out and the names that `byName` views stay in
    // place as the list grows.
    std::vector<std::unique_ptr<Type>> types;
    std::unordered_map<std::type_index, const std::type_info*> bases;
    std::unordered_map<std::type_index, const Type*> byCpp;
    std::unordered_map<std::string_view, const Type*> byName;
    std::vector<const Type*> ordered;
    bool complete = false;
};

Registry& TheRegistry() {
    static Registry registry;
    return registry;
}

// Takes over what the base has, and the base's own base before that.
void Inherit(Registry& registry, Type& type) {
    // Already done, perhaps on behalf of a type derived from it; a second run would insert the
    // base's fields twice.
    if (type.base) return;
    const std::type_info* baseCpp = registry.bases[*type.cpp];
    if (!baseCpp) return;
    auto found = registry.byCpp.find(*baseCpp);
    if (found == registry.byCpp.end()) {
        Type::Refuse(type.name, "is described from a type that is not described itself");
    }
    Type& base = const_cast<Type&>(*found->second);
    // The base must be complete before it is copied from: for C from B from A, B first takes A's
    // fields, then C takes both.
    Inherit(registry, base);
    type.base = &base;
    type.fields.insert(type.fields.begin(), base.fields.begin(), base.fields.end());
    type.operations.insert(type.operations.begin(), base.operations.begin(), base.operations.end());
    // A hook of the type's own replaces the base's; the two are not chained.
    if (!type.afterRead) type.afterRead = base.afterRead;
    if (!type.leavesOut) type.leavesOut = base.leavesOut;
}

// All static initialisers have run by the first look-up.
Registry& Complete() {
    // A type registered after this has run is not found, so no static initialiser may look one up.
    Registry& registry = TheRegistry();
    if (registry.complete) return registry;
    registry.complete = true;
    for (const auto& type : registry.types) {
        registry.byCpp[*type->cpp] = type.get();
        if (!registry.byName.emplace(type->name, type.get()).second) {
            Type::Refuse(type->name, "is the name of two types");
        }
    }
    // Needs `byCpp` filled for all types, since a base may have been registered after the types
    // derived from it.
    for (const auto& type : registry.types) Inherit(registry, *type);
    for (const auto& type : registry.types) registry.ordered.push_back(type.get());
    std::sort(registry.ordered.begin(), registry.ordered.end(), [](const Type* a, const Type* b) {
        // Names are unique by now, so the order, and with it each number, does not depend on the
        // order of registration.
        return a->order != b->order ? a->order < b->order : a->name < b->name;
    });
    for (size_t i = 0; i < registry.ordered.size(); ++i) {
        const_cast<Type*>(registry.ordered[i])->number = static_cast<int>(i);
    }
    return registry;
}

}

const Field* Type::FindField(std::string_view wanted) const {
    for (const Field& field : fields) {
        if (field.name == wanted) return &field;
    }
    return nullptr;
}

const Operation* Type::FindOperation(std::string_view wanted) const {
    // Backwards, so that a type's own operation is found before one of the same name from its
    // base.
    for (size_t i = operations.size(); i-- > 0;) {
        if (operations[i].name == wanted) return &operations[i];
    }
    return nullptr;
}

bool Type::Is(const Type& other) const {
    for (const Type* type = this; type; type = type->base) {
        if (type == &other) return true;
    }
    return false;
}

const Type* Type::Find(std::string_view name) {
    const Registry& registry = Complete();
    auto found = registry.byName.find(name);
    return found == registry.byName.end() ? nullptr : found->second;
}

const Type* Type::Find(const std::type_info& cpp) {
    const Registry& registry = Complete();
    auto found = registry.byCpp.find(cpp);
    return found == registry.byCpp.end() ? nullptr : found->second;
}

const Type& Type::Of(const std::type_info& cpp) {
    if (const Type* type = Find(cpp)) return *type;
    Refuse(cpp.name(), "is used, but no DESCRIBE line names it");
}

const std::vector<const Type*>& Type::All() { return Complete().ordered; }

void Type::Refuse(std::string_view name, std::string_view why) {
    std::fprintf(stderr, "%s %s\n", std::string(name).c_str(), std::string(why).c_str());
    std::abort();
}

Type& Type::Register(std::string_view name, const std::type_info& cpp, const std::type_info* base) {
    // Not Complete(), which would close the registry at the first registration.
    Registry& registry = TheRegistry();
    auto type = std::make_unique<Type>();
    type->name = name;
    type->cpp = &cpp;
    if (base) registry.bases[cpp] = base;
    registry.types.push_back(std::move(type));
    return *registry.types.back();
}

namespace detail {

// Cuts the next name from the list: "hp, speed" gives "hp" and leaves " speed", whose blank is
// dropped on the next call. Names are matched to Add calls by order alone, and a call beyond the
// last name throws std::out_of_range.
std::string Members::NextName() {
    size_t comma = std::min(names.find(','), names.size());
    std::string_view name = names.substr(0, comma);
    names.remove_prefix(std::min(comma + 1, names.size()));
    return std::string(name.substr(name.find_first_not_of(' ')));
}

void Members::Add(uint32_t offset, const ValueType& value) { type.fields.push_back({NextName(), offset, &value}); }

void Members::Add(std::initializer_list<Operation::Argument> arguments, decltype(Operation::call) call) {
    type.operations.push_back({NextName(), arguments, call});
}

}
