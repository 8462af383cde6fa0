#pragma once

#include <functional>
#include <future>
#include <string>

#include "engine/data/Text.h"

// One text file that survives crashes, full disks and power cuts: a new text is written beside the old one and checked
// before it takes its place, and the last good one stays as a backup.
//     P            the current text
//     P.tmp        a new one while it is written
//     P.backup     the last good one before the current
//     P.corrupt-…  what could not be read, kept for a person to look at
class SafeJsonFile {
public:
    using Validator = std::function<bool(const std::string& text)>;
    struct Outcome {
        bool written = false;
        Text error;
    };

    static bool TryWrite(const std::string& path, const std::string& json, const Validator& validator, Text& error);
    // The same on a thread of its own, one file after the other. The text must be known to be good: only its bytes are
    // compared with what reached the disk. All other operations here wait until nothing is being written.
    static std::future<Outcome> WriteSoon(std::string path, std::string json, const Validator& validator);
    static void WaitForWrites();

    static bool TryReadPrimaryOrBackup(const std::string& path, const Validator& validator, Text& json, bool& loadedFromBackup, Text& error);
    static bool TryReadValidFile(const std::string& path, const Validator& validator, Text& json, Text& error);
    static bool IsValidFile(const std::string& path, const Validator& validator);

    static void ReplaceFile(const std::string& temporaryPath, const std::string& destinationPath);
    static void CopyOverDestination(const std::string& sourcePath, const std::string& destinationPath);
    static bool PreserveCorruptCopy(const std::string& path);   // true when the file's content is safe, or there is none
    static void TryDelete(const std::string& path);
};
