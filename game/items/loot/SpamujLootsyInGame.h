#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Throws loot out where something broke.
class SpamujLootsyInGame : public Component {
public:
    static inline Ref<SpamujLootsyInGame> instance;
    std::vector<Ref<Object>> DoLosowania;   // templates to draw from

    void SpamujLotsZeSkrzyni(Vector3 Poz);
    static void Spamuj(const Ref<Object>& Prefab, Vector3 Poz);
    void OnCreate() { instance = this; }
};

// On a prop that breaks: half of them hold a weapon, a quarter other loot. Whoever breaks it calls OnDeath.
class ZPropsowSpawner : public Component {
public:
    void OnDeath();
};

// Leaves one find in its room whenever the rooms were made.
class LootInRooms : public Component {
public:
    std::vector<Ref<Object>> LootsyPrefaby;   // templates to draw from
    void OnDungeonCreated();
    void UsunZespamowane();
    void OnEnable();
    void OnDisable();
    void OnDestroy() { UsunZespamowane(); }   // or it would lie in another ship that is built there

private:
    Ref<Object> ZespamowanyLoot;
};
