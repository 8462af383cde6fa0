#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>

// The names of enumerators, as their DESCRIBE_ENUM line lists them. Saved keys are made of them.

std::string EnumName(const std::type_info& type, int value);   // its number when it has no name
std::optional<int> EnumValueOf(const std::type_info& type, std::string_view name);

template <class E>
std::string NameOf(E value) {
    return EnumName(typeid(E), static_cast<int>(value));
}
