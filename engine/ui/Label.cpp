#include "engine/ui/Label.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextPictures.h"
#include "engine/time/Time.h"

DESCRIBE_FROM(Label, Graphic, text, font, pictures, fontSize, smallestSize, alignment, bold, upperCase, richText, wrap,
              ellipsis, characterSpacing, lineSpacing, margins)

Label::Label() {
    colorInMesh = true;
    pointerTarget = false;
}

void Label::TextChanged(bool sizeToo) {
    Changed();
    if (sizeToo) Layout::MarkParent(Rectangle());
}

Wanted Label::Wants(Axis axis) {
    if (axis == Axis::X) return {0, PreferredWidth(), -1};
    return {0, PreferredHeight(Rectangle().Size().x), -1};
}

void Label::Build(GraphicMesh& mesh, Rect area, float) {
    static std::vector<TextQuad> quads;
    quads.clear();
    TextLayout& layout = Arranged(area);
    layout.Draw(quads, color, VisibleCharacters(), static_cast<float>(std::fmod(Time::RealNow(), 1000)));
    const Material* drawn = material ? material.get() : GlyphAtlas::PlainMaterial();
    for (const TextQuad& quad : quads) {
        if (quad.page >= 0) {
            mesh.Use(&GlyphAtlas::Page(quad.page), drawn);
            mesh.Quad(quad.area, quad.u0, quad.v0, quad.u1, quad.v1, quad.color);
            continue;
        }
        Vertex corners[4];
        SpriteShape::Simple(*quad.picture, quad.area, corners);
        mesh.Use(quad.picture->texture.get());
        uint32_t first = 0;
        for (int i = 0; i < 4; ++i) {
            uint32_t index = mesh.Corner(corners[i].position, corners[i].uv, quad.color);
            if (i == 0) first = index;
        }
        for (uint32_t corner : SpriteShape::QuadTriangles) mesh.triangles.push_back(first + corner);
    }
    if (layout.Moves())
        Tweens::Wait(0, [this] { Changed(); }).SetTarget(this).SetRealTime();   // again in the next frame
}

Rect Label::CaretAt(int character) { return Arranged(Rectangle().GetRect()).CaretAt(character); }
int Label::CharacterAt(Vector2 local) { return Arranged(Rectangle().GetRect()).CharacterAt(local); }
std::vector<Rect> Label::AreasOf(int from, int to) { return Arranged(Rectangle().GetRect()).AreasOf(from, to); }

int Label::LinkAt(Vector2 screen) {
    Vector2 local;
    return Rectangle().ScreenToLocal(screen, local) ? Arranged(Rectangle().GetRect()).LinkAt(local) : -1;
}

const std::string& Label::LinkId(int link) { return Shaped().Links().at(static_cast<size_t>(link)); }
