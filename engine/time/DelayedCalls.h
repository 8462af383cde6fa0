#pragma once

#include <string_view>

class Component;
struct Operation;

// Calls by name that are due later, in game time. Components use CallLater and its kin.
class DelayedCalls {
public:
    static void Add(Component& component, const Operation& operation, float delay, float period);
    static void Cancel(Component& component, std::string_view operation = {});   // without a name: all
    static bool Pending(const Component& component, std::string_view operation);
    static void RunDue();
};
