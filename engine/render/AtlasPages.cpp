/*
 * Reads atlas pages on background threads and hands each to whoever takes it. A page's number is
 * its place in a list made once, at first use. A future per page carries the state: not valid
 * before reading starts and again after Take, so a page can be read anew.
 */
#include "engine/render/AtlasPages.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <semaphore>

#include "engine/data/Content.h"
#include "engine/data/Log.h"
#include "engine/render/PackedPicture.h"

namespace {

struct PageReading {
    std::string file;
    std::future<std::unique_ptr<AtlasPages::Page>> page;
};

std::vector<PageReading>& Readings() {
    static std::vector<PageReading> readings = [] {
        std::vector<PageReading> all;
        for (const std::string& file : Content::List("atlas", PackedPicture::Ending)) all.push_back({file, {}});
        return all;
    }();
    return readings;
}

// Of a level, in pixels.
constexpr size_t StartOf(int level) {
    // Level 1 starts at 2048 * 2048 = 4194304, level 2 another 1024 * 1024 later. Asked for the
    // number of levels, it gives the size of them all.
    size_t start = 0, side = AtlasPages::Size;
    for (; level > 0; --level, side /= 2) start += side * side;
    return start;
}

Color32 Mean(Color32 a, Color32 b, Color32 c, Color32 d) {
    // The sum is an int, so four bytes can't overflow it; the 2 rounds to the nearest: 0, 0, 1, 1
    // give 1.
    auto part = [&](uint8_t Color32::*v) { return static_cast<uint8_t>((a.*v + b.*v + c.*v + d.*v + 2) >> 2); };
    return {part(&Color32::r), part(&Color32::g), part(&Color32::b), part(&Color32::a)};
}

std::unique_ptr<AtlasPages::Page> Read(const std::string& path) {
    static std::counting_semaphore<8> few(3);   // pages are large while they are read
    few.acquire();
    std::unique_ptr<AtlasPages::Page> page;
    PackedPicture read;
    read.pixels.reserve(StartOf(AtlasPages::Levels));
    if (read.Read(path) && read.width == AtlasPages::Size && read.height == AtlasPages::Size) {
        page = std::make_unique<AtlasPages::Page>();
        page->pixels = std::move(read.pixels);
        // Before the averaging, so that the colour of transparent pixels doesn't bleed into the
        // smaller levels.
        for (Color32& pixel : page->pixels) pixel = Premultiplied(pixel);
        page->pixels.resize(StartOf(AtlasPages::Levels));
        for (int level = 1, side = AtlasPages::Size / 2; level < AtlasPages::Levels; ++level, side /= 2) {
            const Color32* larger = page->Level(level - 1);
            Color32* smaller = page->Level(level);
            for (int y = 0; y < side; ++y) {
                // Two rows of the larger level, each 2 * side wide, go into one here. With side
                // 1024, row 1 starts from 4096, which is row 2 above.
                const Color32* from = &larger[static_cast<size_t>(y) * static_cast<size_t>(side) * 4];
                for (int x = 0; x < side; ++x) smaller[static_cast<size_t>(y * side + x)] = Mean(from[2 * x], from[2 * x + 1], from[2 * side + 2 * x], from[2 * side + 2 * x + 1]);
            }
        }
    }
    few.release();
    return page;
}

}

Color32* AtlasPages::Page::Level(int level) { return &pixels[StartOf(level)]; }

int AtlasPages::Count() { return static_cast<int>(Readings().size()); }

int AtlasPages::Find(const std::string& file) {
    const auto found = std::ranges::find(Readings(), file, &PageReading::file);
    return found == Readings().end() ? -1 : static_cast<int>(found - Readings().begin());
}

void AtlasPages::StartReading(int number) {
    if (number >= Count()) return;
    PageReading& reading = Readings()[static_cast<size_t>(number)];
    // A valid future means that reading has begun or its result still waits, so a second call
    // changes nothing.
    if (!reading.page.valid()) reading.page = std::async(std::launch::async, Read, Content::FullPath(reading.file));
}

bool AtlasPages::IsRead(int number) {
    // Numbers past the end count as read, so that nobody waits for them; Take gives none for them.
    if (number >= Count()) return true;
    const auto& page = Readings()[static_cast<size_t>(number)].page;
    return page.valid() && page.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::unique_ptr<AtlasPages::Page> AtlasPages::Take(int number) {
    if (number >= Count()) return nullptr;
    StartReading(number);
    PageReading& reading = Readings()[static_cast<size_t>(number)];
    // Waits if the thread is still busy, and leaves the future invalid: IsRead is false from here
    // until another reading is done.
    std::unique_ptr<Page> page = reading.page.get();
    if (!page) Log::Error("The pictures on " + reading.file + " cannot be read");
    return page;
}
