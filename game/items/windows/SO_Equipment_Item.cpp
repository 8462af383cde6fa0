/*
 * Holds the counts, texts and levels of the things the captain can buy, all kept in DataCr under
 * the item's name. A plain item has one count for worn and one for stored pieces; Dodaj puts the
 * whole sum under one of them and 0 under the other. A weapon overrides Ile and Dodaj: shots that
 * come along are counted in the library Captain/Weapons, and only those at home use the stored
 * key. Which side gets the pieces depends on CzyEqipowany, so Dodaj has to run, if only with 0,
 * after an item is put on or taken off.
 */
#include "game/items/windows/SO_Equipment_Item.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/records/InventoryData.h"
#include "game/save/SavedKeys.h"

DESCRIBE_FROM(SO_Equipment_Item, SO_StoreItem, TypEkwipunku, IloscWPaczce, CenaZaPaczke, isEquipedFromStart, isUnlockedFromStart, CantBeUnequiped)
DESCRIBE_FROM(SO_Gadzets, SO_Equipment_Item, extraWeapon)
DESCRIBE_FROM(SO_PowerUp, SO_Equipment_Item, perk)
DESCRIBE_FROM(SO_Weapon, SO_Equipment_Item, weaponObject)

std::string SO_Equipment_Item::GetTytul() const { return Language::Text("Item_" + ItemName() + "_Title"); }

std::string SO_Equipment_Item::GetOpis() const {
    const std::string term = "Item_" + ItemName() + "_Desc", here = ForControls(term);
    // The text for the controls is used only if the language has it, so an item needs no more than
    // the plain term.
    return Language::Text(Language::Has(here) ? here : term);
}

bool SO_Equipment_Item::CzyOdblokowany() const {
    return isUnlockedFromStart || (DataCr::instance && DataCr::instance->InstDataKlas->ItemsUnlock->Get(ItemName()));
}

bool SO_Equipment_Item::CzyEqipowany() const {
    // Comes first, so such an item needs no entry among the names, and taking it off can't make it
    // count as unworn.
    if (isEquipedFromStart) return true;
    const std::vector<std::string>& worn = *DataCr::instance->InstDataKlas->EquipedItems;
    return std::find(worn.begin(), worn.end(), ItemName()) != worn.end();
}

static constexpr const char* Worn = "_IloscEqipowana";

int SO_Equipment_Item::Ile() const {
    const DataCr& saved = *DataCr::instance;
    // Each count is cut at 0 on its own: -2 worn and 5 stored make 5, not 3.
    return std::max(0, saved.LoadInt(ItemName() + Worn)) + std::max(0, saved.LoadInt(ItemName() + Stored));
}

void SO_Equipment_Item::Dodaj(int count) {
    constexpr int Most = 9999;
    // Stays within 0 and 9999: taking 5 from 3 leaves 0, and adding 5 to 9998 gives 9999.
    SaveIle(Clamp(Ile() + count, 0, Most), CzyEqipowany());
}

void SO_Equipment_Item::SaveIle(int count, bool worn) {
    DataCr::instance->SaveInt(ItemName() + (worn ? Worn : Stored), count);
    // Without this 0 the pieces would count twice after a change of side, since Ile adds both.
    DataCr::instance->SaveInt(ItemName() + (worn ? Stored : Worn), 0);
}

int SO_Equipment_Item::GetPoziomUpgradu() const { return DataCr::instance->LoadInt(ItemName() + "_PoziomUpgradu"); }

int SO_Equipment_Item::SavePoziomUpgradu(int level) {
    DataCr::instance->SaveInt(ItemName() + "_PoziomUpgradu", level);
    return level;
}

std::string SO_PowerUp::GetTytul() const { return Language::Text(perk->GetTytulNameForTransl()); }
std::string SO_PowerUp::GetOpis() const {
    const std::string text = Language::Text(perk->GetOpisNameForTransl());
    const bool onATrip = DataCr::instance && DataCr::instance->LoadBool(SavedKeys::RunUnfinished);
    // During a trip the hint that it helps only from the next one is added, unless it is a
    // companion whose perk is already in use.
    const bool fliesAlong = CzyTowarzyszy() && std::ranges::count(Assets::Find<PerkData>("Captain/Perks")->Used_perks_List, perk) > 0;
    return onATrip && !fliesAlong ? text + " <color=#FFD23E>" + Language::Text("Gear/NextTrip") + "</color>" : text;
}

// --- Weapons

static Ref<BiblioBroni> Owned() { return Assets::Find<BiblioBroni>("Captain/Weapons"); }

std::string SO_Weapon::GetTytul() const { return Language::Text("Weapon_" + weaponObject->weaponName); }
std::string SO_Weapon::GetOpis() const {
    const std::string text = Language::Text("Weapon_" + weaponObject->weaponName + "_Desc");
    return weaponObject->InfonityAmmo ? text : text + " <color=#FFD23E>" + Language::Text("Gear/OneTrip");
}

// Endless ammo alone isn't enough: he must have the gun, from the start or with at least one
// piece.
bool SO_Weapon::CzyNieskonczony() const { return weaponObject->InfonityAmmo && (isEquipedFromStart || Ile() > 0); }

int SO_Weapon::Ile() const {
    const WeaponClass* his = Owned()->GetWeaponClassByGun(weaponObject);
    return (his ? his->Ile : 0) + std::max(0, DataCr::instance->LoadInt(ItemName() + Stored));
}

// What he has is emptied when he is home again.
static bool OnAMission() {
    const Ref<Place_Manager>& planet = Place_Manager::instance;
    // With a run unfinished and no planet loaded, he counts as being on a mission.
    return DataCr::instance->LoadBool(SavedKeys::RunUnfinished) && !(planet && planet->CzyJestemSwojaPlaneta);
}

// What he doesn't wear waits at home, but for guns that never run dry. From a mission no more gets there than waited before.
// The saved game has them at once: the captain writes his weapons down only while he is there, and the map hides him.
void SO_Weapon::Dodaj(int count) {
    DataCr& store = *DataCr::instance;
    const std::string stored = ItemName() + Stored;
    // What waited is the larger of the stored count now and the one kept at the start, and at
    // least 0.
    const int all = std::max(0, Ile() + count), before = std::max({0, store.LoadInt(stored), store.LoadInt(stored + GameMenager::AtStart)});
    const bool comesAlong = weaponObject->InfonityAmmo || CzyEqipowany();
    // With 50 shots in all and 20 that waited, taking the gun off on a mission leaves 20 at home
    // and 30 in the library; elsewhere all 50 go home.
    const int home = comesAlong ? 0 : OnAMission() ? std::min(before, all) : all;
    store.SaveInt(stored, home);
    // The entry has to be there before the next line takes a reference into it, and adding one
    // later could move the list's elements.
    if (!Owned()->GetWeaponClassByGun(weaponObject)) Owned()->WeaponsInf.push_back({weaponObject, 0});
    int& shots = Owned()->GetWeaponClassByGun(weaponObject)->Ile;
    shots = all - home;
    if (count > 0) weaponObject->Reload();
    List<WeaponComoser>& guns = store.InstDataKlas->Inventory->Guns;
    // The saved list may be missing, so it is made before the search.
    if (!guns) guns = New;
    auto saved = std::ranges::find(*guns, weaponObject->weaponName, &WeaponComoser::Name);
    if (saved == guns.end()) guns->push_back({weaponObject->weaponName, shots});
    else saved->Ile = shots;
}

void SO_Weapon::Choose() const {
    Owned()->Chosen = weaponObject;
    DataCr::instance->SaveString(SavedKeys::ChosenWeapon, weaponObject->weaponName);
}

void SO_Weapon::GetStats() {
    StatsToShow.clear();
    const std::vector<int>& damage = weaponObject->Demage;
    if (TypEkwipunku != ::TypEkwipunku::PowerUp || damage.empty()) return;
    // A saved level past the end of the list reads the last damage instead of going beyond it.
    const auto level = static_cast<size_t>(std::clamp(GetPoziomUpgradu(), 0, static_cast<int>(damage.size()) - 1));
    const int now = damage[level], next = level + 1 < damage.size() ? damage[level + 1] : now;
    // With damages 2, 3, 5 and level 1 it shows 3 and a change of 2. At level 2 it shows 5, the
    // change is 0, and the flag is set.
    StatsToShow.push_back({StatsType::Damage, static_cast<float>(now), static_cast<float>(next - now), next <= now});
}
