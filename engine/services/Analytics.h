/*
 * Declares the interface for product events; their parameters are a list of pairs, which keeps the
 * order the caller gave them.
 */
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/services/Answers.h"

// Product events: a stand-in that writes them to the log.
class Analytics {
public:
    using Value = std::variant<std::string, int64_t, double>;
    using Parameters = std::vector<std::pair<std::string, Value>>;

    // Steers CheckReady only; LogEvent writes whatever it says.
    static inline StandIn standIn = StandIn::Works;

    static void CheckReady(std::function<void(bool ready)> answer);
    static void LogEvent(const std::string& name, const Parameters& parameters = {});
};
