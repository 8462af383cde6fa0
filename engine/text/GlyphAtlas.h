#pragma once

#include <cstdint>

#include "engine/object/Ref.h"

class Material;
class Texture;
class Typeface;

// Where a glyph lies in the atlas and how it stands on the baseline. Lengths are parts of the font size.
struct AtlasGlyph {
    float left = 0, bottom = 0, width = 0, height = 0;   // width 0: nothing to draw
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;                // v0 is the lower edge
    int page = 0;
};

// All glyphs in use, as distance fields: each pixel's alpha tells how far the outline is. One drawing serves every
// size, from a small phone to a large screen, and carries outlines and glows.
class GlyphAtlas {
public:
    static constexpr int PageSize = 1024;   // pixels
    static constexpr int Em = 56;           // pixels that the font size takes
    static constexpr int Spread = 8;        // pixels from the outline (alpha 128) to alpha 0 outside and 255 inside

    static const AtlasGlyph& Get(const Typeface& face, uint32_t glyph, bool bold);
    static const AtlasGlyph& Solid();   // a filled spot, for lines below and through text
    static const Texture& Page(int number);
    static const Material* PlainMaterial();   // draws them; others build on the shader "Text"
};
