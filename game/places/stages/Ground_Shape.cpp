#include "game/places/stages/Ground_Shape.h"

#include "engine/object/Describe.h"
#include "engine/render/OutlineShape.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(Ground_Shape, Koniec, SpriteOutlineControllerSkr, bands)

void Ground_Shape::SetEnd(Vector3 place) {
    constexpr float Deep = 100;
    const Vector3 end = object->PointToLocal(place);
    OutlineShape& outline = *SpriteOutlineControllerSkr;
    outline.SetPoint(2, end);
    outline.SetPoint(3, end - Vector3(0, Deep, 0));
    Koniec->SetPosition(place);
    for (const Ref<SpriteRenderer>& band : bands) {
        band->size.x = end.x;
        band->object->SetLocalPosition({end.x / 2, band->object->LocalPosition().y, 0});
    }
}
