#pragma once

#include <cstddef>
#include <limits>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Type.h"

// The T in a component, or none. What dynamic_cast answers is remembered for each component type.
template <class T>
T* As(Component* component) {
    constexpr std::ptrdiff_t Unknown = std::numeric_limits<std::ptrdiff_t>::min(), NotThere = Unknown + 1;
    static std::vector<std::ptrdiff_t> distances(Type::All().size(), Unknown);
    std::ptrdiff_t& distance = distances[static_cast<size_t>(component->GetType().number)];
    if (distance == Unknown) {
        T* part = dynamic_cast<T*>(component);
        distance = part ? reinterpret_cast<std::byte*>(part) - reinterpret_cast<std::byte*>(component) : NotThere;
    }
    return distance == NotThere ? nullptr : reinterpret_cast<T*>(reinterpret_cast<std::byte*>(component) + distance);
}

// The first enabled T on an object, or none.
template <class T, class Object>
T* EnabledOn(const Object& object) {
    for (Component* component : object.Components()) {
        if (T* part = As<T>(component); part && component->Enabled()) return part;
    }
    return nullptr;
}
