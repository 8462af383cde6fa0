/*
 * Works out how a weapon performs for its holder, and searches and empties lists of weapons with
 * their shots. Rates and reload times are computed anew on each call from the weapon's numbers and
 * its perks, so a changed perk counts at once. Questions of time compare the game clock with
 * putAwayAt and firedAt, which these methods only read. In a list, index 0 is the basic weapon,
 * and choosing, counting and clearing shots treat it apart.
 */
#include "game/combat/guns/WeaponObject.h"

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/items/perks/PerkData.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(WeaponObject, perkData, IconGun, weaponName, AnimSetup, AnimFire, PickUpTemplate, UiIconTemplate, PrefPocisk,
         PartiklePociski, PartiklePocisk, MuzzleFlash, Recoil, SpamujLuski, PartLuski, ShakeKamHorizontal, ShakePresetHorizontal, PickUpSound, AudioFire, AudioReloading, AudioEmpty, AudioFireVolume, Speed,
         InfonityAmmo, MagazineT, FireRateT, ReloadTimeT, RangeAtackT, KnockbackStrenghtT, DamageT, Demage, AutoFire, AutoAim, BronPodstawowa)
DESCRIBE(WeaponClass, JakaBron, Ile)
DESCRIBE(BiblioBroni, WeaponsInf)

float WeaponObject::GetFireRate(bool CzyJestemPlayerem, const ZalogantData& ZalData) const {
    // Another shooter's endless weapon uses his rate as it is, without perk or limits.
    if (InfonityAmmo && !CzyJestemPlayerem) return ZalData.FireRate;
    // The perk takes seconds off the interval, and the lower limit keeps it above zero: 0.15 less
    // 0.2 would be -0.05, and becomes 0.01.
    return Clamp((InfonityAmmo ? ZalData.FireRate : FireRateT) - (perkData ? perkData->FireRateIncrease : 0), 0.01f, 100.0f);
}

float WeaponObject::GetReloadTime() const { return Clamp(ReloadTimeT - (perkData ? perkData->ReloadSpeedIncrease : 0), 0.0f, 100.0f); }

// The basic one is as strong as he is, and so are pellets that never run out.
int WeaponObject::GetDamage(const ZalogantData& captain) const {
    return BronPodstawowa || (InfonityAmmo && PartiklePociski) ? captain.Damage : DamageT;
}

bool WeaponObject::ReloadedMeanwhile() const { return Time::Now() - putAwayAt >= GetReloadTime(); }

bool WeaponObject::IsOldNews(float foundAt) const {
    constexpr float Fresh = 5;   // s
    // Both must hold: found at 100 and fired at 103, it is still news at 104 and old at 106.
    return Time::Now() - foundAt > Fresh && std::max(firedAt, putAwayAt) > foundAt;
}

void WeaponObject::Wyprobuj() {
    if (Ref<PlayerWeapon> holder = OfCaptain<PlayerWeapon>()) holder->ZebralemBron(this, MagazineT);
}

Ref<WeaponObject> BiblioBroni::GetGunByName(const std::string& Name) const {
    for (const WeaponClass& one : WeaponsInf) {
        if (one.JakaBron && one.JakaBron->weaponName == Name) return one.JakaBron;
    }
    Log::Error("Nie ma takiej broni w bazie danych " + Name);
    return nullptr;
}

// The pointer leads into WeaponsInf itself, so adding or removing entries can invalidate it. A
// null weapon matches nothing, not even an entry without one.
WeaponClass* BiblioBroni::GetWeaponClassByGun(const Ref<WeaponObject>& weaponObject) {
    for (WeaponClass& one : WeaponsInf) {
        if (weaponObject && one.JakaBron == weaponObject) return &one;
    }
    return nullptr;
}

// Down the list, from the basic weapon to the last one with shots, and to the basic one when there is no other. Empty hands take
// none that never runs dry: he may not wear it.
Ref<WeaponObject> BiblioBroni::After(const Ref<WeaponObject>& held) {
    const WeaponClass* now = GetWeaponClassByGun(held);
    const size_t from = now ? static_cast<size_t>(now - WeaponsInf.data()) : 0;
    size_t next = from == 0 ? WeaponsInf.size() : from;
    // The test comes before the decrement, so an unsigned index ends safely at 0. Of four entries,
    // holding index 2 tries 1, then 0; holding 0 or an unlisted weapon tries 3, 2, 1, 0. Index 0
    // is taken whatever its shots.
    while (next-- > 0) {
        const WeaponClass& one = WeaponsInf[next];
        if (next == 0 || (one.Ile >= 1 && (held || !one.JakaBron->InfonityAmmo))) return one.JakaBron;
    }
    return nullptr;
}

bool BiblioBroni::CzyMamAmmoPozaBroniaPodsawoaa() const {
    for (size_t i = 1; i < WeaponsInf.size(); ++i) {
        if (WeaponsInf[i].Ile >= 1 && WeaponsInf[i].JakaBron && !WeaponsInf[i].JakaBron->InfonityAmmo) return true;
    }
    return false;
}

void BiblioBroni::ClearAmmoPozaBroniaPodsawoaa() {
    for (size_t i = 1; i < WeaponsInf.size(); ++i) {
        // Endless weapons keep their count, while entries without a weapon are emptied too.
        if (!WeaponsInf[i].JakaBron || !WeaponsInf[i].JakaBron->InfonityAmmo) WeaponsInf[i].Ile = 0;
    }
}
