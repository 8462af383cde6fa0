/*
 * Gives the captain the first main weapon of the equipment and the extra one that he wears, with
 * the shots counted there. The main weapon is loaded first, because saving takes the second entry
 * for the extra one and writes back its shots alone.
 */
#include "game/combat/guns/BilbBroniLoader.h"

#include "engine/object/Describe.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/DataCr.h"

DESCRIBE(BilbBroniLoader, MyBilbBroni, isPlayer)

static SO_CharacterEquipment& Shop() { return *Assets::Find<SO_CharacterEquipment>("Captain/Equipment"); }

void BilbBroniLoader::OnCreate() {
    if (isPlayer && DataCr::instance) LoadWeapons();
}

void BilbBroniLoader::LoadWeapons() {
    MyBilbBroni->WeaponsInf.clear();
    auto take = [&](const Ref<SO_Equipment_Item>& item) {
        auto* weapon = dynamic_cast<SO_Weapon*>(item.get());
        if (weapon) MyBilbBroni->WeaponsInf.push_back({weapon->weaponObject, weapon->SO_Equipment_Item::Ile()});
        return weapon != nullptr;
    };
    for (const Ref<SO_Equipment_Item>& item : Shop().Items) {
        // The slot is tested before take, which adds the weapon as it answers. An item that is no
        // weapon doesn't end the search.
        if (item->TypEkwipunku == TypEkwipunku::BronGlowna && take(item)) break;
    }
    const Shared<CharacterEquipData>& worn = DataCr::instance->InstDataKlas->CharacterEquipData;
    const EqipDataItem* extra = worn ? worn->GetEkwipunekFromEqipDataItemsList_ByType(TypEkwipunku::BronExtra) : nullptr;
    if (extra) take(Shop().GetEquipmentItem(extra->name));
}

void BilbBroniLoader::OnDisable() {
    if (isPlayer && DataCr::instance) SaveStanBroni();
}

void BilbBroniLoader::SaveStanBroni() {
    // With fewer than two weapons there is no extra one whose shots could have changed.
    if (MyBilbBroni->WeaponsInf.size() < 2) return;
    const WeaponClass& extra = MyBilbBroni->WeaponsInf[1];
    for (const Ref<SO_Equipment_Item>& item : Shop().Items) {
        auto* weapon = dynamic_cast<SO_Weapon*>(item.get());
        // The arsenal keeps no item, so the item is found again by its weapon object.
        if (weapon && weapon->weaponObject == extra.JakaBron) weapon->SaveIle(extra.Ile, true);
    }
}
