/*
 * Compares the width of the filled part with that of its parent and swaps the picture only when
 * the share crosses the limit.
 */
#include "game/hud/bars/DangerFill.h"

#include <utility>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Picture.h"

DESCRIBE(DangerFill, low, below)

void DangerFill::Update() {
    const RectTransform& own = *RectTransform::Of(*object);
    float whole = own.ParentRect()->Size().x;
    bool now = whole > 0 && own.Size().x < whole * below;
    if (std::exchange(danger, now) == now) return;
    Ref<Picture> picture = object->Get<Picture>();
    // Taken before `low` replaces it, so the way back finds it.
    if (now) usual = picture->GetSprite();
    picture->SetSprite(now ? low : usual);
}
