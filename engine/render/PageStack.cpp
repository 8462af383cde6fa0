/*
 * Keeps the atlas pages as layers of one array texture and sends each page to the card when it is
 * needed or when there is time. LayerOf is the urgent way: a page not yet sent is taken and sent
 * whole before it returns. BeginPicture is the quiet way, moving one page along by one part with
 * each picture. Both share coming, the page under way, and sent, which tells them what is
 * finished; Start has to run before either.
 */
#include "engine/render/PageStack.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <vector>

#include "engine/data/Log.h"
#include "engine/render/AtlasPages.h"
#include "engine/render/DrawList.h"
#include "engine/render/Painter.h"
#include "engine/render/Texture.h"

namespace {

constexpr int Strips = 4;     // of a page's largest level; the smaller levels follow together
constexpr int Settled = 120;  // pictures: the first ones have enough to wait for

uint32_t stack = 0;
std::vector<bool> sent;       // by page
int picture = 0;

// A page that nobody has shown yet, on its way to the card: a part goes with each picture.
struct Coming {
    int number = -1;
    std::unique_ptr<AtlasPages::Page> page;
    int part = 0;
} coming;

// Parts 0 to 3 are quarters of the largest level and part 4 is all the smaller levels, so a page
// takes five pictures on the quiet way.
void SendPart(int number, AtlasPages::Page& page, int part) {
    auto send = [&](int level, int from, int rows) {
        const int side = AtlasPages::Size >> level;
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, from, number, side, rows, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                        page.Level(level) + from * side);
    };
    constexpr int Rows = AtlasPages::Size / Strips;
    if (part < Strips) return send(0, part * Rows, Rows);
    for (int level = 1; level < AtlasPages::Levels; ++level) send(level, 0, AtlasPages::Size >> level);
}

void Bind() {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, stack);
}

// Somebody wants to see it now.
void SendNow(int number) {
    // Another page under way is dropped half sent. It is not marked in sent, so it starts again
    // later from part 0; the same page goes on from the part it had reached.
    if (coming.number != number) coming = {number};
    if (!coming.page) coming.page = AtlasPages::Take(number);
    DriverTime time;
    Bind();
    for (; coming.page && coming.part <= Strips; ++coming.part) SendPart(number, *coming.page, coming.part);
    // Set even when Take gave no page, so that it is not asked for again with each item.
    sent[static_cast<size_t>(number)] = true;
    coming = {};
    time.Count();
}

int NumberOf(const Texture& texture) {
    int& number = texture.OnDevice().page;
    if (number >= 0) return number;
    number = AtlasPages::Find(texture.name);
    if (number >= 0) return number;
    Log::Error("The page " + texture.name + " is missing, its pictures are not shown; building the program draws it");
    // Layer 0 is remembered as the number, so the error is logged once for the texture.
    return number = 0;
}

}

void PageStack::Start() {
    // At least one layer, because NumberOf falls back to layer 0.
    const int count = std::max(AtlasPages::Count(), 1);
    sent.assign(static_cast<size_t>(count), false);
    coming = {};
    picture = 0;
    if (stack) glDeleteTextures(1, &stack);
    glGenTextures(1, &stack);
    Bind();
    // Before the images, or drivers make room for more levels first.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, AtlasPages::Levels - 1);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    for (int level = 0; level < AtlasPages::Levels; ++level) {
        const int side = AtlasPages::Size >> level;
        glTexImage3D(GL_TEXTURE_2D_ARRAY, level, GL_RGBA8, side, side, count, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
}

void PageStack::BeginPicture() {
    if (++picture < Settled) return;
    if (coming.number < 0) {
        const auto next = std::ranges::find(sent, false);
        if (next == sent.end()) return;
        coming.number = static_cast<int>(next - sent.begin());
        AtlasPages::StartReading(coming.number);
    }
    // Leaves the picture alone while the page is still being read.
    if (!coming.page && !AtlasPages::IsRead(coming.number)) return;
    if (!coming.page) coming.page = AtlasPages::Take(coming.number);
    Bind();
    if (coming.page) SendPart(coming.number, *coming.page, coming.part);
    // Part 4 is the last: after it the test fails and the page counts as sent, as does one that
    // could not be taken.
    if (coming.page && coming.part++ < Strips) return;
    sent[static_cast<size_t>(coming.number)] = true;
    coming = {};
}

void PageStack::ReadFor(const DrawList& list) {
    for (const DrawItem& item : list.items) {
        if (!item.texture || !item.texture->IsAtlasPage()) continue;
        const int page = NumberOf(*item.texture);
        if (!sent[static_cast<size_t>(page)] && page != coming.number) AtlasPages::StartReading(page);
    }
}

int PageStack::LayerOf(const Texture& texture) {
    const int page = NumberOf(texture);
    if (!sent[static_cast<size_t>(page)]) SendNow(page);
    return page;
}

uint32_t PageStack::Handle() { return stack; }
