/*
 * Rolls which items a spawner throws out, takes them from a pool and pushes them away, then brings
 * each to rest so that it can be collected. SpawnLoot does the rolling and the push.
 * LootDropHandler runs Drop whenever its piece is enabled, which resets the body and starts
 * Settle, where the piece slows down and changes its layer.
 */
#include "game/items/loot/Loot.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/flow/GameMenager.h"
#include "game/planet/visit/MiningPlanet.h"

DESCRIBE(LootItem, ItemPrefab, MinQuantity, MaxQuantity, DropProbability, WeaponObj)
DESCRIBE(LootSpawner, lootItems, Force, SpawnLoot)
DESCRIBE(LootDropHandler, rig, MyKolider, OnDropSound, TimeT, Mnozniek, StargGravityscaleRig, PlaySound)

void LootSpawner::SpawnLoot() {
    if (GameMenager::instance && !MyFunction::Shared()->Player) return;   // the place closes: it would float over the map
    for (const LootItem& item : lootItems) {
        if ((item.WeaponObj && MiningPlanet::IsActive()) || MiningPlanet::SuppressCombatPickup(item.ItemPrefab)) continue;   // there is nobody to fight
        // A probability of 1 always drops, since no roll is above it; 0.25 passes about one roll
        // in four. One roll decides for the whole quantity.
        if (Random::Range(0.0f, 1.0f) > item.DropProbability) continue;
        // With 2 and 5 this gives 2, 3 or 4.
        int count = item.MinQuantity < item.MaxQuantity ? Random::Range(item.MinQuantity, item.MaxQuantity) : item.MinQuantity;
        for (; count > 0; --count) {
            Ref<Object> dropped = Pools::Get("P").Take(item.ItemPrefab, object->Position());
            if (Ref<PickUp_Weapon> weapon = item.WeaponObj ? dropped->Get<PickUp_Weapon>() : nullptr) {
                weapon->WeponObj = item.WeaponObj;
                weapon->SetImage(item.WeaponObj);
            }
            if (Ref<Body> body = dropped->Get<Body>()) body->AddImpulse({Random::Range(-1.0f, 1.0f) * Force, Random::Range(0.0f, 1.0f) * Force});
        }
    }
}

constexpr int Falling = 7;   // layer

void LootDropHandler::Drop() {
    // A Settle still running from an earlier drop would otherwise switch layer and stop the piece
    // in the middle of this one.
    StopRoutines();
    object->layer = Falling;
    rig->gravityScale = StargGravityscaleRig;
    rig->linearDamping = 0;   // the pool remembers its last life, which may have ended on a tow line
    rig->angularDamping = 0.05f;
    rig->SetMass(1);
    rig->SetKind(BodyKind::Dynamic);
    MyKolider->SetEnabled(true);
    StartRoutine(Settle());
    CallLater("PlaySound", Random::Range(0.01f, 0.1f));
}

void LootDropHandler::PlaySound() {
    if (OnDropSound) OnDropSound->Play(2, 1);
}

Routine LootDropHandler::Settle() {
    for (float passed = 0; passed < TimeT; passed += Time::Delta()) {
        // The same slowing at any frame rate: with 0.9, a frame of 1/60 s keeps 0.9 of the speed,
        // one of 1/30 s keeps 0.9 * 0.9 = 0.81.
        rig->SetVelocity(rig->Velocity() * std::pow(Mnozniek, Time::Delta() * 60));
        co_await NextFrame();
    }
    co_await Seconds(0.1f);
    object->layer = OnLayer::Loot;
    rig->gravityScale = 0;
    rig->SetVelocity({});
    MyKolider->SetEnabled(false);   // and on: it meets others anew
    co_await NextFrame();
    MyKolider->SetEnabled(true);
}
