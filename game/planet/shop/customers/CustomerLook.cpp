/*
 * Gives figures a random look: LosujKolor at each enabling, LosujSkin once at Start.
 */
#include "game/planet/shop/customers/CustomerLook.h"

#include <algorithm>

#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/planet/shop/ZestawKolorow.h"

DESCRIBE(LosujKolor, zestawKolorow, Sprajty)
DESCRIBE(LosujSkin, AnimSkel)

void LosujKolor::Losuj() {
    const auto& sets = zestawKolorow->ZestawyKolorow;
    if (sets.empty()) return;
    // One set is drawn for all sprites, so their colours match.
    const std::vector<Color>& colors = Random::Of(sets).Kolor;
    // The shorter list decides: 3 colours for 5 sprites leave the last two as they were.
    for (size_t i = 0; i < std::min(colors.size(), Sprajty.size()); ++i) Sprajty[i]->color = colors[i];
}

void LosujSkin::RandomizeSkin() {
    std::vector<std::string> skins;
    for (const auto& [name, skin] : AnimSkel->data->skins) skins.push_back(name);
    if (skins.empty()) return;
    AnimSkel->SetSkin(Random::Of(skins));
    AnimSkel->SetToSetupPose();
}
