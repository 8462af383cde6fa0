/*
 * Throws out random loot for crates and broken props, and leaves one find in each dungeon room.
 * Draw picks a template or null, and the callers accept null as nothing to place. Pieces come from
 * the pool "P"; LootInRooms remembers its own so that it can give it back.
 */
#include "game/items/loot/SpamujLootsyInGame.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "game/common/Actions.h"
#include "game/items/loot/SpamujWeaponsInGame.h"
#include "game/planet/visit/MiningPlanet.h"

DESCRIBE(SpamujLootsyInGame, DoLosowania)
DESCRIBE(ZPropsowSpawner, OnDeath)
DESCRIBE(LootInRooms, LootsyPrefaby)

static Ref<Object> Draw(const std::vector<Ref<Object>>& templates) {
    return templates.empty() ? nullptr : Random::Of(templates);
}

void SpamujLootsyInGame::Spamuj(const Ref<Object>& Prefab, Vector3 Poz) {
    // Also keeps back what MiningPlanet suppresses during a mining visit.
    if (!Prefab || MiningPlanet::SuppressCombatPickup(Prefab)) return;
    Ref<Object> loot = Pools::Get("P").Take(Prefab, Poz);
    constexpr float Force = 50;
    // Sideways between -50 and 50, and from 0 to 50 in Y, so loot is never thrown downwards.
    if (Ref<Body> body = loot ? loot->Get<Body>() : nullptr) body->AddImpulse({Random::Range(-1.0f, 1.0f) * Force, Random::Range(0.0f, 1.0f) * Force});
}

void SpamujLootsyInGame::SpamujLotsZeSkrzyni(Vector3 Poz) { Spamuj(Draw(DoLosowania), Poz); }

void ZPropsowSpawner::OnDeath() {
    // Range leaves out its upper end, so this is 0 or 1. The second draw halves the other half: a
    // quarter give loot and a quarter nothing. If the weapon spawner is missing, its half gives
    // nothing either.
    if (Random::Range(0, 2) == 0) {
        if (SpamujWeaponsInGame::instance) SpamujWeaponsInGame::instance->SpamujBronZeSkrzyni(object->Position());
    } else if (Random::Range(0, 2) == 0 && SpamujLootsyInGame::instance) {
        SpamujLootsyInGame::instance->SpamujLotsZeSkrzyni(object->Position());
    }
}

// Paired with OnDisable, so a room that is switched off gets no call.
void LootInRooms::OnEnable() { Actions::CreateLootsInDungeon.Add(this, &LootInRooms::OnDungeonCreated); }
void LootInRooms::OnDisable() { Actions::CreateLootsInDungeon.Remove(this, &LootInRooms::OnDungeonCreated); }

void LootInRooms::OnDungeonCreated() {
    // The old find goes first, or rebuilt rooms would gather one more each time.
    UsunZespamowane();
    if (Ref<Object> loot = Draw(LootsyPrefaby)) ZespamowanyLoot = Pools::Get("P").Take(loot, object->Position());
}

void LootInRooms::UsunZespamowane() {
    if (ZespamowanyLoot && Pools::Of(ZespamowanyLoot)) GiveBackOrDestroy(ZespamowanyLoot);
    // Forgotten in any case, so a later call, such as the one from OnDestroy, finds nothing to
    // give back.
    ZespamowanyLoot = nullptr;
}
