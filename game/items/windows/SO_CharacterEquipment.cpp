/*
 * Keeps what the captain wears in two places that must agree: the slot records in
 * CharacterEquipData say what sits where, and the names in EquipedItems decide what CzyEqipowany
 * answers. EquipItem and TakeOff change both and then call Dodaj, which files the pieces as worn
 * or stored by that answer, so the name list has to change before it. Buying, setting out on a
 * trip and loading a game all go through these two. DataCr::instance has to exist, except in
 * ZabierzNaWyprawe, which checks for it.
 */
#include "game/items/windows/SO_CharacterEquipment.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/items/perks/Perk.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/DataCr.h"

DESCRIBE(SO_CharacterEquipment, Items)

static const std::string Worn = "EquipedItems";

static CharacterEquipData& Record() {
    Shared<CharacterEquipData>& record = DataCr::instance->InstDataKlas->CharacterEquipData;
    // A game without a record gets one here, so callers can use it unchecked.
    if (!record) record = New;
    return *record;
}

// The list of those slots that hold several things; none for the others.
static std::vector<EqipDataItem>* ListOf(TypEkwipunku slot) {
    if (slot == TypEkwipunku::Gadzets) return &*Record().Gadzets;
    return slot == TypEkwipunku::Pomocnik ? &*Record().Pomocnicy : nullptr;
}

void SO_CharacterEquipment::LoadEquipments() {
    static const std::string MainWeapon = "Gun1";
    EqipDataItem* main = Record().GetEkwipunekFromEqipDataItemsList_ByType(TypEkwipunku::BronGlowna);
    if (!main) Record().EqipDataItemsList->push_back({MainWeapon, TypEkwipunku::BronGlowna});
    if (!main || main->name == MainWeapon) return;
    // The slot gets its own weapon back in the same step that hands over the old name. Only a
    // weapon of the extra slot is then put on again.
    Ref<SO_Equipment_Item> other = GetEquipmentItem(std::exchange(main->name, MainWeapon));   // older games had any weapon there
    if (other && other->TypEkwipunku == TypEkwipunku::BronExtra) EquipItem(*other);
}

Ref<SO_Equipment_Item> SO_CharacterEquipment::GetEquipmentItem(const std::string& name) const {
    auto found = std::find_if(Items.begin(), Items.end(), [&name](const auto& item) { return item && item->ItemName() == name; });
    return found == Items.end() ? nullptr : *found;
}

std::vector<Ref<SO_Equipment_Item>> SO_CharacterEquipment::Equipped(TypEkwipunku slot) const {
    std::vector<Ref<SO_Equipment_Item>> worn;
    auto add = [&](const EqipDataItem& entry) {
        if (Ref<SO_Equipment_Item> item = GetEquipmentItem(entry.name)) worn.push_back(item);   // games may name what is no more
    };
    if (const std::vector<EqipDataItem>* list = ListOf(slot)) std::for_each(list->begin(), list->end(), add);
    else if (const EqipDataItem* one = Record().GetEkwipunekFromEqipDataItemsList_ByType(slot)) add(*one);
    return worn;
}

bool SO_CharacterEquipment::MaWolnySlot(const SO_Equipment_Item& item) const {
    // A kind with a single slot has room at any time, since EquipItem puts the former thing away.
    // For the others Equipped is counted, so names that no longer match an item take no slot.
    return !ListOf(item.TypEkwipunku) || Equipped(item.TypEkwipunku).size() < (item.TypEkwipunku == TypEkwipunku::Gadzets ? MostGadgets : MostCompanions);
}

bool SO_CharacterEquipment::EquipItem(SO_Equipment_Item& item) {
    if (item.CzyEqipowany()) return true;
    if (!MaWolnySlot(item)) return false;
    int count = item.Ile();
    if (std::vector<EqipDataItem>* list = ListOf(item.TypEkwipunku)) list->push_back({item.ItemName(), item.TypEkwipunku});
    else {
        // Equipped returns a list of its own, so TakeOff can erase records while this loop runs.
        for (const Ref<SO_Equipment_Item>& former : Equipped(item.TypEkwipunku)) TakeOff(*former);
        // Also clears entries whose name matches no item: Equipped leaves those out, so the loop
        // above didn't reach them.
        std::erase_if(*Record().EqipDataItemsList, [&item](const EqipDataItem& entry) { return entry.typEkwipunku == item.TypEkwipunku; });
        Record().EqipDataItemsList->push_back({item.ItemName(), item.TypEkwipunku});
    }
    DataCr::instance->InstDataKlas->EquipedItems->push_back(item.ItemName());
    // Has to follow the push to EquipedItems. With 5 pieces stored the total stays 5, but Dodaj
    // now finds the item worn and writes them as 5 worn and 0 stored.
    item.Dodaj(count - item.Ile());   // under its other name from now on
    Actions::CzyJestEquipd.Raise();
    return true;
}

void SO_CharacterEquipment::UnequipItem(SO_Equipment_Item& item) {
    TakeOff(item);
    Actions::CzyJestEquipd.Raise();
}

void SO_CharacterEquipment::TakeOff(SO_Equipment_Item& item) {
    std::erase(*DataCr::instance->InstDataKlas->EquipedItems, item.ItemName());
    auto same = [&item](const EqipDataItem& entry) { return entry.name == item.ItemName(); };
    if (std::vector<EqipDataItem>* list = ListOf(item.TypEkwipunku)) std::erase_if(*list, same);
    std::erase_if(*Record().EqipDataItemsList, same);
    // Adds nothing, but writes the count anew now that the name is off the list, so that worn
    // pieces become stored ones.
    item.Dodaj(0);
}

bool SO_CharacterEquipment::Buy(SO_Equipment_Item& item) {
    const Ref<MojeZasoby>& purse = MojeZasoby::instance;
    // All checks come before the first change, so a refusal leaves purse and item as they were.
    if (!item.CzyMogeKupic() || !purse || !purse->myResources->CzyMamToWZasobach(Zasoby::Coins, item.CenaZaPaczke)) return false;
    purse->myResources->ZabierzZasoby(Zasoby::Coins, item.CenaZaPaczke);
    DataCr::instance->InstDataKlas->TotalCoins = purse->myResources->GetItemsAmmount(Zasoby::Coins);
    item.Dodaj(item.IloscWPaczce);
    // With all slots taken this does nothing, the pieces stay stored, and the purchase still
    // counts as done.
    EquipItem(item);   // if there is a slot for it
    Actions::UpdateInventory.Raise();
    return true;
}

std::vector<Ref<Perk>> SO_CharacterEquipment::ZabierzNaWyprawe() {
    std::vector<Ref<Perk>> perks;
    if (!DataCr::instance) return perks;
    for (TypEkwipunku slot : {TypEkwipunku::PowerUp, TypEkwipunku::Pomocnik}) {
        for (const Ref<SO_Equipment_Item>& item : Equipped(slot)) {
            auto* helps = dynamic_cast<SO_PowerUp*>(item.get());
            if (!helps || !helps->perk || helps->Ile() < 1) continue;
            perks.push_back(helps->perk);
            // A companion gives its perk and loses nothing. A power-up pays one piece: from 2 it
            // goes to 1 and stays in its slot, from 1 it goes to 0 and leaves it.
            if (helps->CzyTowarzyszy()) continue;
            helps->Dodaj(-1);
            if (helps->Ile() < 1) UnequipItem(*helps);
        }
    }
    return perks;
}

void SO_CharacterEquipment::TakeBack(const Perk& perk) {
    for (const Ref<SO_Equipment_Item>& item : Items) {
        auto* helps = dynamic_cast<SO_PowerUp*>(item.get());
        if (!helps || helps->perk.get() != &perk || helps->CzyTowarzyszy()) continue;
        // Put on before the piece is added, so that the piece is counted as worn at once. If
        // another power-up has the slot by now, that one stays and the piece goes to the stored
        // ones.
        if (helps->Ile() < 1 && Equipped(TypEkwipunku::PowerUp).empty()) EquipItem(*helps);   // it was the last one
        helps->Dodaj(1);
    }
}

void SO_CharacterEquipment::Save(const std::string& ending) const {
    DataCr& store = *DataCr::instance;
    for (const Ref<SO_Equipment_Item>& item : Items) {
        const std::string stored = item->ItemName() + SO_Equipment_Item::Stored;
        // The total and the stored part are saved apart, since Load needs both.
        store.SaveInt(item->ItemName() + ending, item->Ile());
        store.SaveInt(stored + ending, store.LoadInt(stored));
    }
    store.SaveListString(Worn + ending, List<std::string>::New(*store.InstDataKlas->EquipedItems));
}

void SO_CharacterEquipment::Load(const std::string& ending) {
    DataCr& store = *DataCr::instance;
    if (!store.InstDataKlas->StringListDict->Contains(Worn + ending)) return;   // games of earlier days
    for (const Ref<SO_Equipment_Item>& item : Items) {
        // Everything is taken off first, so that the slots are free for the saved names below.
        if (item->CzyEqipowany() && !item->isEquipedFromStart) UnequipItem(*item);
        const std::string stored = item->ItemName() + SO_Equipment_Item::Stored;
        // Restored before Dodaj, because on a mission a weapon sends home no more than this key
        // says waited there.
        store.SaveInt(stored, store.LoadInt(stored + ending));
        // Brings the total to the saved one: with 7 saved and 2 here now, it adds 5; with 9 here,
        // it takes 2 away.
        item->Dodaj(store.LoadInt(item->ItemName() + ending) - item->Ile());
    }
    // Only now, with the counts in place, are things put on, which moves their pieces from stored
    // to worn. Names without an item are passed over.
    for (const std::string& name : store.LoadListString(Worn + ending)) {
        if (Ref<SO_Equipment_Item> item = GetEquipmentItem(name)) EquipItem(*item);
    }
}
