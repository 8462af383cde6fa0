/*
 * Sells a limited number of random gifts for coins. OnTaken must run first: it fills the count of
 * wishes, shows the button and sets the well on the ground. Wish then takes the price and starts
 * Grant, which drops the loot after the splash.
 */
#include "game/planet/visit/WishingWell.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Physics.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"
#include "game/items/loot/Loot.h"
#include "game/items/store/MyResources.h"

DESCRIBE(WishingWell, Price, Wishes, Gifts, Button, Splash, Wish)

void WishingWell::OnTaken(Pool&) {
    constexpr float Deep = 12;   // world units
    left = Wishes;
    Button->SetActive(true);
    // If no ground lies within Deep, the well stays at its height.
    const RayHit ground = Physics::Ray(object->Position().XY(), {0, -1}, Deep, ContactFilter(LayerMask::Of({OnLayer::Platforms, OnLayer::Earth}), false));
    if (ground) object->SetPosition(Vector3(ground.point, object->Position().z));
}

void WishingWell::Wish() {
    MyResources& purse = *MojeZasoby::instance->myResources;
    if (left < 1) return;
    if (!purse.CzyMamToWZasobach(Zasoby::Coins, Price)) {
        if (const Ref<AudioEvent_>& no = MyFunction::Shared()->ErrorSound) no->Play(1, 1);
        return;
    }
    purse.ZabierzZasoby(Zasoby::Coins, Price);
    // Counted before the gift falls, so the button goes at the last payment, not 0.7 s later.
    Button->SetActive(--left > 0);
    StartRoutine(Grant());
}

Routine WishingWell::Grant() {
    constexpr float Falls = 0.7f;   // s
    Splash->Rozwal();
    co_await Seconds(Falls);
    Random::Of(Gifts)->SpawnLoot();
}
