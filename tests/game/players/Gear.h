#pragma once

#include <algorithm>
#include <filesystem>
#include <string>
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
#include "game/save/SaveSlotService.h"

// Before it begins, a game of somebody who got to that zone, or nearly (KEEN_GAMES kept it). False: there is none, it is too early.
inline bool TakeLaterGame(int zone) {
    constexpr int First = 6;
    for (; zone >= First; --zone) {
        const std::string game = "tests/game/fixtures/zone-" + std::to_string(zone) + ".json";
        if (std::filesystem::exists(game)) return std::filesystem::copy_file(game, SaveSlotService::GetSavePath(0));
    }
    return false;
}

// One from each of the zone's places before.
inline void WinPerks(int places) {
    PerkData& perks = *GameMenager::instance->PerkDataSO;
    for (int place = 0; place < places; ++place) perks.DodajPerkiZdobytePozaGra(Random::Of(perks.Found())->name);
}

// What he has by then: a crew, perks, and whatever his purse has paid for.
inline void Equip(int zone, int placesBefore) {
    constexpr int CoinsAZone = 35;
    const int crew = 3 + zone / 2;
    while (static_cast<int>(DataCr::instance->InstDataKlas->DictMyZaloganci->size()) < crew) ZalogaManager::TrzoeNowegoZaloganta();
    WinPerks(placesBefore);
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, CoinsAZone * zone);
    SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
    std::vector<Ref<SO_Equipment_Item>> offers = gear.Items;
    while (!offers.empty()) {
        const Ref<SO_Equipment_Item> item = Random::Of(offers);
        std::erase(offers, item);
        if (item->CzyMogeKupic() && gear.MaWolnySlot(*item) && gear.Buy(*item)) gear.EquipItem(*item);
    }
}
