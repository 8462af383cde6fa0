#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class DateTime;

// Files that the player's device keeps. Paths are UTF-8; relative ones count from the program's own folder, which tests
// redirect. What fails throws a FileError that says which file and why.
namespace Files {

const std::string& Folder();                  // without a slash at its end
void SetFolder(const std::string& folder);    // empty: the user's own one, named after the program

bool ClaimFolder();                           // until the program ends; false: it is somebody else's by now

bool Exists(const std::string& path);         // as an ordinary file: whoever reads a pipe may wait for ever
void CreateFolder(const std::string& path);   // and those above it; no error when it stands already
std::string Read(const std::string& path);
void Write(const std::string& path, std::string_view text);   // over what is there
void Append(const std::string& path, std::string_view text);  // made when it is missing
void CopyOver(const std::string& from, const std::string& to);
void CopyNew(const std::string& from, const std::string& to);   // fails when `to` exists
bool LinkOver(const std::string& from, const std::string& to);   // one file under two names, at once; false where that cannot be
void Replace(const std::string& from, const std::string& to);   // in one step: `to` is the old or the new file, never less
void Move(const std::string& from, const std::string& to);      // fails when `to` exists
bool Delete(const std::string& path);                           // false when there was none
void Flush(const std::string& path);   // a file's text, or a folder's list of names, survives a power cut from now on

// Names of the files in one folder, sorted; the pattern knows * and ?.
std::vector<std::string> List(const std::string& folder, const std::string& pattern = "*");
int64_t Size(const std::string& path);   // bytes
DateTime LastWriteTimeUtc(const std::string& path);

std::string FolderOf(const std::string& path);   // empty when it names none
std::string NameOf(const std::string& path);

}

class FileError : public std::runtime_error {
public:
    FileError(const std::string& path, int code);
    const int code;   // as in <cerrno>
};
