/*
 * Writes lines about ads, memory and errors to the log and to a file in the save directory. Each
 * line carries its time, session, uptime, save slot and scene, so that the runs in one file can be
 * told apart. Notices of low memory and errors end in the same Log as direct calls.
 */
#include "game/flow/startup/AdLifecycleDiagnostics.h"

#include <malloc.h>

#include <thread>

#include "engine/data/DateTime.h"
#include "engine/data/Files.h"
#include "engine/data/Guid.h"
#include "engine/data/Text.h"
#include "engine/scene/Scene.h"
#include "engine/services/Answers.h"
#include "engine/time/Time.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"

const std::string& AdLifecycleDiagnostics::Session() {
    static const std::string session = Guid::New();
    return session;
}

void AdLifecycleDiagnostics::Log(const std::string& message) {
    // Uptime in rounded tenths of a second: 12.34 becomes 123 and is written as 12.3.
    auto tenths = static_cast<int64_t>(Time::RealNow() * 10 + 0.5);
    std::string line = DateTime::UtcNow().Iso() + " session=" + Session() + " uptime=" + std::to_string(tenths / 10) + "." +
                       std::to_string(tenths % 10) + " slot=" + std::to_string(SaveSlotService::ActiveSlotIndex()) +
                       " scene=" + Scenes::Active()->name + " " + message;
    ::Log::Message("[AdLifecycle] " + line);
    try {
        std::string path = DataCr::LocalSaveDirectory() + "/ad-lifecycle.log";
        // Checked before the new line is added, so the file can pass the limit by one line before
        // it is moved.
        if (Files::Exists(path) && Files::Size(path) > LongestFile) {
            Files::CopyOver(path, path + ".previous");
            Files::Write(path, "");
        }
        Files::Append(path, line + "\n");
    } catch (const std::exception& error) {
        ::Log::Warning("[AdLifecycle] Cannot write diagnostics: " + ReadableName(typeid(error)));
    }
}

void AdLifecycleDiagnostics::LowMemory() { Log("low_memory allocatedMiB=" + std::to_string(mallinfo2().uordblks >> 20)); }

void AdLifecycleDiagnostics::RecordError(::Log::Kind kind, const std::string& message) {
    // Log itself prints a message, which would come back here; stopping the lesser kinds keeps
    // that from going round forever.
    if (kind < ::Log::Kind::Error) return;
    std::string line = "managed_error " + std::string(FirstCharacters(message, 1000));
    static const std::thread::id main = std::this_thread::get_id();
    if (std::this_thread::get_id() == main) Log(line);
    else Answers::Later([line] { Log(line); });
}
