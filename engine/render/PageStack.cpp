#include "engine/render/PageStack.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/data/Log.h"
#include "engine/render/AtlasPages.h"
#include "engine/render/DrawList.h"
#include "engine/render/Painter.h"
#include "engine/render/Texture.h"

namespace {

struct Layer {
    int page = -1;         // -1: free
    int shown = 0;         // the last picture with it
};

constexpr size_t WorthShrinking = 2;        // unseen layers
constexpr int LongUnseen = 1200, LookEvery = 600;   // pictures

std::vector<Layer> layers;
std::vector<int> layerOf;                   // by page; -1: not on the card
uint32_t stack = 0, copier = 0;
int picture = 0;

uint32_t NewStack(size_t size) {
    uint32_t made = 0;
    glGenTextures(1, &made);
    glBindTexture(GL_TEXTURE_2D_ARRAY, made);
    for (int level = 0; level < AtlasPages::Levels; ++level) {
        const int side = AtlasPages::Size >> level;
        glTexImage3D(GL_TEXTURE_2D_ARRAY, level, GL_RGBA8, side, side, std::max(static_cast<int>(size), 1), 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, AtlasPages::Levels - 1);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return made;
}

// From the stack in use to a place in another one.
void CopyLayer(const Layer& layer, uint32_t into, size_t to) {
    int readFrom = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &readFrom);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, copier);
    glBindTexture(GL_TEXTURE_2D_ARRAY, into);
    for (int level = 0; level < AtlasPages::Levels; ++level) {
        const int side = AtlasPages::Size >> level;
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, stack, level, layerOf[static_cast<size_t>(layer.page)]);
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, static_cast<int>(to), 0, 0, side, side);
    }
    glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, 0, 0, 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<uint32_t>(readFrom));
}

void Use(uint32_t other, std::vector<Layer> kept, size_t free) {
    if (stack) glDeleteTextures(1, &stack);
    stack = other;
    std::ranges::fill(layerOf, -1);
    for (size_t i = 0; i < kept.size(); ++i) {
        if (kept[i].page >= 0) layerOf[static_cast<size_t>(kept[i].page)] = static_cast<int>(i);
    }
    layers = std::move(kept);
    layers.resize(layers.size() + free);
}

// A smaller stack on its way: one layer moves with each picture, so that none takes long.
struct Shrinking {
    uint32_t into = 0;
    std::vector<Layer> kept;
    size_t moved = 0;

    void Begin(std::vector<Layer> wanted) {
        kept = std::move(wanted);
        moved = 0;
        into = NewStack(kept.size());
    }
    void GoOn() {
        if (moved < kept.size()) {
            CopyLayer(kept[moved], into, moved);
            ++moved;
            return;
        }
        for (const Layer& layer : layers) {
            auto known = std::ranges::find(kept, layer.page, &Layer::page);
            if (known != kept.end()) known->shown = layer.shown;
            else if (layer.page >= 0 && picture - layer.shown < LongUnseen) return GiveUp();   // it came back meanwhile
        }
        Use(std::exchange(into, 0), std::move(kept), 0);
    }
    void GiveUp() {
        if (into) glDeleteTextures(1, &into);
        into = 0;
    }
} shrinking;

// For so many more pages. Layers in use stay where they are: what is about to be drawn counts on that.
void MakeRoom(size_t wanted) {
    const auto free = static_cast<size_t>(std::ranges::count(layers, -1, &Layer::page));
    if (free >= wanted) return;
    DriverTime time;
    glActiveTexture(GL_TEXTURE0);
    shrinking.GiveUp();
    std::vector<Layer> kept = layers;
    const uint32_t larger = NewStack(kept.size() + wanted - free);
    for (size_t i = 0; i < kept.size(); ++i) {
        if (kept[i].page >= 0) CopyLayer(kept[i], larger, i);
    }
    Use(larger, std::move(kept), wanted - free);
    time.Count();
}

int Put(int page) {
    const std::unique_ptr<AtlasPages::Page> read = AtlasPages::Take(page);
    MakeRoom(1);
    DriverTime time;
    glActiveTexture(GL_TEXTURE0);
    shrinking.GiveUp();
    glBindTexture(GL_TEXTURE_2D_ARRAY, stack);
    const auto free = std::ranges::find(layers, -1, &Layer::page);
    const int layer = static_cast<int>(free - layers.begin());
    free->page = page;
    layerOf[static_cast<size_t>(page)] = layer;
    if (read) {
        for (int level = 0; level < AtlasPages::Levels; ++level) {
            const int side = AtlasPages::Size >> level;
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, layer, side, side, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                            read->levels[static_cast<size_t>(level)].data());
        }
    }
    time.Count();
    return layer;
}

int NumberOf(const Texture& texture) {
    int& number = texture.OnDevice().page;
    if (number >= 0) return number;
    number = AtlasPages::Find(texture.name);
    if (number >= 0) return number;
    Log::Error("The page " + texture.name + " is missing, its pictures are not shown; building the program draws it");
    return number = 0;
}

}

void PageStack::Start() {
    layerOf.assign(static_cast<size_t>(std::max(AtlasPages::Count(), 1)), -1);
    glGenFramebuffers(1, &copier);
    glActiveTexture(GL_TEXTURE0);
    shrinking.GiveUp();
    Use(NewStack(1), {}, 1);
}

void PageStack::BeginPicture() {
    if (++picture % LookEvery && !shrinking.into) return;
    glActiveTexture(GL_TEXTURE0);
    if (shrinking.into) return shrinking.GoOn();
    std::vector<Layer> kept;
    for (const Layer& layer : layers) {
        if (layer.page >= 0 && picture - layer.shown < LongUnseen) kept.push_back(layer);
    }
    if (kept.size() + WorthShrinking <= layers.size()) shrinking.Begin(std::move(kept));
}

void PageStack::ReadFor(const DrawList& list) {
    static std::vector<int> missing;
    missing.clear();
    for (const DrawItem& item : list.items) {
        if (!item.texture || !item.texture->IsAtlasPage()) continue;
        const int page = NumberOf(*item.texture);
        if (layerOf[static_cast<size_t>(page)] >= 0 || std::ranges::find(missing, page) != missing.end()) continue;
        AtlasPages::StartReading(page);
        missing.push_back(page);
    }
    if (!missing.empty()) MakeRoom(missing.size());
}

int PageStack::LayerOf(const Texture& texture) {
    const int page = NumberOf(texture);
    int layer = layerOf[static_cast<size_t>(page)];
    if (layer < 0) layer = Put(page);
    layers[static_cast<size_t>(layer)].shown = picture;
    return layer;
}

uint32_t PageStack::Handle() { return stack; }
