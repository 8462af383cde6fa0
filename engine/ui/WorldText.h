#pragma once

#include "engine/render/Renderer.h"
#include "engine/text/TextBody.h"
#include "engine/ui/Graphic.h"

// A text in the world, sorted among sprites by layer and order. Ten units of the font size are one world unit.
class WorldText : public Renderer, public TextBody {
public:
    WorldText() { lit = false; }

    Color GetColor() const { return color; }
    void SetColor(Color value);
    Vector2 Box() const { return box; }   // world units around the object's position, in which the text is set
    void SetBox(Vector2 size);

    // In world units, unlike the font size and the margins.
    Vector2 PreferredSize(float width = Infinity) { return TextBody::PreferredSize(width / UnitsPerPoint) * UnitsPerPoint; }
    float PreferredWidth() { return PreferredSize().x; }
    float PreferredHeight(float width) { return PreferredSize(width).y; }

    Bounds LocalBounds() override { return {{}, Vector3(box.x, box.y, 0)}; }
    void Draw(DrawList& list) override;

protected:
    void TextChanged(bool) override { changed = true; }

private:
    static constexpr float UnitsPerPoint = 0.1f;
    Color color;
    Vector2 box{4, 1};
    bool changed = true;
    GraphicMesh mesh;
};
