/*
 * Fills the captain's arsenal from the saved list of guns, picks the one he holds, and writes the
 * list back. OnCreate runs LoadWeapons before TakeInHand, because the second needs the filled
 * arsenal and the Chosen weapon that the first restores. SaveStanBroni runs before a save and when
 * the component is disabled. Saved names are matched to weapon objects on loading, and those
 * without a match wait in `unknown` until the list is written again.
 */
#include "game/combat/guns/BiblBroniLoaderVer2.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/flow/GameMenager.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/DataCr.h"
#include "game/save/records/CharacterEquipData.h"
#include "game/save/SavedKeys.h"

DESCRIBE(BiblBroniLoaderVer2, AllBilibWeapons, MyBilbBroni, isPlayer)

// The saved list; a new game begins with the basic weapon.
static List<WeaponComoser> SavedGuns(const BiblioBroni& all) {
    // Missing records are made on the way, so the callers needn't test for null. A new list holds
    // the first weapon of the library with 0 shots.
    Shared<InventoryData>& inventory = DataCr::instance->InstDataKlas->Inventory;
    if (!inventory) inventory = New;
    if (!inventory->Guns) {
        inventory->Guns = New;
        inventory->Guns->push_back({all.WeaponsInf.at(0).JakaBron->weaponName, 0});
    }
    return inventory->Guns;
}

void BiblBroniLoaderVer2::OnCreate() {
    if (!isPlayer || !DataCr::instance) return;
    LoadWeapons();
    TakeInHand();
}

void BiblBroniLoaderVer2::OnEnable() {
    if (isPlayer && DataCr::instance) Actions::BeforeSaveZmienne.Add(this, &BiblBroniLoaderVer2::SaveStanBroni);
}

// Of those that never run dry.
static Ref<WeaponObject> FiredLast(const BiblioBroni& mine) {
    Ref<WeaponObject> last = mine.WeaponsInf.at(0).JakaBron;
    for (const WeaponClass& one : mine.WeaponsInf) {
        // Ties go to the later entry, because of >=. The first weapon of the arsenal stays the
        // answer if no endless one with a count above zero was fired as late as it was.
        if (one.JakaBron->InfonityAmmo && one.Ile > 0 && one.JakaBron->firedAt >= last->firedAt) last = one.JakaBron;
    }
    return last;
}

void BiblBroniLoaderVer2::TakeInHand() {
    Ref<PlayerWeapon> hands = object->Get<PlayerWeapon>();
    const Shared<CharacterEquipData>& equipment = DataCr::instance->InstDataKlas->CharacterEquipData;
    // The extra weapon, if he took one; older games name it in the main slot, as the weapon is called.
    for (TypEkwipunku slot : {TypEkwipunku::BronGlowna, TypEkwipunku::BronExtra}) {
        const EqipDataItem* chosen = equipment ? equipment->GetEkwipunekFromEqipDataItemsList_ByType(slot) : nullptr;
        if (!hands || !chosen) continue;
        auto* item = dynamic_cast<SO_Weapon*>(Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->GetEquipmentItem(chosen->name).get());
        for (const WeaponClass& one : MyBilbBroni->WeaponsInf) {
            // A name that the equipment knows as a weapon is compared by its object; any other
            // name is taken as the weapon's own.
            bool meant = item ? one.JakaBron == item->weaponObject : one.JakaBron->weaponName == chosen->name;
            // The extra slot comes second and so overrules the main one. A weapon that has run dry
            // is replaced by an endless one.
            if (meant) hands->WybranaBrom = one.JakaBron->InfonityAmmo || one.Ile > 0 ? one.JakaBron : FiredLast(*MyBilbBroni);
        }
    }
    Ref<WeaponObject>& last = MyBilbBroni->Chosen;
    const WeaponClass* owned = last ? MyBilbBroni->GetWeaponClassByGun(last) : nullptr;
    if (!hands || !hands->WybranaBrom) return;
    // The weapon held at the last save goes before the equipment, as long as it can still fire.
    // Otherwise the equipment's weapon is remembered instead, but an endless one is stored as
    // null, so that the equipment decides again next time.
    if (owned && (last->InfonityAmmo || owned->Ile > 0)) hands->WybranaBrom = last;
    else last = hands->WybranaBrom->InfonityAmmo ? nullptr : hands->WybranaBrom;   // he took it along
}

// Some are only for sale: nobody finds them.
static Ref<WeaponObject> Sold(const std::string& name) {
    for (const Ref<SO_Equipment_Item>& item : Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Items) {
        auto* gun = dynamic_cast<SO_Weapon*>(item.get());
        if (gun && gun->weaponObject->weaponName == name) return gun->weaponObject;
    }
    return nullptr;
}

void BiblBroniLoaderVer2::LoadWeapons() {
    constexpr int Most = 9999;   // shots
    // The exchange clears the request as it is read, so one request empties the guns once. Endless
    // weapons keep their count.
    bool empty = GameMenager::instance && std::exchange(GameMenager::instance->ResetAmmo, false);
    std::vector<WeaponClass>& mine = MyBilbBroni->WeaponsInf;
    mine.clear();
    unknown.clear();
    for (const WeaponComoser& saved : *SavedGuns(*AllBilibWeapons)) {
        // The equipment's object is preferred to the library's of the same name, since TakeInHand
        // compares weapons by object.
        Ref<WeaponObject> weapon = Sold(saved.Name);
        if (!weapon) weapon = AllBilibWeapons->GetGunByName(saved.Name);
        if (!weapon) {
            if (!saved.Name.empty()) unknown.push_back(saved);
            continue;
        }
        int shots = empty && !weapon->InfonityAmmo ? 0 : std::clamp(saved.Ile, 0, Most);
        // Two saved entries of one weapon become one with the sum of their shots, up to the limit:
        // 6000 and 5000 give 9999. Negative counts were raised to 0 before.
        if (WeaponClass* twice = MyBilbBroni->GetWeaponClassByGun(weapon)) twice->Ile = std::min(twice->Ile + shots, Most);
        else mine.push_back({weapon, shots});
    }
    // He always has the basic one, and it comes first.
    const WeaponClass& basic = AllBilibWeapons->WeaponsInf.at(0);
    // If it is there, the rotation brings it to the front and keeps the order of the others: A, B,
    // basic becomes basic, A, B. TakeInHand relies on a first entry through FiredLast.
    auto found = std::ranges::find(mine, basic.JakaBron, &WeaponClass::JakaBron);
    if (found == mine.end()) mine.insert(mine.begin(), {basic.JakaBron, 0});
    else std::rotate(mine.begin(), found, found + 1);
    const std::string held = DataCr::instance->LoadString(SavedKeys::ChosenWeapon);
    const auto chosen = std::ranges::find_if(mine, [&](const WeaponClass& one) { return one.JakaBron->weaponName == held; });
    // Null leaves the choice to the equipment. That happens after the guns were emptied, or if the
    // held weapon isn't in the list.
    MyBilbBroni->Chosen = empty || chosen == mine.end() ? nullptr : chosen->JakaBron;
}

void BiblBroniLoaderVer2::OnDisable() {
    if (!isPlayer) return;
    Actions::BeforeSaveZmienne.Remove(this, &BiblBroniLoaderVer2::SaveStanBroni);
    if (DataCr::instance) SaveStanBroni();
}

void BiblBroniLoaderVer2::SaveStanBroni() {
    List<WeaponComoser> guns = SavedGuns(*AllBilibWeapons);
    // The list is built anew from the arsenal, so a weapon that was taken out of it vanishes from
    // the save too. The unknown ones must be added after this.
    guns->clear();
    for (const WeaponClass& one : MyBilbBroni->WeaponsInf) guns->push_back({one.JakaBron->weaponName, one.Ile});
    DataCr::instance->SaveString(SavedKeys::ChosenWeapon, MyBilbBroni->Chosen ? MyBilbBroni->Chosen->weaponName : "");
    guns->insert(guns->end(), unknown.begin(), unknown.end());
}
