#pragma once

#include <algorithm>
#include <vector>

#include "engine/math/Random.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/DataCr.h"

// What he has by then: a crew, a perk from each of the zone's places before, and whatever his purse has paid for.
inline void Equip(int zone, int placesBefore) {
    constexpr int CoinsAZone = 35;
    const int crew = 3 + zone / 2;
    while (static_cast<int>(DataCr::instance->InstDataKlas->DictMyZaloganci->size()) < crew) ZalogaManager::TrzoeNowegoZaloganta();
    PerkData& perks = *GameMenager::instance->PerkDataSO;
    for (int place = 0; place < placesBefore; ++place) perks.DodajPerkiZdobytePozaGra(Random::Of(perks.Found())->name);
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, CoinsAZone * zone);
    SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
    std::vector<Ref<SO_Equipment_Item>> offers = gear.Items;
    while (!offers.empty()) {
        const Ref<SO_Equipment_Item> item = Random::Of(offers);
        std::erase(offers, item);
        if (item->CzyMogeKupic() && gear.MaWolnySlot(*item) && gear.Buy(*item)) gear.EquipItem(*item);
    }
}
