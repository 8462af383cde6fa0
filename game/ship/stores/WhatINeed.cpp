/*
 * Shows the icon of a wanted resource for three seconds, and writes the tank's level as text.
 */
#include "game/ship/stores/WhatINeed.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/WorldText.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/interface/PlayBackwordTweenAnimation.h"
#include "game/ship/stores/StatekPaliwo.h"

DESCRIBE(WhatINeed, SpriteR, PlayBackwordTweenAnimation, AutoOn, ItemType, Wylacz)
DESCRIBE(TankLevel, Show)

void TankLevel::Show(int missing, Zasoby::ItemType) {
    // The event brings what is missing, so 2 missing of 6 reads "4/6".
    const int whole = StatekPaliwo::instance->PojemnoscBaku;
    object->Get<WorldText>()->SetText(std::to_string(whole - missing) + "/" + std::to_string(whole));
}

void WhatINeed::OnEnable() {
    if (AutoOn) ShowWhotINeed(ItemType);
}

void WhatINeed::ShowWhotINeed(Zasoby::ItemType itemType) {
    SpriteR->sprite = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetCurrencyIcon(itemType);
    // A new request restarts the three seconds instead of being cut short by the old call.
    CancelCalls("Wylacz");
    CallLater("Wylacz", 3);
}

void WhatINeed::Wylacz() {
    // Checks the reference, since the animation may finish after this component is gone.
    auto hide = [self = Ref<WhatINeed>(this)] {
        if (self) self->object->SetActive(false);
    };
    if (PlayBackwordTweenAnimation) PlayBackwordTweenAnimation->PlayBackWordAnimations(hide);
    else hide();
}
