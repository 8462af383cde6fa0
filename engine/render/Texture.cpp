/*
 * Keeps pictures by name and reads their pixels as late as it can. For a packed file, Load takes
 * in the size; Held fetches the pixels on first use, from a read already under way in `coming` or
 * from the disk. HandOver moves a file picture's pixels out, and a later Held reads them afresh.
 * Writes go through Held too and widen the changed rectangle in `device`.
 */
#include "engine/render/Texture.h"

#include <SDL_image.h>

#include <algorithm>
#include <future>
#include <map>
#include <utility>

#include "engine/data/Content.h"
#include "engine/data/Log.h"
#include "engine/render/AtlasPages.h"
#include "engine/render/PackedPicture.h"
#include "engine/render/Painter.h"
#include "engine/render/Sprite.h"

namespace {

// Shared by Load and AtlasPage. A failed Load leaves an empty entry behind, which the next call
// for that name takes as unknown and tries again.
std::map<std::string, Ref<Texture>> loaded;

// Large pictures are read side by side before they are shown.
struct Coming {
    // Comes from std::async, so erasing an entry whose read is still running waits for that read
    // to end.
    std::future<std::vector<Color32>> pixels;
    bool waited = false;   // since the last look for unseen ones
};
// The key is a bare address: the destructor has to take its entry out, or a new texture at the
// same place would receive foreign pixels.
std::map<const Texture*, Coming> coming;

// An empty result stands for failure; Held notices it by the wrong size. It touches nothing but
// its own locals, as it may run on another thread.
std::vector<Color32> ReadPacked(const std::string& path) {
    PackedPicture packed;
    return packed.Read(path) ? std::move(packed.pixels) : std::vector<Color32>();
}

}

// Sizes below 1 are raised to 1, so Make(0, 5) gives 1 x 5. `this->` matters: the bare names would
// be the parameters, before raising.
Texture::Texture(int width, int height)
    : width(std::max(width, 1)), height(std::max(height, 1)), pixels(static_cast<size_t>(this->width) * static_cast<size_t>(this->height), Color32(0, 0, 0, 0)) {
    Changed();
}

Texture::~Texture() {
    if (fromFile) coming.erase(this);
    Painter::Forget(device);
}

Ref<Texture> Texture::Make(int width, int height, Filter filter, Wrap wrap) {
    auto* texture = new Texture(width, height);
    texture->filter = filter;
    texture->wrap = wrap;
    return texture;
}

// `known` refers into a std::map, where later insertions don't move it, so it can be filled at the
// end.
Ref<Texture> Texture::Load(const std::string& name) {
    Ref<Texture>& known = loaded[name];
    if (known) return known;
    std::string path = Content::FullPath(name);
    if (path.empty()) return nullptr;
    auto* texture = new Texture;
    texture->name = name;
    texture->smallerCopies = texture->fromFile = true;
    constexpr std::string_view Alone = "alone/";   // a picture with a file of its own
    // "alone/effects/flag-cloth.pixels" asks Sprite::Repeats about "effects/flag-cloth".
    if (name.starts_with(Alone) && Sprite::Repeats(name.substr(Alone.size(), name.rfind('.') - Alone.size()))) texture->wrap = Wrap::Repeat;
    // What the build packed is read when it is shown; a player sees it soon.
    const bool packed = path.ends_with(PackedPicture::Ending);
    // A packed picture gives its size alone here; another kind is decoded at once, which sets size
    // and pixels together.
    if (!(packed ? PackedPicture::ReadSize(path, texture->width, texture->height) : texture->ReadOther(path))) {
        Log::Error("The picture " + path + " cannot be read");
        delete texture;
        return nullptr;
    }
    // 262144 pixels: 512 x 512 is not read ahead, 1024 x 512 is.
    constexpr int Large = 1 << 18;   // pixels; smaller ones take less than 1 ms when they are shown, and many never are
    if (packed && Painter::Ready() && texture->width * texture->height > Large) coming[texture] = {std::async(std::launch::async, ReadPacked, path)};
    // Must follow the reading, since it marks the whole width and height.
    texture->Changed();
    known = texture;
    return known;
}

// Any kind of picture file that the build didn't pack.
bool Texture::ReadOther(const std::string& path) const {
    SDL_Surface* raw = IMG_Load(path.c_str());
    SDL_Surface* image = raw ? SDL_ConvertSurfaceFormat(raw, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    // Freeing null does nothing, so this also covers a picture that didn't load.
    SDL_FreeSurface(raw);
    if (!image) return false;
    width = image->w;
    height = image->h;
    pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height));
    for (int y = 0; y < height; ++y) {
        // Rows are copied singly because `pitch` may be wider than the pixels, and because SDL has
        // the top row first: in a height of 4, its row 0 becomes row 3 here.
        const auto* row = reinterpret_cast<const Color32*>(static_cast<const uint8_t*>(image->pixels) + y * image->pitch);
        std::copy(row, row + width, pixels.begin() + static_cast<ptrdiff_t>(height - 1 - y) * width);
    }
    SDL_FreeSurface(image);
    return true;
}

std::vector<Color32>& Texture::Held() const {
    if (!pixels.empty() || !fromFile) return pixels;
    const std::string path = Content::FullPath(name);
    if (!path.ends_with(PackedPicture::Ending)) {
        ReadOther(path);
    } else if (const auto found = coming.find(this); found != coming.end()) {
        // Waits if the read is still under way.
        pixels = found->second.pixels.get();
        coming.erase(found);
    } else {
        pixels = ReadPacked(path);
    }
    const size_t size = static_cast<size_t>(width) * static_cast<size_t>(height);
    // Catches failed reads and packed data that doesn't match the size. The transparent filling
    // also keeps the next call from reading and logging again.
    if (pixels.size() != size) {
        Log::Error("The picture " + path + " cannot be read");
        pixels.assign(size, Color32(0, 0, 0, 0));
    }
    return pixels;
}

void Texture::LetGoUnseen() {
    for (auto one = coming.begin(); one != coming.end();) {
        // The first call after a read began only marks it; the second drops it. Held then reads
        // the file itself when the picture is needed after all.
        one = std::exchange(one->second.waited, true) ? coming.erase(one) : std::next(one);
    }
}

std::vector<Color32> Texture::HandOver() const {
    std::vector<Color32>& held = Held();
    // The exchange leaves `pixels` empty, which is Held's sign to read again. A texture made at
    // run time has no file to return to, so it gives a copy.
    return fromFile ? std::exchange(held, {}) : held;
}

// `fromFile` stays false and `pixels` empty, so Held has nothing to give for a page; don't ask one
// for its pixels.
Ref<Texture> Texture::AtlasPage(const std::string& file) {
    Ref<Texture>& known = loaded[file];
    if (known) return known;
    auto* texture = new Texture;
    texture->name = file;
    texture->width = texture->height = AtlasPages::Size;
    texture->atlasPage = true;
    return known = texture;
}

Ref<Texture> Texture::White() {
    static Ref<Texture> white;
    if (!white) {
        white = Make(1, 1);
        white->name = "white";
        white->SetPixel(0, 0, Color32());
    }
    return white;
}

Ref<Texture> Texture::Missing() {
    static Ref<Texture> missing;
    if (!missing) {
        missing = Make(8, 8, Filter::Point, Wrap::Repeat);
        missing->name = "missing";
        for (int i = 0; i < 64; ++i) missing->SetPixel(i % 8, i / 8, (i % 8 + i / 8) % 2 ? Color32(255, 0, 255) : Color32(255, 255, 0));
    }
    return missing;
}

void Texture::Write(int x, int y, int columns, int rows, std::span<const Color32> colors) {
    // The whole write is refused, not cut to fit: at a width of 8, x = 6 takes 2 columns but not
    // 3. More colours than needed are fine.
    if (x < 0 || y < 0 || x + columns > width || y + rows > height || colors.size() < static_cast<size_t>(columns) * static_cast<size_t>(rows)) {
        Log::Error("Writing outside a texture of " + std::to_string(width) + " x " + std::to_string(height), this);
        return;
    }
    for (int row = 0; row < rows; ++row) {
        std::copy_n(colors.begin() + static_cast<ptrdiff_t>(row) * columns, columns, Held().begin() + static_cast<ptrdiff_t>(y + row) * width + x);
    }
    Changed(x, y, columns, rows);
}

void Texture::Changed(int x, int y, int columns, int rows) {
    // The high edges are exclusive, so high <= low means nothing is waiting. Otherwise the result
    // spans both areas: 2 x 2 at (0, 0) and one pixel at (5, 5) give 0 to 6 both ways.
    bool clean = device.highX <= device.lowX;
    device.lowX = clean ? x : std::min(device.lowX, x);
    device.lowY = clean ? y : std::min(device.lowY, y);
    device.highX = clean ? x + columns : std::max(device.highX, x + columns);
    device.highY = clean ? y + rows : std::max(device.highY, y + rows);
}
