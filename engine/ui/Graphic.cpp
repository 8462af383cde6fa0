/*
 * Collects the triangles of interface elements and decides when they have to be collected again.
 * GraphicMesh appends corners and triangles and cuts them into parts, one for each run of the same
 * texture and material, in drawing order. A Graphic keeps its mesh between calls: a setter either
 * marks it changed, so that the next Mesh() calls Build, or only asks the rectangle to redraw. The
 * tint stays out of the mesh, so fading it builds nothing.
 */
#include "engine/ui/Graphic.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"
#include "engine/time/Time.h"
#include "engine/ui/Layout.h"

// What a letter's corners say to the shader "Text" by `extra.x`.
enum class LetterLayer { Below, Face };

DESCRIBE(Graphic, color, pointerTarget, material)

void GraphicMesh::Use(const Texture* texture, const Material* material) {
    if (!parts.empty() && parts.back().texture == texture && parts.back().material == material) return;
    // The part starts at the present end of `triangles`, so Use has to come before the triangles
    // it is meant for.
    parts.push_back({texture, material, static_cast<uint32_t>(triangles.size())});
}

uint32_t GraphicMesh::Corner(Vector2 position, Vector2 uv, Color32 color) {
    if (parts.empty()) Use(nullptr);
    vertices.push_back({position, uv, color, {}});
    return static_cast<uint32_t>(vertices.size()) - 1;
}

void GraphicMesh::Quad(Rect area, float u0, float v0, float u1, float v1, Color32 color) {
    uint32_t a = Corner(area.Min(), {u0, v0}, color), b = Corner({area.x, area.y + area.height}, {u0, v1}, color);
    uint32_t c = Corner(area.Max(), {u1, v1}, color), d = Corner({area.x + area.width, area.y}, {u1, v0}, color);
    triangles.insert(triangles.end(), {a, b, c, c, d, a});
}

void GraphicMesh::Text(const TextLayout& layout, Color color, int visible, const Material* material) {
    static std::vector<TextQuad> quads;
    quads.clear();
    // The clock starts over every 1000 seconds: a float that grew for hours would lose the small
    // steps that smooth movement needs.
    layout.Draw(quads, color, visible, static_cast<float>(std::fmod(Time::RealNow(), 1000)));
    if (!material) material = layout.GetFont()->material.get();
    const Material* plain = GlyphAtlas::PlainMaterial();
    auto letters = [&](LetterLayer layer) {
        for (const TextQuad& quad : quads) {
            const bool isLine = quad.low == quad.high;   // below or through the text
            // Pictures have a negative page and wait for the last loop; lines get no outline and
            // come with the faces.
            if (quad.page < 0 || (isLine && layer == LetterLayer::Below)) continue;
            Use(&GlyphAtlas::Page(quad.page), material ? material : plain);
            const auto first = vertices.size();
            Quad(quad.area, quad.u0, quad.v0, quad.u1, quad.v1, quad.color);
            for (size_t corner = first; corner < vertices.size(); ++corner) {
                // Corners at v0 get `low`, the others `high`. The exact comparison holds because
                // Quad passes v0 on unchanged.
                vertices[corner].extra = {static_cast<float>(layer), vertices[corner].uv.y == quad.v0 ? quad.low : quad.high};
            }
        }
    };
    // All outlines and shadows first, so that no letter bites into the one before it.
    if (material) letters(LetterLayer::Below);
    letters(LetterLayer::Face);
    for (const TextQuad& quad : quads) {
        if (quad.page >= 0) continue;
        Vertex corners[4];
        SpriteShape::Simple(*quad.picture, quad.area, corners);
        // Pictures take the plain material even where the letters have their own.
        Use(quad.picture->texture.get());
        auto first = static_cast<uint32_t>(vertices.size());
        for (const Vertex& corner : corners) Corner(corner.position, corner.uv, quad.color);
        for (uint32_t corner : SpriteShape::QuadTriangles) triangles.push_back(first + corner);
    }
}

void GraphicMesh::Clear() {
    vertices.clear();
    triangles.clear();
    parts.clear();
}

RectTransform& Graphic::Rectangle() const { return *RectTransform::Of(*object); }

void Graphic::Changed() {
    changed = true;
    if (RectTransform* rect = RectTransform::Of(*object)) rect->Redraw();
}

void Graphic::SetColor(Color value) {
    if (color == value) return;
    color = value;
    // Corners that Build has coloured still hold the old colour; without them a redraw is enough.
    if (colorInMesh) return Changed();
    if (RectTransform* rect = RectTransform::Of(*object)) rect->Redraw();
}

void Graphic::SetMaterial(Ref<Material> value) {
    if (material == value) return;
    material = value;
    Changed();
}

void Graphic::SetTint(Color value) {
    // Counted even if the tint stays the same, so that a running fade stops here and does not
    // overwrite it.
    ++fades;
    if (tint == value) return;
    tint = value;
    if (RectTransform* rect = RectTransform::Of(*object)) rect->Redraw();
}

void Graphic::FadeTint(Color value, float seconds) {
    if (seconds <= 0 || !ActiveAndEnabled()) return SetTint(value);
    int number = ++fades;
    Tweens::To(
        this, [this] { return tint; },
        [this, number](Color now) {
            // A later SetTint or FadeTint has raised `fades`. Of two fades numbered 1 and 2, the
            // first may still run but writes nothing.
            if (number != fades) return;
            tint = now;
            if (RectTransform* rect = RectTransform::Of(*object)) rect->Redraw();
        },
        value, seconds)
        .SetRealTime();
}

const GraphicMesh& Graphic::Mesh(float pixelsPerUnit) {
    Rect area = Rectangle().GetRect();
    if (changed || !(builtArea == area) || builtPixels != pixelsPerUnit) {
        mesh.Clear();
        // Cleared before Build, so that a Changed() made while building is kept and the next call
        // builds again.
        changed = false;
        builtArea = area;
        builtPixels = pixelsPerUnit;
        Build(mesh, area, pixelsPerUnit);
    }
    return mesh;
}

void Graphic::OnEnable() { Changed(); }
void Graphic::OnDisable() { Changed(); }
