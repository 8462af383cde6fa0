#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color.h"

// The pages that hold the game's pictures.
namespace AtlasPages {

constexpr int Size = 2048, Levels = 3;   // pixels a side; each level has half the last one's

// All levels in one piece of memory, which is so large that it goes back to the system afterwards.
struct Page {
    std::vector<Color32> pixels;   // multiplied with alpha, the lowest row first
    Color32* Level(int level);
};

int Count();
int Find(const std::string& file);             // "atlas/0.pixels"; -1: there is none
void StartReading(int number);                 // in the background
bool IsRead(int number);                       // since then
std::unique_ptr<Page> Take(int number);        // read by now, or soon; none when it can't be read

}
