/*
 * Carries out what happens when coins, hearts, resource units and event pick-ups are collected.
 * Each Collect first checks that its object is still active, then books the gain and shows it, and
 * ends in GoAway, which makes that check fail for a repeated call. The collector passed in is
 * ignored: a heart heals the captain whoever took it.
 */
#include "game/items/loot/PickUps.h"

#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/common/MyFunction.h"
#include "game/effects/MySetColor.h"
#include "game/flow/GameMenager.h"
#include "game/items/store/MyResources.h"
#include "game/progress/PlanetResourceAchievements.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(CoinLoot, MyFunctionSkr, OnCollectSound, ile, OnZebranyT)
DESCRIBE(PickUp_Life, MyFunctionT, PickUpSound, NabijanieZycia, EfektPart, OnZebranyT, CzyPrzyciagaj, OdKiedyPrzyciagamSet, onlyWhenHurt)
DESCRIBE(PickUp_Zasob, CzyPrzyciagalnye, CzyMoogaGoZbieracPomocnicyT, JakiItem, SpriteRenderer, WeaponPickUpSound, OdKiedyPrzyciagamSet, OnZebranyT)
DESCRIBE(OnPickUpEvent, OnPickUp, OdKiedyPrzyciagamSet, SetCzyPrzycigalany)

static void GoAway(Object& object) {
    // One from a pool goes back there for reuse; one placed by other means is only switched off.
    if (Pools::Of(&object)) GiveBackOrDestroy(&object);
    else object.SetActive(false);
}

// MyFunctionSkr must be set, as it is used without a check; the sound and MojeZasoby may be
// missing.
void CoinLoot::Collect(Ref<Object>) {
    if (!object->Active()) return;
    if (OnCollectSound) OnCollectSound->Play(3, 1);
    // The same amount goes to the ship's stores, to the CoinCollected counter and, if present, to
    // MojeZasoby.
    ZasobyNaStatku::Przechowaj(Zasoby::Coins, ile);
    MyFunctionSkr->CoinCollected += ile;
    if (MojeZasoby::instance) MojeZasoby::instance->myResources->AddItems(Zasoby::Coins, ile, false);
    MyFunctionSkr->SpamUiFlyCoin(object->Position());
    GoAway(*object);
}

bool PickUp_Life::CzyGraczMozeZbieracAutomatycznie() const {
    const Ref<Life> life = onlyWhenHurt && MyFunctionT->Player ? MyFunctionT->Player->Get<Life>() : nullptr;
    // Whole numbers avoid rounding: with a full life of 10, 6 passes (18 <= 20) and 7 does not (21
    // > 20). Without onlyWhenHurt, or without a Life to look at, the answer is yes.
    return !life || 3 * life->LifeT <= 2 * life->Full();
}

// Does not ask CzyGraczMozeZbieracAutomatycznie; that is up to the caller. Without a captain the
// heart goes away and heals nobody.
void PickUp_Life::Collect(Ref<Object>) {
    if (!object->Active()) return;
    if (Ref<Object> captain = MyFunctionT->Player) {
        Ref<Life> life = captain->Get<Life>();
        // Kept to show the real gain: if AddLife raises life by only 1 of the 3 points, the number
        // shown is 1, and with no gain nothing is shown.
        int before = life->LifeT;
        life->AddLife(Heals);
        if (PickUpSound) PickUpSound->Play(3, 1);
        if (life->LifeT > before) ShowHealing(life->LifeT - before, captain);
    }
    GoAway(*object);
}

void PickUp_Life::ShowHealing(int gained, const Ref<Object>& captain) const {
    MyFunctionT->SpamHitPoints(gained, captain->Position(), captain);
    if (Ref<MySetColor> color = captain->GetBelow<MySetColor>()) color->ChangeKolorOverlayTween(Color::White, 0.2f, 0.8f, 0.2f);
    if (NabijanieZycia) NabijanieZycia->Play(4, 1);
    if (EfektPart) Copy(EfektPart, captain);
}

void PickUp_Zasob::SetImage(Zasoby::ItemType itemT) {
    // Set even when there is no renderer, because CoDaje and Collect go by it.
    JakiItem = itemT;
    if (SpriteRenderer) SpriteRenderer->sprite = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetCurrencyIcon(itemT);
}

void PickUp_Zasob::Collect(Ref<Object>) {
    if (!object->Active()) return;
    Actions::CollectLoot.Raise(object);
    if (WeaponPickUpSound) WeaponPickUpSound->PlayInPoz(object->Position(), 1, 1);
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(JakiItem, 1);   // wherever he is
    if (JakiItem == Zasoby::BuildingTokens && ZasobyNaStatku::instance) {
        DataCr::instance->SaveInt(SavedKeys::TokenOfZone, DataCr::instance->InstDataKlas->Level);
        ZasobyNaStatku::instance->SaveZasoby();   // with that, or a save could hold one without the other
    }
    // Noted for the ship's store only while a game runs away from the ship.
    if (GameMenager::instance && !MyShip_Manager::instance) GameMenager::instance->MagazynStatkuOB->SentAhead.push_back(JakiItem);
    if (MojeZasoby::instance) MojeZasoby::instance->myResources->KomunikatODodaniu(JakiItem, 1);
    // A new Guid gives each collected unit an identity of its own; the returned function is then
    // called with the amount, 1.
    PlanetResourceAchievements::CaptureCollection(*object, JakiItem, Guid::New())(1);
    // Raised before GoAway, so listeners still find the object in place.
    OnZebranyT.Raise();
    Log::Message("Zebralem JakiItem =" + Zasoby::NameOf(JakiItem), this);
    GoAway(*object);
}

void OnPickUpEvent::Collect(Ref<Object>) {
    if (!object->Active()) return;
    // OnZebrany returns this same event, so those who subscribed through ICollect hear it too.
    OnPickUp.Raise();
    GoAway(*object);
}
