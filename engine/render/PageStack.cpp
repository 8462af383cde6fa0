#include "engine/render/PageStack.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/render/AtlasPages.h"
#include "engine/render/DrawList.h"
#include "engine/render/Texture.h"

namespace {

struct Layer {
    int page = -1;         // -1: free
    int shown = 0;         // the last picture with it
};

constexpr int MoreAtOnce = 2;
constexpr int LongUnseen = 1200, LookEvery = 600;   // pictures

std::vector<Layer> layers;
std::vector<int> layerOf;                   // by page; -1: not on the card
uint32_t stack = 0, copier = 0;
int picture = 0;

// Moves these layers, in their order, into a stack with as many free ones above them.
void Restack(const std::vector<Layer>& kept, size_t free) {
    const uint32_t old = stack;
    const int size = static_cast<int>(kept.size() + free);
    glGenTextures(1, &stack);
    glBindTexture(GL_TEXTURE_2D_ARRAY, stack);
    for (int level = 0; level < AtlasPages::Levels; ++level) {
        const int side = AtlasPages::Size >> level;
        glTexImage3D(GL_TEXTURE_2D_ARRAY, level, GL_RGBA8, side, side, std::max(size, 1), 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, AtlasPages::Levels - 1);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);

    int readFrom = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &readFrom);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, copier);
    for (int to = 0; to < static_cast<int>(kept.size()); ++to) {
        const int from = layerOf[static_cast<size_t>(kept[static_cast<size_t>(to)].page)];
        for (int level = 0; level < AtlasPages::Levels; ++level) {
            const int side = AtlasPages::Size >> level;
            glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, old, level, from);
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, to, 0, 0, side, side);
        }
    }
    glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, 0, 0, 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<uint32_t>(readFrom));
    if (old) glDeleteTextures(1, &old);

    std::ranges::fill(layerOf, -1);
    layers = kept;
    layers.resize(kept.size() + free);
    for (size_t i = 0; i < kept.size(); ++i) layerOf[static_cast<size_t>(kept[i].page)] = static_cast<int>(i);
}

// Layers in use stay where they are: what is about to be drawn counts on that.
int Put(int page) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, stack);
    auto free = std::ranges::find(layers, -1, &Layer::page);
    if (free == layers.end()) {
        const size_t used = layers.size();
        Restack(std::vector<Layer>(layers), MoreAtOnce);
        free = layers.begin() + static_cast<ptrdiff_t>(used);
    }
    const int layer = static_cast<int>(free - layers.begin());
    free->page = page;
    layerOf[static_cast<size_t>(page)] = layer;
    if (std::unique_ptr<AtlasPages::Page> read = AtlasPages::Take(page)) {
        for (int level = 0; level < AtlasPages::Levels; ++level) {
            const int side = AtlasPages::Size >> level;
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, layer, side, side, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                            read->levels[static_cast<size_t>(level)].data());
        }
    }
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
    Restack({}, 2 * MoreAtOnce);
}

void PageStack::BeginPicture() {
    if (++picture % LookEvery) return;
    std::vector<Layer> kept;
    for (const Layer& layer : layers) {
        if (layer.page >= 0 && picture - layer.shown < LongUnseen) kept.push_back(layer);
    }
    if (kept.size() + MoreAtOnce > layers.size()) return;
    glActiveTexture(GL_TEXTURE0);
    Restack(kept, 0);
}

void PageStack::ReadFor(const DrawList& list) {
    for (const DrawItem& item : list.items) {
        if (!item.texture || !item.texture->IsAtlasPage()) continue;
        const int page = NumberOf(*item.texture);
        if (layerOf[static_cast<size_t>(page)] < 0) AtlasPages::StartReading(page);
    }
}

int PageStack::LayerOf(const Texture& texture) {
    const int page = NumberOf(texture);
    int layer = layerOf[static_cast<size_t>(page)];
    if (layer < 0) layer = Put(page);
    layers[static_cast<size_t>(layer)].shown = picture;
    return layer;
}

uint32_t PageStack::Handle() { return stack; }
