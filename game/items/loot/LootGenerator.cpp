/*
 * Deals a fresh random set of loot to the enemies that have a LootSpawner, after emptying what
 * they held.
 */
#include "game/items/loot/LootGenerator.h"

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/items/loot/Loot.h"

DESCRIBE(LootGenerator, Moneta1, Moneta5, LifePickUp, PickUpWeapon, BiblBroni, LootsGeneratorInEnemys)

void LootGenerator::LootsGeneratorInEnemys(const std::vector<Ref<Object>>& Enemys) {
    std::vector<Ref<LootSpawner>> carriers;
    for (const Ref<Object>& enemy : Enemys) {
        Ref<LootSpawner> carrier = enemy ? enemy->Get<LootSpawner>() : nullptr;
        if (!carrier) continue;
        // Emptied before anything is dealt, so a second call for the same group replaces its loot
        // instead of adding to it.
        carrier->ClearLootItems();
        carriers.push_back(carrier);
    }
    if (carriers.size() < Enemys.size()) Log::Message(   // machines carry nothing
        "LootGenerator: pominieto nieprawidlowe wpisy wrogow: " + std::to_string(Enemys.size() - carriers.size()), this);
    if (carriers.empty()) return Log::Warning("LootGenerator: brak poprawnych wrogow z LootSpawner.", this);
    // Draws a carrier anew for each item, so one enemy may hold several and another none.
    auto give = [&carriers](const LootItem& item) { Random::Of(carriers)->AddLootItem(item); };

    // Few single coins bring more fives, which keeps the sum between 8 and 12: 2 ones and 2 fives
    // make 12, 3 and 1 make 8, 9 and none make 9.
    int ones = Random::Range(0, 10), fives = ones <= 2 ? 2 : ones <= 7 ? 1 : 0;
    for (int i = 0; i < ones; ++i) give({Moneta1});
    for (int i = 0; i < fives; ++i) give({Moneta5});
    constexpr float WeaponChance = 0.4f;
    int weapons = BiblBroni ? static_cast<int>(BiblBroni->WeaponsInf.size()) : 0;
    // Needs two entries, as the draw skips index 0.
    if (weapons > 1 && Random::Range(0.0f, 1.0f) <= WeaponChance) {
        LootItem weapon{PickUpWeapon};
        weapon.WeaponObj = BiblBroni->WeaponsInf[static_cast<size_t>(Random::Range(1, weapons))].JakaBron;
        give(weapon);
    }
    give({LifePickUp});
}
