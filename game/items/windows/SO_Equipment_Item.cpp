#include "game/items/windows/SO_Equipment_Item.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/items/perks/Perk.h"
#include "game/save/DataCr.h"

DESCRIBE_FROM(SO_Equipment_Item, SO_StoreItem, TypEkwipunku, IloscWPaczce, CenaZaPaczke, isEquipedFromStart, isUnlockedFromStart, CantBeUnequiped)
DESCRIBE_FROM(SO_Gadzets, SO_Equipment_Item, extraWeapon)
DESCRIBE_FROM(SO_PowerUp, SO_Equipment_Item, perk)
DESCRIBE_FROM(SO_Weapon, SO_Equipment_Item, weaponObject)

std::string SO_Equipment_Item::GetTytul() const { return Language::Text("Item_" + ItemName() + "_Title"); }
std::string SO_Equipment_Item::GetOpis() const { return Language::Text("Item_" + ItemName() + "_Desc"); }

bool SO_Equipment_Item::CzyOdblokowany() const {
    return isUnlockedFromStart || (DataCr::instance && DataCr::instance->InstDataKlas->ItemsUnlock->Get(ItemName()));
}

bool SO_Equipment_Item::CzyEqipowany() const {
    if (isEquipedFromStart) return true;
    const std::vector<std::string>& worn = *DataCr::instance->InstDataKlas->EquipedItems;
    return std::find(worn.begin(), worn.end(), ItemName()) != worn.end();
}

// Saved under two names, of which a worn item uses the second.
static std::string CountKey(const SO_Equipment_Item& item) { return item.ItemName() + (item.CzyEqipowany() ? "_IloscEqipowana" : "_IloscKtoraPosiadam"); }

int SO_Equipment_Item::Ile() const {
    const DataCr& saved = *DataCr::instance;
    return std::max(0, saved.LoadInt(ItemName() + "_IloscEqipowana")) + std::max(0, saved.LoadInt(ItemName() + "_IloscKtoraPosiadam"));
}

void SO_Equipment_Item::Dodaj(int count) {
    constexpr int Most = 9999;
    int all = Clamp(Ile() + count, 0, Most);
    DataCr::instance->SaveInt(ItemName() + "_IloscEqipowana", 0);
    DataCr::instance->SaveInt(ItemName() + "_IloscKtoraPosiadam", 0);
    DataCr::instance->SaveInt(CountKey(*this), all);
}

std::string SO_PowerUp::GetTytul() const { return Language::Text(perk->GetTytulNameForTransl()); }
std::string SO_PowerUp::GetOpis() const { return Language::Text(perk->GetOpisNameForTransl()); }

// --- Weapons

static Ref<BiblioBroni> Owned() { return Assets::Find<BiblioBroni>("Captain/Weapons"); }

std::string SO_Weapon::GetTytul() const { return Language::Text("Weapon_" + weaponObject->weaponName); }
std::string SO_Weapon::GetOpis() const { return Language::Text("Weapon_" + weaponObject->weaponName + "_Desc"); }

bool SO_Weapon::CzyNieskonczony() const { return weaponObject->InfonityAmmo; }

int SO_Weapon::Ile() const {
    const WeaponClass* his = Owned()->GetWeaponClassByGun(weaponObject);
    return his ? his->Ile : 0;
}

void SO_Weapon::Dodaj(int count) {
    if (WeaponClass* his = Owned()->GetWeaponClassByGun(weaponObject)) his->Ile = std::max(0, his->Ile + count);
    else Owned()->WeaponsInf.push_back({weaponObject, std::max(0, count)});
}
