#pragma once

#include <string>
#include <vector>

// The game's authored files. What a person writes stands in content/, what the build makes of it (atlas pages, sounds)
// in build/content/; both look like one folder here.
namespace Content {

void SetRoot(const std::string& projectFolder);   // default: found from the program's place
bool Exists(const std::string& path);
bool Read(const std::string& path, std::string& text);   // false when it is missing
std::string FullPath(const std::string& path);           // empty when it is missing
std::vector<std::string> List(const std::string& folder, const std::string& ending);   // paths below it, sorted

}
