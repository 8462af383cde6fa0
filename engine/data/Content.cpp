/*
 * Turns a relative path into a file by trying two folders in order, first content, then
 * build/content. The pair is worked out on first use and kept for the run unless SetRoot replaces
 * it; lookups, reads and listings share this one list. A missing file comes out as an empty path
 * or as false, not as an exception.
 */
#include "engine/data/Content.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

namespace {

std::vector<fs::path> FoldersBelow(const fs::path& root) { return {root / "content", root / "build" / "content"}; }

std::vector<fs::path>& Folders() {
    static std::vector<fs::path> folders = [] {
        std::error_code none;
        for (fs::path start : {fs::read_symlink("/proc/self/exe", none).parent_path(), fs::current_path(none)}) {
            for (fs::path at = start; at != at.parent_path(); at = at.parent_path()) {
                // The build folder has a content folder of its own, so for a program in
                // /game/build/bin the search passes /game/build and stops at /game.
                if (fs::is_directory(at / "content", none) && at.filename() != "build") return FoldersBelow(at);
            }
        }
        return FoldersBelow(fs::current_path(none));
    }();
    return folders;
}

}

void Content::SetRoot(const std::string& projectFolder) { Folders() = FoldersBelow(projectFolder); }

std::string Content::FullPath(const std::string& path) {
    std::error_code none;
    for (const fs::path& folder : Folders()) {
        if (fs::is_regular_file(folder / path, none)) return (folder / path).string();
    }
    return {};
}

bool Content::Exists(const std::string& path) { return !FullPath(path).empty(); }

bool Content::Read(const std::string& path, std::string& text) {
    std::ifstream file(FullPath(path), std::ios::binary);
    if (!file) return false;
    std::ostringstream all;
    all << file.rdbuf();
    text = std::move(all).str();
    return true;
}

std::vector<std::string> Content::List(const std::string& folder, const std::string& ending) {
    // The set sorts the paths and names a file only once when it stands in both folders.
    std::set<std::string> found;
    std::error_code none;
    for (const fs::path& root : Folders()) {
        for (fs::recursive_directory_iterator at(root / folder, none), end; at != end; at.increment(none)) {
            std::string path = at->path().lexically_relative(root).string();
            if (at->is_regular_file(none) && path.ends_with(ending)) found.insert(path);
        }
    }
    return {found.begin(), found.end()};
}
