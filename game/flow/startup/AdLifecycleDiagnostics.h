#pragma once

#include <string>

#include "engine/data/Log.h"

// What happened around ads, in a file that outlives the program: the next start reads there how the last run was cut off.
class AdLifecycleDiagnostics {
public:
    static constexpr int64_t LongestFile = 128 * 1024;   // bytes; then it becomes the ".previous" one

    static const std::string& Session();   // of this run of the program
    static void Log(const std::string& message);

    // For the program's notices.
    static void LowMemory();
    static void RecordError(::Log::Kind kind, const std::string& message);
};
