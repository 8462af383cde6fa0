#pragma once

#include <string>
#include <vector>

#include "game/items/store/SO_StoreItem.h"
#include "game/save/records/CharacterEquipData.h"

class ExtraWeaponSO;
class Perk;
class WeaponObject;

enum class StatsType { Damage, FireRate, Range, Speed, Health, MoveSpeed, Capacity, Armor, CritChance, CritDamage, Regen, ReloadTime, Ammo, AmmoCapacity, AmmoRegen };

// A number to be shown, and by how much the next level changes it.
struct StatsData {
    StatsType Typ = StatsType::Damage;
    float Value = 0, ChangeAfterUpgrade = 0;
    bool ZmianaNaPlus = true;            // it doesn't rise
};

// Something that the captain buys for himself, in packs, and takes along. Its terms are "Item_" + name + "_Title" and "_Desc".
class SO_Equipment_Item : public SO_StoreItem {
public:
    static constexpr const char* Stored = "_IloscKtoraPosiadam";   // saved behind its name: pieces that he doesn't wear

    ::TypEkwipunku TypEkwipunku = ::TypEkwipunku::None;   // where it is worn
    int IloscWPaczce = 1;                // pieces in a pack
    int CenaZaPaczke = 10;               // coins
    bool isEquipedFromStart = false, isUnlockedFromStart = false;
    bool CantBeUnequiped = false;

    virtual std::string GetTytul() const;
    virtual std::string GetOpis() const;
    bool CzyOdblokowany() const;         // it can be bought
    bool CzyEqipowany() const;           // he takes it along
    virtual int Ile() const;             // pieces he has, worn or not
    virtual void Dodaj(int count);       // so many more; less when it is below 0
    void SaveIle(int count, bool worn);  // so many pieces and no more
    virtual bool CzyNieskonczony() const { return false; }   // he never runs out of it
    int GetPoziomUpgradu() const;        // its upgrade level, from 0
    int SavePoziomUpgradu(int level);
    std::vector<StatsData> StatsToShow;  // as of the last GetStats
    virtual void GetStats() { StatsToShow.clear(); }
    bool CzyTowarzyszy() const { return TypEkwipunku == ::TypEkwipunku::Pomocnik; }   // a companion: one is enough, and stays with him

    // What the window offers.
    bool CzyMogeKupic() const {
        const bool runsOut = CzyEqipowany() && !CzyTowarzyszy() && !CzyNieskonczony();
        return TypEkwipunku != ::TypEkwipunku::BronGlowna && CzyOdblokowany() && (Ile() == 0 || runsOut);
    }
    bool CzyMogeZalozyc() const { return !CzyEqipowany() && (CzyNieskonczony() || Ile() > 0); }
    bool CzyMogeZdjac() const { return CzyEqipowany() && !CantBeUnequiped; }
};

// A gadget: one piece for each use.
class SO_Gadzets : public SO_Equipment_Item {
public:
    Ref<ExtraWeaponSO> extraWeapon;      // what it does
};

// Helps him on trips as a perk does: a power-up takes a piece for each trip, a companion none.
class SO_PowerUp : public SO_Equipment_Item {
public:
    Ref<Perk> perk;
    std::string GetTytul() const override;
    std::string GetOpis() const override;
};

// A weapon. Its pieces are shots: his library counts those that come along.
class SO_Weapon : public SO_Equipment_Item {
public:
    Ref<WeaponObject> weaponObject;
    std::string GetTytul() const override;
    std::string GetOpis() const override;
    int Ile() const override;
    void Dodaj(int count) override;
    void Choose() const;                 // his captain holds it from now on
    void GetStats() override;            // its damage, if it is worn as a power-up
    bool CzyNieskonczony() const override;
};
