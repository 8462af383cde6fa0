#pragma once

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>

#include "engine/scene/Scene.h"

inline int CountObjects(const Object& top) {
    int count = 1;
    for (const Object* child : top.Children()) count += CountObjects(*child);
    return count;
}

// For games of hours: PLAY_SIZE=600 tells after every 600 seconds how many objects there are, and how much memory they need.
inline void TellGrowth(int frame) {
    static const char* const every = std::getenv("PLAY_SIZE");
    if (!every || frame % (60 * std::atoi(every))) return;
    int objects = 0;
    for (const Scene* scene : Scenes::All()) {
        for (const Object* root : scene->roots) objects += root ? CountObjects(*root) : 0;
    }
    long pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;   // the second one: in memory
    std::fprintf(stderr, "%5d min  %6d objects  %4ld MB  %s\n", frame / 3600, objects, pages * 4096 >> 20, Scenes::Active() ? Scenes::Loaded().back()->name.c_str() : "");
}
