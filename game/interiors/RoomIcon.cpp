#include <algorithm>

#include "engine/render/SpriteRenderer.h"
#include "engine/ui/ProgressBar.h"
#include "game/interiors/Room.h"

// A room as it looks, without anything that works: its copy never wakes before that is gone.
Ref<Object> Room::MakeIcon() {
    Ref<Object> pivot = Object::Create("PivotRoom");
    pivot->SetActive(false);
    Ref<Object> copy = CopyInactive(object, pivot);
    const Vector2 size(static_cast<float>(Width), static_cast<float>(Height));
    for (const Ref<ProgressBar>& bar : copy->GetAllBelow<ProgressBar>(true)) {   // nobody works there; a gauge that is part of the machine stays
        if (!bar->object->Get<SpriteRenderer>()) bar->object->SetActive(false);
    }
    for (const Ref<Component>& part : copy->GetAllBelow<Component>(true)) {
        if (!dynamic_cast<SpriteRenderer*>(part.get())) Destroy(part);
    }
    copy->SetLocalPosition({});
    copy->SetActive(true);
    auto mark = [&pivot](const char* name, Vector2 place) { Object::Create(name, pivot)->SetLocalPosition({place.x, place.y, 0}); };
    constexpr float Hull = 1.1f;   // around it
    float top = size.y + Hull;
    for (const Ref<SpriteRenderer>& picture : copy->GetAllBelow<SpriteRenderer>(true)) {   // a gun stands on the roof
        if (picture->Enabled() && picture->object->ActiveSelf()) top = std::max(top, picture->WorldBounds().Max().y - copy->Position().y);
    }
    const Vector2 middle(size.x / 2, (top - Hull) / 2), half(middle.x + Hull, (top + Hull) / 2);
    mark("PivDol", {middle.x, middle.y - 2 * half.y});   // an icon is half as high as these are apart
    mark("PivTop", {middle.x, middle.y + 2 * half.y});
    mark("PivCenter", middle);
    mark("PivLeft", {middle.x - half.x, middle.y});
    mark("PivRight", {middle.x + half.x, middle.y});
    return pivot;
}
