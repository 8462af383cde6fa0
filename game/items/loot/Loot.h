#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class AudioEvent_;
class Body;
class Collider;
class Pool;
class WeaponObject;

// What may be found, and how much of it.
struct LootItem {
    Ref<Object> ItemPrefab;                 // template
    int MinQuantity = 1, MaxQuantity = 1;   // the larger one is never reached, unless they are equal
    float DropProbability = 1;
    Ref<WeaponObject> WeaponObj;            // what a weapon pick-up shows; none: as authored
};

// Throws out what it holds: enemies when they die, chests when they are opened.
class LootSpawner : public Component {
public:
    std::vector<LootItem> lootItems;
    float Force = 100;
    void AddLootItem(LootItem newItem) { lootItems.push_back(std::move(newItem)); }
    void ClearLootItems() { lootItems.clear(); }
    void SpawnLoot();

    void OnCreate() { authored = lootItems; }
    void OnTaken(Pool&) { lootItems = authored; }   // in its last life somebody may have dealt it other things

private:
    std::vector<LootItem> authored;
};

// Loot that was thrown out: it flies, slows down, hangs where it is then, and can be collected.
class LootDropHandler : public Component {
public:
    Ref<Body> rig;
    Ref<Collider> MyKolider;
    Ref<AudioEvent_> OnDropSound;
    float TimeT = 1;                  // s of slowing down
    float Mnozniek = 0.9f;            // of its speed, in a 60th of a second
    float StargGravityscaleRig = 4;
    void PlaySound();
    void Drop();                      // again, where it is now
    void OnEnable() { Drop(); }

private:
    Routine Settle();
};
