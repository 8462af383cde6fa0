#include "game/places/stages/Ground_Shape.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/OutlineShape.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(Ground_Shape, Koniec, SpriteOutlineControllerSkr, bands)

void Ground_Shape::SetEnd(Vector3 place) {
    constexpr float Deep = 100, Tile = 3;
    const Vector3 end = object->PointToLocal(place);
    OutlineShape& outline = *SpriteOutlineControllerSkr;
    outline.SetPoint(2, end);
    outline.SetPoint(3, end - Vector3(0, Deep, 0));
    outline.LocalBounds();   // its collider reaches there at once, seen or not
    Koniec->SetPosition(place);
    // Whole tiles, a little narrower or wider than drawn: so the next piece of ground goes on where this one ends.
    const float tiled = std::max(1.0f, std::round(end.x / Tile)) * Tile;
    for (const Ref<SpriteRenderer>& band : bands) {
        band->size.x = tiled;
        band->object->SetLocalScale({end.x / tiled, 1, 1});
        band->object->SetLocalPosition({end.x / 2, band->object->LocalPosition().y, 0});
    }
}
