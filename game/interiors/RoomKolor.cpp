/*
 * Finds a template's parts by tag, lists them and gives each its colour, derived from one of two
 * base colours. The lists are rebuilt on each run, so Inicialize can be repeated after a colour or
 * a part has changed.
 */
#include "game/interiors/RoomKolor.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(RoomKolor, KolorWalls, KolorWnetrze, Inicialize)

static Color Lighter(Color color, float by) { return {color.r + by, color.g + by, color.b + by, color.a}; }

void RoomKolor::Inicialize() {
    // The member pointer lets one routine colour both sprites and effects, whose colour fields
    // have different names.
    auto paint = [this]<class Part>(std::vector<Ref<Part>>& parts, const char* tag, Color Part::* own, Color color) {
        parts.clear();
        for (const Ref<Part>& part : object->GetAllBelow<Part>()) {
            if (part->object->tag != tag) continue;
            parts.push_back(part);
            (*part).*own = color;
        }
    };
    paint(Walls, "Walls", &SpriteRenderer::color, KolorWalls);
    // The shift applies equally to red, green and blue, and alpha stays: 0.5 becomes 0.95 here and
    // 0.1 for the sides.
    paint(WallsBlik, "WallsBlik", &SpriteRenderer::color, Lighter(KolorWalls, 0.45f));
    paint(WallsBok, "WallsBok", &SpriteRenderer::color, Lighter(KolorWalls, -0.4f));
    paint(Wnetrze, "Wnetrze", &SpriteRenderer::color, KolorWnetrze);
    paint(WnetrzeBok, "WnetrzeBok", &SpriteRenderer::color, Lighter(KolorWnetrze, -0.08f));
    paint(EfektRozwWnetrze, "Wnetrze_EfektRozw", &EfektRozw::Kolor, KolorWnetrze);
    paint(EfektRozwWalls, "Walls_EfektRozw", &EfektRozw::Kolor, KolorWalls);
}
