#pragma once

#include <string>

#include "engine/data/Files.h"

// From now on all that is saved goes to a folder of the lab's own: the player's games, their copies in the cloud and the
// settings stay as they are.
inline void UseLabFolder(const std::string& name) {
    const std::string folder = Files::Folder() + "/" + name;
    Files::CreateFolder(folder);
    Files::SetFolder(folder);
}
