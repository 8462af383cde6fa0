#include "game/combat/guns/PickUp_Weapon.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/SpriteRenderer.h"
#include "game/combat/damage/Contracts.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/interface/BeginnersHint.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/save/SavedKeys.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(PickUp_Weapon, WeponObj, SpriteRenderer, ExtraAmmo, OdKiedyPrzyciagamSet, PrzyciagalnySet, OnZebranyT)

void PickUp_Weapon::SetImage(Ref<WeaponObject> WeaponO) {
    if (SpriteRenderer && WeaponO) SpriteRenderer->sprite = WeaponO->IconGun;
}

static Ref<PlayerWeapon> HisHands() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return captain ? captain->Get<PlayerWeapon>() : nullptr;
}

// What he found or chose before is better than the basic one; a gun that only freezes isn't.
bool PickUp_Weapon::CzyGraczMozeZbieracAutomatycznie() const {
    const Ref<PlayerWeapon> hands = HisHands();
    const Ref<WeaponObject> held = hands ? hands->WybranaBrom : nullptr;
    const Ref<I_CzyWidze> sight = held ? hands->object->Get<I_CzyWidze>() : nullptr;
    if (!sight || !sight->CzyWidze || !WeponObj || held == WeponObj) return true;
    return held->BronPodstawowa && WeponObj->DamageT > 0;
}

void PickUp_Weapon::Collect(Ref<Object>) {
    const Ref<PlayerWeapon> holder = HisHands();
    if (!holder || !WeponObj || !object->ActiveSelf()) return;
    Actions::CollectLoot.Raise(object);
    const Ref<WeaponObject> held = holder->WybranaBrom;
    holder->ZebralemBron(WeponObj, std::max(1, std::exchange(ExtraAmmo, 0) + WeponObj->MagazineT));
    OnZebranyT.Raise();
    const Ref<BiblioBroni>& guns = holder->BibliotBroni;
    const bool chosen = held && held != WeponObj;
    auto mayReturn = [holder, held, guns, taken = WeponObj] {   // until one of the two has run dry
        const WeaponClass* former = guns ? guns->GetWeaponClassByGun(held) : nullptr;
        return holder && (holder->WybranaBrom == taken || holder->Spared() == taken) && former && (held->InfonityAmmo || former->Ile > 0);
    };
    if (chosen && mayReturn() && DataCr::instance && DataCr::instance->LoadBool(SavedKeys::OpeningDone)) TellABeginner("FormerGunTold/" + WeponObj->weaponName, ForControls("FormerGun"), 1, 5, mayReturn);
    GiveBackOrDestroy(object);
}
