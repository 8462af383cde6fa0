/*
 * Writes a text to a temporary file, reads it back, and moves it over the current file only when
 * every byte arrived; a current file that is good becomes the backup first. TryWrite does this on
 * the caller's thread and WriteSoon on one worker thread, both through the same Write. The
 * validating readers wait until the worker's queue is empty, so they don't meet a file in the
 * middle of being replaced. Whether a file was good is remembered with its inode, size and
 * modification time, which spares later saves from parsing it again.
 */
#include "game/save/SafeJsonFile.h"

#include <sys/stat.h>

#include <cerrno>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <tuple>
#include <unordered_map>

#include "engine/data/DateTime.h"
#include "engine/data/Files.h"

namespace {

// --- Files whose quality is known need not be read and parsed again before the next save.

using Mark = std::tuple<ino_t, off_t, time_t, long>;
struct Known {
    Mark mark;
    bool good;
};
// The worker remembers and recalls inside Write while WriteSoon recalls on the caller's thread, so
// the map is touched only under this lock.
std::mutex knownGuard;
std::unordered_map<std::string, Known> knownFiles;

Mark MarkOf(const std::string& path) {
    struct stat facts{};
    stat(path.c_str(), &facts);
    return {facts.st_ino, facts.st_size, facts.st_mtim.tv_sec, facts.st_mtim.tv_nsec};
}

bool Remember(const std::string& path, bool good) {
    std::lock_guard lock(knownGuard);
    knownFiles[path] = {MarkOf(path), good};
    return good;
}

std::optional<bool> Recall(const std::string& path) {   // none when the file changed since
    std::lock_guard lock(knownGuard);
    auto found = knownFiles.find(path);
    return found != knownFiles.end() && found->second.mark == MarkOf(path) ? std::optional(found->second.good) : std::nullopt;
}

// --- The steps themselves

bool ReadValid(const std::string& path, const SafeJsonFile::Validator& validator, Text& json, Text& error) {
    // False with both left empty means that there is no file; false with an error means that it
    // was there and was refused.
    json = error = std::nullopt;
    if (!Files::Exists(path)) return false;
    try {
        std::string text = Files::Read(path);
        constexpr std::string_view Mark = "\xef\xbb\xbf";
        // This Mark is the UTF-8 byte order mark, not the tuple above. It goes before the check,
        // so neither the validator nor the caller sees it.
        if (text.starts_with(Mark)) text.erase(0, Mark.size());
        if (validator(text)) {
            json = std::move(text);
            return Remember(path, true);
        }
        error = "JSON validation failed";
    } catch (const std::exception& problem) {
        error = problem.what();
    }
    return Remember(path, false);
}

SafeJsonFile::Outcome Write(const std::string& path, const std::string& json, const SafeJsonFile::Validator& validator, bool knownGood) {
    const std::string temporary = path + ".tmp", backup = path + ".backup";
    try {
        std::string folder = Files::FolderOf(path);
        if (!folder.empty()) Files::CreateFolder(folder);
        Files::Write(temporary, json);
        Files::Flush(temporary);
        std::string arrived = Files::Read(temporary);
        // With knownGood the validator isn't asked, and the comparison of bytes alone decides.
        if (arrived != json || !(knownGood || validator(arrived))) throw std::runtime_error("Temporary save did not pass JSON validation.");
        Text old, problem;
        std::optional<bool> good = Recall(path);
        // Must not be TryReadValidFile: that waits for an empty queue, and on the worker this very
        // task is still in it. A current file that turns out bad is not made the backup, so the
        // older good one stays.
        if (good ? *good : ReadValid(path, validator, old, problem)) {
            // The current file gets a new one in its place below, so its old self can go on as the backup: that needs no room
            // on a full disk and never leaves half a backup.
            if (!Files::LinkOver(path, backup)) {
                SafeJsonFile::CopyOverDestination(path, backup);
                Files::Flush(backup);
            }
        }
        SafeJsonFile::ReplaceFile(temporary, path);
        // The new file has another mark than the old one. Without this the next queued write would
        // not know it, ask its always refusing validator and leave the backup as it was.
        Remember(path, true);
        if (!folder.empty()) Files::Flush(folder);
        return {true, {}};
    } catch (const std::exception& problem) {
        SafeJsonFile::TryDelete(temporary);
        return {false, problem.what()};
    }
}

// --- The thread that writes

class Writer {
public:
    ~Writer() {
        {
            std::lock_guard lock(guard);
            ending = true;
        }
        wake.notify_all();
        if (thread.joinable()) thread.join();   // after the last write
    }
    std::future<SafeJsonFile::Outcome> Add(std::packaged_task<SafeJsonFile::Outcome()> task) {
        std::future<SafeJsonFile::Outcome> outcome = task.get_future();
        std::lock_guard lock(guard);
        // Started by the first task. The new thread can't look at the queue before this method
        // gives up the lock, and by then the task is in it.
        if (!thread.joinable()) thread = std::thread([this] { Work(); });
        tasks.push_back(std::move(task));
        wake.notify_all();
        return outcome;
    }
    bool Idle() {
        std::lock_guard lock(guard);
        return tasks.empty();
    }
    void Wait() {
        std::unique_lock lock(guard);
        wake.wait(lock, [this] { return tasks.empty(); });
    }

private:
    void Work() {
        std::unique_lock lock(guard);
        while (true) {
            wake.wait(lock, [this] { return ending || !tasks.empty(); });
            // Awake without a task means that the end has come. While tasks are left they are
            // still worked off, even after ending is set.
            if (tasks.empty()) return;
            // The task stays at the front while it runs, so Idle and Wait count it as unfinished.
            // Adding at the back of a deque leaves this reference valid, which lets Add go on
            // meanwhile.
            auto& task = tasks.front();
            lock.unlock();
            task();
            lock.lock();
            tasks.pop_front();
            // All are woken because the worker and those in Wait sleep on the same condition;
            // waking just one could reach the wrong one.
            wake.notify_all();
        }
    }

    std::mutex guard;
    std::condition_variable wake;
    std::deque<std::packaged_task<SafeJsonFile::Outcome()>> tasks;   // the first one is being worked on
    std::thread thread;
    bool ending = false;
};

Writer& TheWriter() {
    static Writer writer;
    return writer;
}

}

bool SafeJsonFile::TryWrite(const std::string& path, const std::string& json, const Validator& validator, Text& error) {
    WaitForWrites();
    Outcome outcome = Write(path, json, validator, false);
    error = outcome.error;
    return outcome.written;
}

std::future<SafeJsonFile::Outcome> SafeJsonFile::WriteSoon(std::string path, std::string json, const Validator& validator) {
    // The validator is the game's code and stays on this thread. It is asked about files of earlier runs only: what was
    // written since is known.
    if (TheWriter().Idle() && !Recall(path)) IsValidFile(path, validator);
    return TheWriter().Add(std::packaged_task<Outcome()>([path = std::move(path), json = std::move(json)] {
        return Write(path, json, [](const std::string&) { return false; }, true);
    }));
}

void SafeJsonFile::WaitForWrites() { TheWriter().Wait(); }

bool SafeJsonFile::TryReadPrimaryOrBackup(const std::string& path, const Validator& validator, Text& json, bool& loadedFromBackup, Text& error) {
    loadedFromBackup = false;
    if (TryReadValidFile(path, validator, json, error)) return true;
    // Kept because reading the backup overwrites error, and the message at the end names both.
    Text primaryError = error;
    bool primaryExists = Files::Exists(path);
    if (primaryExists) PreserveCorruptCopy(path);

    const std::string backup = path + ".backup";
    if (TryReadValidFile(backup, validator, json, error)) {
        loadedFromBackup = true;
        return true;
    }
    bool backupExists = Files::Exists(backup);
    if (backupExists) PreserveCorruptCopy(backup);
    // With neither file there, error stays empty: a game never saved looks different from one that
    // was lost.
    if (primaryExists || backupExists) error = "Primary: " + primaryError.value_or("missing") + "; backup: " + error.value_or("missing");
    return false;
}

bool SafeJsonFile::TryReadValidFile(const std::string& path, const Validator& validator, Text& json, Text& error) {
    WaitForWrites();
    return ReadValid(path, validator, json, error);
}

bool SafeJsonFile::IsValidFile(const std::string& path, const Validator& validator) {
    Text json, error;
    return TryReadValidFile(path, validator, json, error);
}

void SafeJsonFile::ReplaceFile(const std::string& temporaryPath, const std::string& destinationPath) {
    try {
        Files::Replace(temporaryPath, destinationPath);
    } catch (const FileError& error) {
        // Only these codes lead on to copying, such as EXDEV for a move between file systems.
        // Everything else goes to the caller, which in Write ends the save as failed.
        if (error.code != EIO && error.code != ENOTSUP && error.code != ENOSYS && error.code != EXDEV) throw;
        Files::Delete(destinationPath);   // the backup may be the same file
        CopyOverDestination(temporaryPath, destinationPath);
        Files::Flush(destinationPath);
        // Last of all, so the full text is still on disk under one name until the copy has been
        // flushed.
        Files::Delete(temporaryPath);
    }
}

void SafeJsonFile::CopyOverDestination(const std::string& sourcePath, const std::string& destinationPath) {
    Files::CopyOver(sourcePath, destinationPath);
}

bool SafeJsonFile::PreserveCorruptCopy(const std::string& path) {
    if (!Files::Exists(path)) return true;
    std::string copy;
    try {
        std::string content = Files::Read(path), folder = Files::FolderOf(path), marked = Files::NameOf(path) + ".corrupt-";
        for (const std::string& kept : Files::List(folder, "*.corrupt-*")) {
            // The same content is kept once, however often the broken file is read. Otherwise each
            // failed start would add another copy.
            if (kept.starts_with(marked) && Files::Read(folder + "/" + kept) == content) return true;
        }
        const std::string wanted = path + ".corrupt-" + DateTime::UtcNow().Format("yyyyMMdd-HHmmss");
        std::string free = wanted;
        for (int number = 2; Files::Exists(free); ++number) free = wanted + "-" + std::to_string(number);
        copy = free;
        Files::CopyNew(path, copy);
        Files::Flush(copy);
        return true;
    } catch (const std::exception&) {
        // A copy that wasn't finished must not pass for a kept one. The name is still empty if the
        // trouble came before one was chosen.
        if (!copy.empty()) TryDelete(copy);
        return false;
    }
}

void SafeJsonFile::TryDelete(const std::string& path) {
    try {
        Files::Delete(path);
    } catch (const FileError&) {
    }
}
