/*
 * Hands a weapon that lies in the world, with its shots, to the captain's PlayerWeapon and then
 * goes back to its pool or is destroyed. What it holds can be changed after it was made, so
 * OnCreate keeps the first values and OnTaken brings them back for the next life. Once the opening
 * is done, Collect also tells the player about the find, aboard the ship by a notice and elsewhere
 * by a hint.
 */
#include "game/combat/guns/PickUp_Weapon.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/OfCaptain.h"
#include "game/hints/Hints.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(PickUp_Weapon, WeponObj, SpriteRenderer, ExtraAmmo, OdKiedyPrzyciagamSet, PrzyciagalnySet, OnZebranyT)

void PickUp_Weapon::OnCreate() {
    templatesWeapon = WeponObj;
    templatesExtra = ExtraAmmo;
}

void PickUp_Weapon::OnTaken(Pool&) {
    WeponObj = templatesWeapon;
    ExtraAmmo = templatesExtra;
    SetImage(WeponObj);
}

void PickUp_Weapon::SetImage(Ref<WeaponObject> WeaponO) {
    if (SpriteRenderer && WeaponO) SpriteRenderer->sprite = WeaponO->IconGun;
}

// It shows what it has been given a moment ago.
Ref<Object> PickUp_Weapon::MakeIcon() {
    SetImage(WeponObj);
    return nullptr;
}

// MagazineT 30 with ExtraAmmo -10 brings 20 shots, with -40 still 1. WeponObj must be set; Collect
// checks that first.
int PickUp_Weapon::Shots() const { return std::max(1, ExtraAmmo + WeponObj->MagazineT); }

// The corner that names guns is off there.
static void TellAboard(const WeaponObject& found) {
    const Ref<MenagerPowiadomien> notices = FindAny<MenagerPowiadomien>();
    if (notices) notices->Add(found.IconGun, [name = "Weapon_" + found.weaponName] { return Language::Text("Weapon/New") + ": " + Language::Text(name); });
}

void PickUp_Weapon::Collect(Ref<Object>) {
    const Ref<PlayerWeapon> holder = OfCaptain<PlayerWeapon>();
    if (!holder || !WeponObj || !object->ActiveSelf()) return;
    Actions::CollectLoot.Raise(object);
    // Read before ZebralemBron, which puts the found weapon in his hands.
    const Ref<WeaponObject> held = holder->WybranaBrom;
    holder->ZebralemBron(WeponObj, Shots());
    OnZebranyT.Raise();
    // It captures copies, as the hint may ask after this object has gone. The hint holds while the
    // gun in his hands is the same and both guns are owned, with shots left or without need of
    // them.
    auto mayChange = [holder, inHand = holder->WybranaBrom, guns = holder->BibliotBroni, held, found = WeponObj, foundAt = Time::Now()] {
        return !found->IsOldNews(foundAt) && holder && holder->WybranaBrom == inHand && std::ranges::all_of(std::initializer_list{held, found}, [&](const Ref<WeaponObject>& one) {
            const WeaponClass* owned = guns ? guns->GetWeaponClassByGun(one) : nullptr;
            return owned && (one->InfonityAmmo || owned->Ile > 0);
        });
    };
    if (DataCr::instance && DataCr::instance->LoadBool(SavedKeys::OpeningDone)) {
        if (MyShip_Manager::instance) TellAboard(*WeponObj);   // and there no press changes them
        else if (held && held != WeponObj) Hints::Tell("FormerGun", mayChange);
    }
    // Last, since WeponObj is read up to here.
    GiveBackOrDestroy(object);
}
