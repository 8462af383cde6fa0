/*
 * Turns a sprite, or a plain area without one, into the triangles of one interface element, and
 * tells layout how large the sprite would like to be. The setters store values and report the
 * change, but make no geometry. Build makes it from those values: it picks texture and material,
 * fits the area to the sprite's proportions if asked, then takes the path of the mode.
 */
#include "engine/ui/Picture.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"

DESCRIBE_ENUM(Picture::Mode, Simple, Sliced, Tiled, Filled)
DESCRIBE_ENUM(Picture::Fill, Horizontal, Vertical, Radial)
DESCRIBE_FROM(Picture, Graphic, sprite, mode, fill, fillFromEnd, keepsAspect, fillAmount, borderScale)

namespace {

constexpr float UnitsPerWorldUnit = 100;   // of pictures, when they lie on a canvas

}

void Picture::SetSprite(Ref<Sprite> value) {
    if (sprite == value) return;
    sprite = value;
    // Wants takes the preferred size from the sprite, so whatever arranges this element has to
    // hear of a new one.
    Layout::MarkParent(Rectangle());
    Changed();
}

void Picture::SetMode(Mode value) {
    if (mode == value) return;
    mode = value;
    Changed();
}

void Picture::SetBorderScale(float factor) {
    if (borderScale == factor) return;
    borderScale = factor;
    Changed();
}

void Picture::SetKeepsAspect(bool on) {
    if (keepsAspect == on) return;
    keepsAspect = on;
    Changed();
}

void Picture::SetFillAmount(float part) {
    // Clamped before the comparison, so 1.5 on a full picture counts as no change.
    part = Clamp01(part);
    if (fillAmount == part) return;
    fillAmount = part;
    Changed();
}

void Picture::SetFill(Fill kind, bool fromEnd) {
    mode = Mode::Filled;
    fill = kind;
    fillFromEnd = fromEnd;
    Changed();
}

Vector2 Picture::NativeSize() const { return sprite ? sprite->Size() * UnitsPerWorldUnit : Vector2(); }
void Picture::SetNativeSize() {
    if (sprite) Rectangle().SetSize(NativeSize());
}

Wanted Picture::Wants(Axis axis) {
    if (!sprite) return {};
    if (mode == Mode::Sliced) {   // no smaller than its borders
        const Sprite::Borders& b = sprite->borders;
        // Canvas units per border pixel. With 100 pixels per unit and a border scale of 2 it is
        // 0.5, so borders of 10 and 10 ask for 10 units together.
        float unit = UnitsPerWorldUnit / sprite->pixelsPerUnit / borderScale;
        return {-1, (axis == Axis::X ? b.left + b.right : b.bottom + b.top) * unit, -1};
    }
    Vector2 size = NativeSize();
    return {-1, axis == Axis::X ? size.x : size.y, -1};
}

void Picture::Build(GraphicMesh& mesh, Rect area, float) {
    const Sprite* picture = sprite.get();
    mesh.Use(picture ? picture->texture.get() : nullptr, material.get());
    // Both heights are divisors below. The area shrinks around its centre: a square sprite in 200
    // by 100 compares 1 with 2 and gets 100 by 100.
    if (picture && keepsAspect && picture->Size().y > 0 && area.height > 0) {
        float wanted = picture->Size().x / picture->Size().y, now = area.width / area.height;
        Vector2 size =
            now > wanted ? Vector2(area.height * wanted, area.height) : Vector2(area.width, area.width / wanted);
        area = Rect::FromCorners(area.Center() - size / 2, area.Center() + size / 2);
    }
    if (mode == Mode::Filled) {
        // Corners of the whole picture; the fill cuts it.
        Vertex corners[4]{
            {{area.x, area.y, 0}, {0, 0}}, {}, {{area.x + area.width, area.y + area.height, 0}, {1, 1}}, {}};
        // Only the opposite corners 0 and 2 are read afterwards; without a sprite they keep the
        // full area and texture range.
        if (picture) SpriteShape::Simple(*picture, area, corners);
        Rect shown = Rect::FromCorners(corners[0].position, corners[2].position),
             uv = Rect::FromCorners(corners[0].uv, corners[2].uv);
        if (fillAmount <= 0) return;
        if (fill == Fill::Radial) return BuildRadial(mesh, shown, uv);
        Vector2 low(0, 0), high(1, 1);
        // One edge moves: horizontal from the end at 0.25 sets low.x to 0.75, which leaves the
        // right quarter. Position and texture are cut by the same parts, so the image isn't
        // squeezed.
        float& end =
            fillFromEnd ? (fill == Fill::Horizontal ? low.x : low.y) : (fill == Fill::Horizontal ? high.x : high.y);
        end = fillFromEnd ? 1 - fillAmount : fillAmount;
        Vector2 u = uv.Min() + uv.Size() * low, v = uv.Min() + uv.Size() * high;
        mesh.Quad(Rect::FromCorners(shown.Min() + shown.Size() * low, shown.Min() + shown.Size() * high), u.x, u.y, v.x,
                  v.y);
        return;
    }
    if (!picture) return mesh.Quad(area, 0, 0, 1, 1);
    const Sprite::Borders& b = picture->borders;
    bool bordered = b.left > 0 || b.right > 0 || b.top > 0 || b.bottom > 0;
    float unit = UnitsPerWorldUnit / picture->pixelsPerUnit / borderScale;
    // Sliced without any border above zero ends in the simple quad below.
    if (mode == Mode::Sliced && bordered) {
        SpriteShape::Sliced(*picture, area, mesh.vertices, mesh.triangles, unit);
    } else if (mode == Mode::Tiled) {
        SpriteShape::Tiled(*picture, area, mesh.vertices, mesh.triangles, unit);
    } else {
        mesh.vertices.resize(4);
        SpriteShape::Simple(*picture, area, mesh.vertices.data());
        mesh.triangles.assign(std::begin(SpriteShape::QuadTriangles), std::end(SpriteShape::QuadTriangles));
    }
}

// A fan from the middle: up, then clockwise, through the corners.
void Picture::BuildRadial(GraphicMesh& mesh, Rect area, Rect uv) const {
    auto corner = [&](Vector2 part) {
        return mesh.Corner(area.Min() + area.Size() * part, uv.Min() + uv.Size() * part);
    };
    // Where the ray at a part of the full turn leaves the unit square.
    auto edge = [&](float turn) {
        // Turn 0 points up, 0.25 to the right. Dividing by the larger component takes the ray to
        // the square's edge: at 0.125 both are about 0.71, which gives the corner (1, 1).
        Vector2 way(std::sin(turn * 2 * Pi) * (fillFromEnd ? -1.0f : 1.0f), std::cos(turn * 2 * Pi));
        return Vector2(0.5f, 0.5f) + way * (0.5f / std::max(std::fabs(way.x), std::fabs(way.y)));
    };
    uint32_t middle = corner({0.5f, 0.5f}), last = corner(edge(0));
    // The stops are the square's corners and the full turn, each cut to the fill amount. At 0.5
    // the fan goes through 0.125, 0.375 and 0.5: three triangles.
    for (float turn : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
        uint32_t next = corner(edge(std::min(turn, fillAmount)));
        mesh.Triangle(middle, last, next);
        last = next;
        if (turn >= fillAmount) return;
    }
}
