#include "engine/render/AtlasPages.h"

#include <algorithm>
#include <future>
#include <semaphore>

#include "engine/data/Content.h"
#include "engine/data/Log.h"
#include "engine/render/PackedPicture.h"

namespace {

struct Reading {
    std::string file;
    std::future<std::unique_ptr<AtlasPages::Page>> page;
};

std::vector<Reading>& Readings() {
    static std::vector<Reading> readings = [] {
        std::vector<Reading> all;
        for (const std::string& file : Content::List("atlas", PackedPicture::Ending)) all.push_back({file, {}});
        return all;
    }();
    return readings;
}

uint32_t Premultiplied(uint32_t c) {
    uint32_t alpha = c >> 24;
    if (alpha == 255) return c;
    auto part = [&](uint32_t shift) { return ((c >> shift & 255) * alpha + 127) / 255 << shift; };
    return part(0) | part(8) | part(16) | alpha << 24;
}

// The mean of four pixels, part by part.
uint32_t Mean(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    constexpr uint32_t Even = 0x00FF00FF;
    uint32_t low = ((a & Even) + (b & Even) + (c & Even) + (d & Even) + 0x00020002) >> 2 & Even;
    uint32_t high = ((a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + 0x00020002) >> 2 & Even;
    return low | high << 8;
}

std::unique_ptr<AtlasPages::Page> Read(const std::string& path) {
    static std::counting_semaphore<8> few(3);   // pages are large while they are read
    few.acquire();
    std::unique_ptr<AtlasPages::Page> page;
    if (PackedPicture read; read.Read(path) && read.width == AtlasPages::Size && read.height == AtlasPages::Size) {
        page = std::make_unique<AtlasPages::Page>();
        page->levels[0].resize(read.pixels.size());
        const auto* from = reinterpret_cast<const uint32_t*>(read.pixels.data());
        for (size_t i = 0; i < read.pixels.size(); ++i) page->levels[0][i] = Premultiplied(from[i]);
        for (int level = 1, side = AtlasPages::Size / 2; level < AtlasPages::Levels; ++level, side /= 2) {
            const auto& larger = page->levels[static_cast<size_t>(level - 1)];
            auto& smaller = page->levels[static_cast<size_t>(level)];
            smaller.resize(static_cast<size_t>(side) * static_cast<size_t>(side));
            for (int y = 0; y < side; ++y) {
                const uint32_t* from = &larger[static_cast<size_t>(y) * static_cast<size_t>(side) * 4];
                for (int x = 0; x < side; ++x) smaller[static_cast<size_t>(y * side + x)] = Mean(from[2 * x], from[2 * x + 1], from[2 * side + 2 * x], from[2 * side + 2 * x + 1]);
            }
        }
    }
    few.release();
    return page;
}

}

int AtlasPages::Count() { return static_cast<int>(Readings().size()); }

int AtlasPages::Find(const std::string& file) {
    const auto found = std::ranges::find(Readings(), file, &Reading::file);
    return found == Readings().end() ? -1 : static_cast<int>(found - Readings().begin());
}

void AtlasPages::StartReading(int number) {
    if (number >= Count()) return;
    Reading& reading = Readings()[static_cast<size_t>(number)];
    if (!reading.page.valid()) reading.page = std::async(std::launch::async, Read, Content::FullPath(reading.file));
}

std::unique_ptr<AtlasPages::Page> AtlasPages::Take(int number) {
    if (number >= Count()) return nullptr;
    StartReading(number);
    Reading& reading = Readings()[static_cast<size_t>(number)];
    std::unique_ptr<Page> page = reading.page.get();
    if (!page) Log::Error("The pictures on " + reading.file + " cannot be read");
    return page;
}
