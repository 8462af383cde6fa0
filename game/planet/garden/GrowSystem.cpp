/*
 * Turns a growth fraction into a pose of the animator, and brings out the fruit once the fraction
 * reaches 1. Roslina calls Grow whenever its phase is set. Owoc reports picks to Zebrany, and the
 * last expected one has the plant harvested, which may lead back to Grow.
 */
#include "game/planet/garden/GrowSystem.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "game/items/loot/ZbieraczLootow.h"

DESCRIBE(GrowSystem, Roslina, Anim, AnimClipGrow, ObjDoWlaczeniaGdyDojrzaala, SetIleMamOwocow, AnimacjaDojrzewaniaOwocow)

void GrowSystem::Grow(float growSkala) {
    const bool ripe = growSkala >= 1;
    if (Anim) Anim->Play(AnimClipGrow, GrowthLayer, std::min(growSkala, 0.999f));
    if (ripe) ileMamOwocow = SetIleMamOwocow;
    for (const Ref<Object>& fruit : ObjDoWlaczeniaGdyDojrzaala) {
        Tweens::Kill(fruit, true);
        fruit->SetActive(ripe);
        if (ripe && AnimacjaDojrzewaniaOwocow) Swell(fruit);
    }
}

void GrowSystem::Swell(const Ref<Object>& fruit) {
    constexpr float Seconds = 3;
    Ref<OnEnableAddToObiektyDoZebrania> pickable = fruit->Get<OnEnableAddToObiektyDoZebrania>();
    // Not to be picked while it swells from nothing; the end of the tween switches this on again.
    if (pickable) pickable->SetEnabled(false);
    fruit->SetLocalScale(0);
    Tweens::Scale(fruit, 1, Seconds).OnComplete([pickable] {
        if (pickable) pickable->SetEnabled(true);
    });
}

void GrowSystem::Zebrany() {
    // With 3 set, the first two picks only count down to 2 and 1, the third harvests.
    if (--ileMamOwocow <= 0) Roslina->ZrywajRoslineUsunWszystkieDaneZZapisu();
}
