#pragma once

#include <vector>

#include "engine/object/Ref.h"

// Base of a component T of which all that are there now are needed often: enabled ones, in the order in which they came.
// A T that has OnEnable or OnDisable itself calls the one here.
template <class T>
class Listed {
public:
    static inline std::vector<Ref<T>> Present;

    void OnEnable() { Present.emplace_back(static_cast<T*>(this)); }
    void OnDisable() { std::erase(Present, static_cast<T*>(this)); }
};
