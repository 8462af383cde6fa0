#pragma once

#include <vector>

#include "engine/object/Component.h"

class BiblioBroni;

// Deals loot out among a group of enemies: some ten coins, at times a weapon, and one heart.
class LootGenerator : public Component {
public:
    Ref<Object> Moneta1, Moneta5, LifePickUp, PickUpWeapon;   // templates: a coin, five coins, a heart, a weapon
    Ref<BiblioBroni> BiblBroni;                               // weapons to draw from; not the first one

    void LootsGeneratorInEnemys(const std::vector<Ref<Object>>& Enemys);
};
