/*
 * Spaces the active sprites evenly around the local origin, leaving no gaps for inactive ones.
 */
#include "game/scenery/SpriteGridArranger.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(SpriteGridArranger, sprites, spacing, ArrangeSprites)

void SpriteGridArranger::ArrangeSprites() {
    std::vector<Ref<SpriteRenderer>> shown;
    for (const Ref<SpriteRenderer>& sprite : sprites) {
        if (sprite->object->Active()) shown.push_back(sprite);
    }
    for (size_t i = 0; i < shown.size(); ++i) {
        // Three sprites at spacing 2 land on -2, 0 and 2.
        shown[i]->object->SetLocalPosition({spacing * (static_cast<float>(i) - static_cast<float>(shown.size() - 1) * 0.5f), 0, 0});
    }
}
