/*
 * Turns glyph outlines into signed distance fields and packs them into texture pages. On the first
 * request for a glyph, Get builds an Outline from HarfBuzz's drawing calls, DrawField measures how
 * far each pixel is from it, and Place writes the result to the last page and notes where it lies,
 * in parts of the font size. The pages and the glyph table are shared statics without a lock, so
 * calls mustn't overlap on several threads.
 */
#include "engine/text/GlyphAtlas.h"

#include <harfbuzz/hb.h>

#include <algorithm>
#include <unordered_map>

#include "engine/math/Vector.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/text/Font.h"

namespace {

struct Edge {
    Vector2 a, b;
};

// A glyph's outline as short straight edges, in atlas pixels.
class Outline {
public:
    // Only the edges with filled ground on just one side. Distances are measured to these, while
    // inside and outside are told from the full list.
    std::vector<Edge> edges;

    Outline(const Typeface& face, uint32_t glyph) : scale(static_cast<float>(GlyphAtlas::Em) / face.unit) {
        // Built once and shared by the outlines; each comes in as data. No close function is set,
        // as HarfBuzz draws the closing line through line_to.
        static hb_draw_funcs_t* const draw = [] {
            hb_draw_funcs_t* made = hb_draw_funcs_create();
            hb_draw_funcs_set_move_to_func(
                made,
                [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x, float y, void*) {
                    static_cast<Outline*>(data)->at = {x, y};
                },
                nullptr, nullptr);
            hb_draw_funcs_set_line_to_func(
                made,
                [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x, float y, void*) {
                    static_cast<Outline*>(data)->LineTo({x, y});
                },
                nullptr, nullptr);
            hb_draw_funcs_set_quadratic_to_func(
                made,
                [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float cx, float cy, float x, float y, void*) {
                    Outline& outline = *static_cast<Outline*>(data);
                    Vector2 from = outline.at, control(cx, cy), to(x, y);
                    // The same curve written as a cubic, its control points two thirds of the way
                    // from the ends to the single one: 0, 3, 6 becomes 0, 2, 4, 6.
                    outline.CurveTo(from + (control - from) * (2 / 3.0f), to + (control - to) * (2 / 3.0f), to);
                },
                nullptr, nullptr);
            hb_draw_funcs_set_cubic_to_func(
                made,
                [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float ax, float ay, float bx, float by, float x,
                   float y, void*) {
                    static_cast<Outline*>(data)->CurveTo({ax, ay}, {bx, by}, {x, y});
                },
                nullptr, nullptr);
            hb_draw_funcs_make_immutable(made);
            return made;
        }();
        hb_font_get_glyph_shape(face.shaper, glyph, draw, this);
        DropHidden();
    }

    // Adds up the edges that cross the height of p to its right, upward ones as 1 and downward
    // ones as -1; 0 means outside.
    int Winding(Vector2 p) const {
        int winding = 0;
        for (const Edge& edge : all) {
            // An end at exactly this height belongs to one side only, so a corner shared by two
            // edges isn't counted twice. Level edges drop out here, before the division by their
            // height.
            if ((edge.a.y <= p.y) == (edge.b.y <= p.y)) continue;
            float x = edge.a.x + (p.y - edge.a.y) / (edge.b.y - edge.a.y) * (edge.b.x - edge.a.x);
            if (x > p.x) winding += edge.a.y <= p.y ? 1 : -1;
        }
        return winding;
    }

    const std::vector<Edge>& All() const { return all; }

private:
    void LineTo(Vector2 to) {
        Vector2 from = at;
        at = to;
        // Pieces of at most 3 pixels, as DropHidden keeps or drops a piece whole: 10 pixels make 4
        // pieces of 2.5. A line of no length still makes one.
        int parts = std::max(1, CeilToInt((to - from).Length() * scale / 3));
        for (int i = 0; i < parts; ++i) {
            Vector2 a = from + (to - from) * (static_cast<float>(i) / static_cast<float>(parts));
            Vector2 b = from + (to - from) * (static_cast<float>(i + 1) / static_cast<float>(parts));
            all.push_back({a * scale, b * scale});
        }
    }
    void CurveTo(Vector2 a, Vector2 b, Vector2 to) {
        Vector2 from = at;
        // The way over the control points is never shorter than the curve, so this errs towards
        // more pieces: 9 pixels give 5.
        float length = ((a - from).Length() + (b - a).Length() + (to - b).Length()) * scale;
        int parts = std::max(2, CeilToInt(length / 2));
        for (int i = 1; i <= parts; ++i) {
            float t = static_cast<float>(i) / static_cast<float>(parts), s = 1 - t;
            LineTo(from * (s * s * s) + a * (3 * s * s * t) + b * (3 * s * t * t) + to * (t * t * t));
        }
        at = to;
    }
    // Where contours overlap, their edges run through filled ground and outline nothing.
    void DropHidden() {
        for (const Edge& edge : all) {
            Vector2 side = (edge.b - edge.a).Normalized().Perpendicular() * 0.05f, middle = (edge.a + edge.b) / 2;
            // Kept if just one of the two points, 0.05 pixels to either side of the middle, is
            // inside.
            if ((Winding(middle + side) != 0) != (Winding(middle - side) != 0)) edges.push_back(edge);
        }
    }

    float scale;
    Vector2 at;
    std::vector<Edge> all;
};

struct Shape {
    int left = 0, bottom = 0, width = 0, height = 0;   // pixels; the origin is the glyph's
    std::vector<uint8_t> pixels;
};

// Fills a box that reaches Spread beyond the outline on each side. Without grow, bytes run from 1
// (Spread or more outside) over 128 (on the edge) to 255 (Spread or more inside). A positive grow
// moves the 128 outward by as many pixels, which makes the glyph bolder.
Shape DrawField(const Outline& outline, float grow) {
    constexpr float Spread = GlyphAtlas::Spread;
    Shape field;
    if (outline.edges.empty()) return field;
    Vector2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
    for (const Edge& edge : outline.edges) {
        low = {std::min({low.x, edge.a.x, edge.b.x}), std::min({low.y, edge.a.y, edge.b.y})};
        high = {std::max({high.x, edge.a.x, edge.b.x}), std::max({high.y, edge.a.y, edge.b.y})};
    }
    field.left = FloorToInt(low.x - Spread);
    field.bottom = FloorToInt(low.y - Spread);
    field.width = CeilToInt(high.x + Spread) - field.left;
    field.height = CeilToInt(high.y + Spread) - field.bottom;

    // The distance to the nearest edge, each edge looking only as far as it matters.
    const float reach = Spread + grow;
    // Starts at the squared reach, beyond which the byte no longer changes. Squares are compared,
    // so each pixel needs just one root at the end.
    std::vector<float> nearest(static_cast<size_t>(field.width * field.height), reach * reach);
    auto columns = [&](float from, float to) {
        return std::pair(std::max(0, FloorToInt(from - reach) - field.left),
                         std::min(field.width, CeilToInt(to + reach) - field.left));
    };
    for (const Edge& edge : outline.edges) {
        Vector2 way = edge.b - edge.a;
        // Keeps an edge of no length from dividing by zero.
        float lengthSquared = std::max(way.LengthSquared(), 1e-8f);
        auto [firstX, endX] = columns(std::min(edge.a.x, edge.b.x), std::max(edge.a.x, edge.b.x));
        int firstY = std::max(0, FloorToInt(std::min(edge.a.y, edge.b.y) - reach) - field.bottom);
        int endY = std::min(field.height, CeilToInt(std::max(edge.a.y, edge.b.y) + reach) - field.bottom);
        for (int y = firstY; y < endY; ++y) {
            float* row = &nearest[static_cast<size_t>(y * field.width)];
            for (int x = firstX; x < endX; ++x) {
                Vector2 p =
                    Vector2(static_cast<float>(x + field.left) + 0.5f, static_cast<float>(y + field.bottom) + 0.5f) -
                    edge.a;
                // The way from the edge's nearest point to the pixel's centre. With way (10, 0)
                // and p (3, 4) the share is 0.3 and off is (0, 4); beyond the ends the clamp picks
                // the end point.
                Vector2 off = p - way * Clamp01(Dot(p, way) / lengthSquared);
                row[x] = std::min(row[x], off.LengthSquared());
            }
        }
    }

    // Inside or outside, row by row.
    field.pixels.resize(nearest.size());
    // Each row is swept from the left, adding up the crossings passed so far. Crossings at 2.2
    // (+1) and 5.7 (-1) put the pixels with centres 2.5 to 5.5 inside. Hidden edges have to take
    // part, or the sum would be wrong.
    std::vector<std::pair<float, int>> crossings;
    for (int y = 0; y < field.height; ++y) {
        float middle = static_cast<float>(y + field.bottom) + 0.5f;
        crossings.clear();
        for (const Edge& edge : outline.All()) {
            if ((edge.a.y <= middle) == (edge.b.y <= middle)) continue;
            crossings.emplace_back(edge.a.x + (middle - edge.a.y) / (edge.b.y - edge.a.y) * (edge.b.x - edge.a.x),
                                   edge.a.y <= middle ? 1 : -1);
        }
        std::sort(crossings.begin(), crossings.end());
        size_t next = 0;
        int winding = 0;
        for (int x = 0; x < field.width; ++x) {
            float here = static_cast<float>(x + field.left) + 0.5f;
            for (; next < crossings.size() && crossings[next].first <= here; ++next) winding += crossings[next].second;
            size_t at = static_cast<size_t>(y * field.width + x);
            float distance = std::sqrt(nearest[at]);
            float inside = (winding ? distance : -distance) + grow;
            field.pixels[at] = static_cast<uint8_t>(Clamp(128 + inside / Spread * 127, 0.0f, 255.0f));
        }
    }
    return field;
}

// Fields are set in rows from the bottom; a full page is followed by a new one.
struct Page {
    Ref<Texture> texture;
    int x = 0, y = 0, rowHeight = 0;
};
// AtlasGlyph::page is an index into this, so pages are added at the end and stay where they are.
std::vector<Page> pages;

// The field has to fit on an empty page, since a new one is taken without asking again.
AtlasGlyph Place(const Shape& field) {
    constexpr int Size = GlyphAtlas::PageSize, Gap = 1;
    // Also starts a new row when the current one is full, so it changes the page it is asked
    // about.
    auto fits = [&](Page& page) {
        if (page.x + field.width + Gap > Size) {
            page.x = 0;
            page.y += page.rowHeight + Gap;
            page.rowHeight = 0;
        }
        return page.y + field.height <= Size;
    };
    if (pages.empty() || !fits(pages.back())) pages.push_back({Texture::Make(Size, Size)});

    Page& page = pages.back();
    std::vector<Color32> pixels;
    for (uint8_t value : field.pixels) pixels.emplace_back(255, 255, 255, value);
    page.texture->Write(page.x, page.y, field.width, field.height, pixels);

    constexpr float Em = GlyphAtlas::Em;
    AtlasGlyph placed;
    placed.left = static_cast<float>(field.left) / Em;
    placed.bottom = static_cast<float>(field.bottom) / Em;
    placed.width = static_cast<float>(field.width) / Em;
    placed.height = static_cast<float>(field.height) / Em;
    placed.u0 = static_cast<float>(page.x) / Size;
    placed.v0 = static_cast<float>(page.y) / Size;
    placed.u1 = static_cast<float>(page.x + field.width) / Size;
    placed.v1 = static_cast<float>(page.y + field.height) / Size;
    placed.page = static_cast<int>(pages.size()) - 1;
    page.x += field.width + Gap;
    page.rowHeight = std::max(page.rowHeight, field.height);
    return placed;
}

}

const Texture& GlyphAtlas::Page(int number) { return *pages[static_cast<size_t>(number)].texture; }

// The reference stays good: entries are never removed, and growing the table doesn't move them. A
// glyph without an outline, such as a space, gets an entry too, so it isn't worked out again.
const AtlasGlyph& GlyphAtlas::Get(const Typeface& face, uint32_t glyph, bool bold) {
    static std::unordered_map<uint64_t, AtlasGlyph> glyphs;
    // The glyph takes bits 0 to 31, bold bit 32, the face's number those above: face 2, bold,
    // glyph 5 gives 5 * 2^32 + 5.
    uint64_t key = static_cast<uint64_t>(face.number) << 33 | static_cast<uint64_t>(bold) << 32 | glyph;
    auto [at, added] = glyphs.try_emplace(key);
    if (added) {
        Shape field = DrawField(Outline(face, glyph), bold ? Em / 45.0f : 0);
        if (field.width > 0) at->second = Place(field);
    }
    return at->second;
}

const AtlasGlyph& GlyphAtlas::Solid() {
    static const AtlasGlyph solid = [] {
        // Lands on whichever page is in use at the first call. Of its 4 by 4 pixels, the middle 2
        // by 2 remain once a pixel is cut off on each side.
        AtlasGlyph placed = Place({0, 0, 4, 4, std::vector<uint8_t>(16, 255)});
        // Its middle only, so that nothing beside it bleeds in.
        float pixel = 1.0f / PageSize;
        placed.u0 += pixel, placed.v0 += pixel, placed.u1 -= pixel, placed.v1 -= pixel;
        return placed;
    }();
    return solid;
}

const Material* GlyphAtlas::PlainMaterial() {
    static const Ref<Material> material = Material::Make(Shader::Load("Text"));
    return material.get();
}
