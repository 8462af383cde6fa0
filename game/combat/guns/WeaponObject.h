#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"

class AudioEvent_;
class PerkData;
class ShakePresetAsset;
class Sprite;
struct ZalogantData;

// A kind of weapon.
class WeaponObject : public Asset {
public:
    Ref<PerkData> perkData;           // of the run
    Ref<Sprite> IconGun;
    std::string weaponName;           // its name in saved games
    std::string AnimSetup = "Gun";    // how it is held: a state of the animator's layer 1
    std::string AnimFire;             // what its shots do: of layer 2
    Ref<Object> PickUpTemplate, UiIconTemplate;

    Ref<Object> PrefPocisk;           // template of its shots
    bool PartiklePociski = false;     // no: each is a burst of
    Ref<Object> PartiklePocisk;       // these particles
    Ref<Object> MuzzleFlash;          // particles, one burst for each shot
    float Recoil = 1;                 // how hard it jumps back in the hands
    bool SpamujLuski = false;         // throws out casings:
    Ref<Object> PartLuski;            // particles, one for each shot
    bool ShakeKamHorizontal = false;
    Ref<ShakePresetAsset> ShakePresetHorizontal;
    Ref<AudioEvent_> PickUpSound, AudioFire, AudioReloading;
    Ref<AudioEvent_> AudioEmpty;      // the last shot of the magazine is gone
    float AudioFireVolume = 2;

    float Speed = 20;                 // of shots, units/s
    bool InfonityAmmo = false;        // never runs dry; its rate is the shooter's own
    int MagazineT = 10;               // shots between reloads; also what a pick-up holds
    float FireRateT = 0.15f;          // s between shots
    float ReloadTimeT = 1;            // s
    float RangeAtackT = 10;           // how far its sight looks
    float KnockbackStrenghtT = 0;
    int DamageT = 1;
    std::vector<int> Demage;          // at each upgrade level, for the equipment window
    int AmmoInMagazineT = 0;          // left before the next reload. Full at first
    float putAwayAt = 0;              // game time; meanwhile the captain reloads it
    float firedAt = 0;                // game time of his last shot
    bool AutoFire = false;            // fires by itself at what the sight sees
    bool AutoAim = true;              // the sight looks all round, else only ahead
    bool BronPodstawowa = false;      // the basic one

    // s, with the run's perks.
    float GetFireRate(bool CzyJestemPlayerem, const ZalogantData& ZalData) const;
    float GetReloadTime() const;
    int GetDamage(const ZalogantData& captain) const;   // of one of his shots, without perks
    void Reload() { AmmoInMagazineT = MagazineT; }
    bool ReloadedMeanwhile() const;   // it has been put away for long enough
    bool IsOldNews(float foundAt) const;   // he found it a while ago, and has used it or put it away since
    void AfterRead() { Reload(); }
    void Wyprobuj();                  // gives it to the captain with one magazine
};

struct WeaponClass {
    Ref<WeaponObject> JakaBron;
    int Ile = 0;   // shots
};

// Weapons with their shots: all there are, or those that somebody owns. The first one is the basic weapon.
class BiblioBroni : public Asset {
public:
    std::vector<WeaponClass> WeaponsInf;

    Ref<WeaponObject> Chosen;   // stays in his hands, also in the next place, while it has shots. The basic one only if he chose it himself
    Ref<WeaponObject> GetGunByName(const std::string& Name) const;   // none, with an error, when it is unknown
    WeaponClass* GetWeaponClassByGun(const Ref<WeaponObject>& weaponObject);   // none when missing
    Ref<WeaponObject> After(const Ref<WeaponObject>& held);   // which one he takes when he changes it
    bool CzyMamAmmoPozaBroniaPodsawoaa() const;   // shots for any that can run dry
    void ClearAmmoPozaBroniaPodsawoaa();
};
