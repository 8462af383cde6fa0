#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The pages that hold the game's pictures, read in the background as soon as there is a window.
namespace AtlasPages {

constexpr int Size = 2048, Levels = 3;   // pixels a side; each level has half the last one's

struct Page {
    std::array<std::vector<uint32_t>, Levels> levels;   // multiplied with alpha, the lowest row first
};

void StartReading();
int Count();
const std::string& File(int number);                    // "atlas/0.pixels"
std::unique_ptr<Page> Take(int number, bool wait);      // once; none when it is not ready, or missing

}
