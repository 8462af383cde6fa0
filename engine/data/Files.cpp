/*
 * Does the game's file work on Linux system calls and turns failures into a FileError or, where
 * the caller can go on without, into false. Paths pass through Full, which puts relative ones
 * below a single shared folder; that folder is found on first use or set by SetFolder, and a
 * change of it moves later calls too. Reading and writing run through Handle, which closes its
 * descriptor when it goes out of scope. For a file that must survive a power cut the order counts:
 * write it, flush it, replace the old one, flush the folder.
 */
#include "engine/data/Files.h"

#include <dirent.h>
#include <fcntl.h>
#include <fnmatch.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <thread>
#include <utility>

#include "engine/data/DateTime.h"

namespace {

// Empty until Folder is first asked, and again after SetFolder with an empty name; the next call
// then looks up the user's own folder.
std::string ownFolder;

std::string UsersFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    std::string base = data && *data ? data : std::string(home ? home : "/tmp") + "/.local/share";
    std::error_code none;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe", none).filename();   // a link to it may have another name
    return base + "/" + (program.empty() ? program_invocation_short_name : program);
}

std::string Full(const std::string& path) { return path.starts_with('/') ? path : Files::Folder() + "/" + path; }

// An open file that closes itself.
class Handle {
public:
    // O_CLOEXEC keeps the descriptor from programs that this one starts. If opening fails, the
    // constructor throws and there is nothing to close.
    Handle(const std::string& path, int flags, mode_t mode = 0644) : path(path), number(open(path.c_str(), flags | O_CLOEXEC, mode)) {
        if (number < 0) throw FileError(path, errno);
    }
    ~Handle() {
        if (number >= 0) close(number);
    }
    Handle(const Handle&) = delete;

    size_t Read(char* to, size_t most) {
        ssize_t got;
        while ((got = read(number, to, most)) < 0) {
            if (errno != EINTR) throw FileError(path, errno);
        }
        return static_cast<size_t>(got);
    }
    void Write(std::string_view text) {
        while (!text.empty()) {
            ssize_t written = write(number, text.data(), text.size());
            if (written < 0 && errno != EINTR) throw FileError(path, errno);
            if (written > 0) text.remove_prefix(static_cast<size_t>(written));
        }
    }
    void Flush() {
        // Some file systems cannot flush a folder and say so; there is nothing more to be done then.
        if (fsync(number) != 0 && errno != EINVAL && errno != ENOTSUP) throw FileError(path, errno);
    }
    void Close() {   // a full disk may show only now
        // The number is given up before the result is known, so the destructor won't close it
        // again. The destructor drops errors, hence writers call this at the end.
        if (close(std::exchange(number, -1)) != 0) throw FileError(path, errno);
    }
    struct stat Facts() {
        struct stat facts;
        if (fstat(number, &facts) != 0) throw FileError(path, errno);
        return facts;
    }

private:
    // A reference, so the string passed in must live at least as long as the handle.
    const std::string& path;
    int number;
};

// The flags decide about an existing target: O_TRUNC empties it, O_EXCL refuses it.
void Copy(const std::string& from, const std::string& to, int flags) {
    Handle source(from, O_RDONLY);
    Handle target(to, O_WRONLY | O_CREAT | flags);
    char part[1 << 16];
    while (size_t got = source.Read(part, sizeof part)) target.Write({part, got});
    target.Close();
}

struct stat FactsOf(const std::string& path) {
    struct stat facts;
    if (stat(path.c_str(), &facts) != 0) throw FileError(path, errno);
    return facts;
}

}

FileError::FileError(const std::string& path, int code) : std::runtime_error(path + ": " + std::strerror(code)), code(code) {}

const std::string& Files::Folder() {
    if (ownFolder.empty()) ownFolder = UsersFolder();
    return ownFolder;
}

void Files::SetFolder(const std::string& folder) {
    ownFolder = folder.empty() ? "" : std::filesystem::absolute(folder).lexically_normal().string();
    while (ownFolder.size() > 1 && ownFolder.back() == '/') ownFolder.pop_back();
}

bool Files::ClaimFolder() {
    using namespace std::chrono_literals;
    constexpr std::chrono::milliseconds Patience = 3s, Pause = 50ms;   // whoever has just closed the game may start it before it is quite gone
    std::error_code none;
    std::filesystem::create_directories(Folder(), none);
    // The descriptor is left open on success, since closing it would give up the lock. If the file
    // cannot be opened at all, the game goes on without a lock.
    const int lock = open(Full("lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (lock < 0) return true;
    for (auto waited = 0ms; flock(lock, LOCK_EX | LOCK_NB) != 0; waited += Pause) {   // it goes when the program does, however it ends
        const bool taken = errno == EWOULDBLOCK;   // some file systems know no locks
        // At 50 ms a step the wait ends after 60 pauses, which is 3 s. Where locks are unknown the
        // folder counts as claimed at once.
        if (!taken || waited >= Patience) {
            close(lock);
            return !taken;
        }
        std::this_thread::sleep_for(Pause);
    }
    return true;
}

bool Files::Exists(const std::string& path) {
    struct stat facts;
    return stat(Full(path).c_str(), &facts) == 0 && S_ISREG(facts.st_mode);
}

void Files::CreateFolder(const std::string& path) {
    std::error_code problem;
    std::filesystem::create_directories(Full(path), problem);
    if (problem) throw FileError(Full(path), problem.value());
}

std::string Files::Read(const std::string& path) {
    std::string full = Full(path), text;
    Handle file(full, O_RDONLY);
    struct stat facts = file.Facts();
    // Opening a folder for reading succeeds, so it has to be turned away here, before its size is
    // used.
    if (S_ISDIR(facts.st_mode)) throw FileError(full, EISDIR);
    text.resize(static_cast<size_t>(facts.st_size));
    size_t length = 0;
    while (size_t got = file.Read(text.data() + length, text.size() - length)) length += got;
    // Short reads are added up until one gives 0, which also happens once the room is full. A file
    // that shrank meanwhile leaves a shorter text.
    text.resize(length);
    return text;
}

void Files::Write(const std::string& path, std::string_view text) {
    std::string full = Full(path);
    Handle file(full, O_WRONLY | O_CREAT | O_TRUNC);
    file.Write(text);
    file.Close();
}

void Files::Append(const std::string& path, std::string_view text) {
    std::string full = Full(path);
    Handle file(full, O_WRONLY | O_CREAT | O_APPEND);
    file.Write(text);
    file.Close();
}

void Files::CopyOver(const std::string& from, const std::string& to) { Copy(Full(from), Full(to), O_TRUNC); }
void Files::CopyNew(const std::string& from, const std::string& to) { Copy(Full(from), Full(to), O_EXCL); }

bool Files::LinkOver(const std::string& from, const std::string& to) {
    // linkat does not replace an existing name, so the link is made beside the target and renamed
    // over it. The first unlink clears what an interrupted call may have left.
    const std::string beside = Full(to) + ".new";
    unlink(beside.c_str());
    bool linked = linkat(AT_FDCWD, Full(from).c_str(), AT_FDCWD, beside.c_str(), AT_SYMLINK_FOLLOW) == 0 && rename(beside.c_str(), Full(to).c_str()) == 0;
    unlink(beside.c_str());   // renaming leaves it when both names were one file already
    return linked;
}

void Files::Replace(const std::string& from, const std::string& to) {
    if (rename(Full(from).c_str(), Full(to).c_str()) != 0) throw FileError(Full(to), errno);
}

void Files::Move(const std::string& from, const std::string& to) {
    if (renameat2(AT_FDCWD, Full(from).c_str(), AT_FDCWD, Full(to).c_str(), RENAME_NOREPLACE) == 0) return;
    if (errno != EINVAL && errno != ENOSYS) throw FileError(Full(to), errno);
    // File systems without that operation.
    if (access(Full(to).c_str(), F_OK) == 0) throw FileError(Full(to), EEXIST);
    Replace(from, to);
}

bool Files::Delete(const std::string& path) {
    if (unlink(Full(path).c_str()) == 0) return true;
    if (errno != ENOENT) throw FileError(Full(path), errno);
    return false;
}

void Files::Flush(const std::string& path) {
    std::string full = Full(path);
    // Read access will do for fsync, and a folder cannot be opened for writing.
    Handle(full, O_RDONLY).Flush();
}

std::vector<std::string> Files::List(const std::string& folder, const std::string& pattern) {
    std::vector<std::string> names;
    std::error_code none;
    // A folder that cannot be opened gives an empty list, not an error.
    for (std::filesystem::directory_iterator at(Full(folder), none), end; at != end; at.increment(none)) {
        std::string name = at->path().filename().string();
        if (at->is_regular_file(none) && fnmatch(pattern.c_str(), name.c_str(), 0) == 0) names.push_back(name);
    }
    std::sort(names.begin(), names.end());
    return names;
}

int64_t Files::Size(const std::string& path) { return FactsOf(Full(path)).st_size; }

DateTime Files::LastWriteTimeUtc(const std::string& path) {
    timespec written = FactsOf(Full(path)).st_mtim;
    return DateTime::FromUnix(written.tv_sec) + TimeSpan{written.tv_nsec / 100};
}

std::string Files::FolderOf(const std::string& path) {
    size_t slash = path.rfind('/');
    // a/b gives a, /b gives /, and b gives an empty text, which Full turns into the program's own
    // folder.
    return slash == std::string::npos ? "" : path.substr(0, std::max<size_t>(slash, 1));
}

// Without a slash rfind gives npos, and npos + 1 wraps to 0: the whole path is the name.
std::string Files::NameOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }
