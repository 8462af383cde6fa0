#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Asset.h"

// A picture in memory that surfaces are covered with. Row 0 is the lowest. Colours are not premultiplied.
class Texture : public Asset {
public:
    enum class Filter : uint8_t { Bilinear, Point };
    enum class Wrap : uint8_t { Clamp, Repeat };

    // A picture file below content/ or made by the build ("alone/effects/flag-cloth.pixels"). None when it is missing.
    static Ref<Texture> Load(const std::string& name);
    // At run time: transparent, without smaller copies. Free it with Discard.
    static Ref<Texture> Make(int width, int height, Filter filter = Filter::Bilinear, Wrap wrap = Wrap::Clamp);
    static Ref<Texture> White();     // one white pixel
    static Ref<Texture> Missing();   // the bright checkerboard
    ~Texture() override;

    int Width() const { return width; }
    int Height() const { return height; }
    Filter filter = Filter::Bilinear;
    Wrap wrap = Wrap::Clamp;
    bool smallerCopies = false;   // for pictures that are drawn much smaller than they are

    Color32 Pixel(int x, int y) const { return Held()[static_cast<size_t>(y * width + x)]; }
    void SetPixel(int x, int y, Color32 color) { Write(x, y, 1, 1, {&color, 1}); }
    void Write(int x, int y, int columns, int rows, std::span<const Color32> colors);   // the lowest row first
    std::span<Color32> Pixels() { return Held(); }   // after writing here, call Changed
    std::span<const Color32> Pixels() const { return Held(); }
    void Changed() { Changed(0, 0, width, height); }
    void Changed(int x, int y, int columns, int rows);

    // --- The renderer's side
    struct Device {                 // what the graphics card holds of it
        uint32_t handle = 0;
        int page = -1;              // its number among the atlas pages
        int shown = 0;              // the last picture with it
        int lowX = 0, lowY = 0, highX = 0, highY = 0;   // changed since it was sent
    };
    Device& OnDevice() const { return device; }
    bool IsAtlasPage() const { return atlasPage; }
    bool FromFile() const { return fromFile; }
    static Ref<Texture> AtlasPage(const std::string& file);   // its pixels go straight to the card
    std::vector<Color32> HandOver() const;   // all pixels; what came from a file is not kept here as well
    static void LetGoUnseen();               // what was read ahead before the last call, and not shown since

private:
    Texture() = default;
    Texture(int width, int height);
    bool ReadOther(const std::string& path) const;
    std::vector<Color32>& Held() const;   // read again if they were let go
    mutable int width = 1, height = 1;
    bool atlasPage = false, fromFile = false;
    mutable std::vector<Color32> pixels;
    mutable Device device;
};
