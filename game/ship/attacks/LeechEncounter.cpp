/*
 * Keeps the books of one leech attack: the worms, their parts, the swarm they release, and what of
 * it the ship's event counts as targets. New worms and swarm enemies come in through the callbacks
 * set in Track, and each arrival leads to SyncTargets, which compares the living with the last
 * known targets and passes on only the differences. Red arrows follow the heads alone. A pause
 * switches the worms off and remembers which objects to wake, while the swarm is given up for
 * good.
 */
#include "game/ship/attacks/LeechEncounter.h"

#include <algorithm>
#include <utility>

#include "engine/object/Object.h"
#include "engine/object/Pool.h"
#include "game/common/fights/Contracts.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/hints/PointerManager.h"
#include "game/ship/events/ShipEventGameplayBridge.h"

template <class T>
static bool Has(const std::vector<Ref<T>>& all, const Ref<T>& one) {
    return std::ranges::find(all, one) != all.end();
}

LeechEncounter::LeechEncounter() : Root(Object::Create("Pirate Leech - ship attack encounter")) {}

LeechEncounter::~LeechEncounter() {
    // Set before anything is taken down, so that EnemyDisabled leaves the swarm list alone while
    // it is being cleared.
    Suspended = true;
    ClearPointers();
    for (const Ref<Object>& target : std::exchange(targets, {})) ShipEventGameplayBridge::TryRemoveShipAttackTarget(target);
    for (const Ref<PirateLeechBoss2D>& leech : worms) {
        if (!leech) continue;
        // These callbacks hold a bare pointer to this encounter, so they must be gone before it
        // is.
        leech->FragmentCreated.Clear();
        leech->SwarmEnemySpawned.Clear();
        Destroy(Ref<Object>(leech->object));
    }
    DespawnSwarm();
    if (Root) Destroy(Root);
}

void LeechEncounter::Track(Ref<PirateLeechBoss2D> leech) {
    // A worm that is already known must not get the callbacks twice.
    if (!leech || Has(worms, leech)) return;
    worms.push_back(leech);
    LastPartPosition = leech->object->Position();
    // The head sits on the worm's own object, so it is taken separately from the chain; the check
    // below keeps it from being listed twice.
    if (const Ref<PirateLeechPart2D> head = leech->object->Get<PirateLeechPart2D>()) parts.push_back(head);
    for (const Ref<PirateLeechPart2D>& part : leech->Chain()) {
        if (part && !Has(parts, part)) parts.push_back(part);
    }
    // A piece that is cut off becomes a worm of its own, with the same callbacks, so its own
    // pieces are tracked too.
    leech->FragmentCreated.Add([this](Ref<PirateLeechBoss2D> rear) { Track(rear); });
    leech->SwarmEnemySpawned.Add([this](Ref<Object> enemy) { TrackSwarm(enemy); });
    SyncTargets();
}

void LeechEncounter::TrackSwarm(Ref<Object> enemy) {
    if (enemy && !Has(swarm, enemy)) swarm.push_back(enemy);
    SyncTargets();
}

void LeechEncounter::AddPart(const Ref<PirateLeechPart2D>& part) {
    if (part && !part->Destroyed && part->object->Active()) current.emplace_back(part->object);
}

void LeechEncounter::SyncTargets() {
    // Rebuilt from nothing each time, so whatever died or was switched off drops out by itself.
    current.clear();
    currentHeads.clear();
    for (const Ref<PirateLeechBoss2D>& leech : worms) {
        if (!leech || !leech->object->Active() || leech->State == PirateLeechBoss2D::BossState::Death) continue;
        currentHeads.emplace_back(leech->object);
        AddPart(leech->object->Get<PirateLeechPart2D>());
        for (const Ref<PirateLeechPart2D>& part : leech->Chain()) AddPart(part);
    }
    // Swarm enemies go back to a pool and may be reused, so an inactive one must not stay listed
    // here.
    std::erase_if(swarm, [](const Ref<Object>& enemy) { return !enemy || !enemy->Active(); });
    current.insert(current.end(), swarm.begin(), swarm.end());
    // If A and B were targets and now B and C are, A is removed, C is added and B isn't touched.
    for (const Ref<Object>& target : targets) {
        if (!Has(current, target)) ShipEventGameplayBridge::TryRemoveShipAttackTarget(target);
    }
    for (const Ref<Object>& target : current) {
        if (!Has(targets, target)) ShipEventGameplayBridge::TryAddShipAttackTarget(target);
    }
    targets = current;
    SyncPointers();
}

// --- Arrows -----------------------------------------------------------------------------------------------------------

void LeechEncounter::SyncPointers() {
    // Arrows set with the former manager are withdrawn there first, before the new one is taken
    // over.
    if (PointerManager::instance != pointerManager) {
        ClearPointers();
        pointerManager = PointerManager::instance;
    }
    if (!pointerManager) return;
    std::erase_if(pointerTargets, [this](const Ref<Object>& target) {
        if (Has(currentHeads, target)) return false;
        // The predicate also takes the arrow away, so list and screen change together.
        pointerManager->RemovePointer(target);
        return true;
    });
    // Without the arrow template or the pool nothing is noted down, so a later sync tries again.
    if (!pointerManager->SmallArrowRed || !Pools::Find("GUI")) return;
    for (const Ref<Object>& leech : currentHeads) {
        // The manager may have dropped an arrow by itself. Then it is set again, but the head
        // isn't listed twice.
        if (Has(pointerTargets, leech) && pointerManager->IsThisTargetOnTheList(leech)) continue;
        pointerManager->AddPointer(leech, pointerManager->SmallArrowRed, true, true, false, 0.02f, false, false);
        if (!Has(pointerTargets, leech)) pointerTargets.push_back(leech);
    }
}

void LeechEncounter::ClearPointers() {
    for (const Ref<Object>& target : std::exchange(pointerTargets, {})) {
        if (pointerManager) pointerManager->RemovePointer(target);
    }
}

// --- Its end, and its pauses ------------------------------------------------------------------------------------------

bool LeechEncounter::HasEnemies() {
    bool any = false;
    for (const Ref<PirateLeechPart2D>& part : parts) {
        if (!part || !part->object->Active()) continue;
        // The last active part in the list gives the position. Once none is left the root stays
        // where that one was last seen.
        LastPartPosition = part->object->Position();
        any = true;
    }
    if (Root) Root->SetPosition(LastPartPosition);
    return any;
}

int LeechEncounter::HitPoints() const {
    int sum = 0;
    // Sums over every part ever tracked, not only active ones; a part that is gone counts 0.
    for (const Ref<PirateLeechPart2D>& part : parts) sum += part ? part->HitPoints() : 0;
    return sum;
}

void LeechEncounter::EnemyDisabled(const Ref<Object>& enemy) {
    // While the encounter is suspended its own clearing switches enemies off, and that must not
    // change the list.
    if (!Suspended) std::erase(swarm, enemy);
}

void LeechEncounter::KillSwarm() {
    // Goes through a copy, because a death can lead to EnemyDisabled, which erases from the swarm.
    for (const Ref<Object>& enemy : std::vector(swarm)) {
        const Ref<ITakeDamage> life = enemy && enemy->Active() ? enemy->Get<ITakeDamage>() : nullptr;
        if (!life) continue;
        // Damage equal to the remaining hit points, and at least 1 so that the hit is never empty.
        DamageInfo end(Root, std::max(life->HitPoints(), 1), 0, {0, 1}, 0, DamageType::Pocisk);
        life->TakeDamage(end);
    }
}

void LeechEncounter::WearOut() {
    WornOut = true;
    for (const Ref<PirateLeechBoss2D>& leech : worms) {
        if (leech) leech->KillBoss();
    }
}

void LeechEncounter::DespawnSwarm() {
    for (const Ref<Object>& enemy : std::exchange(swarm, {})) {
        // Taken out of both lists as well, so the next sync doesn't report the same enemy as
        // removed again.
        std::erase(targets, enemy);
        std::erase(current, enemy);
        if (!enemy) continue;
        ShipEventGameplayBridge::TryRemoveShipAttackTarget(enemy);
        if (PointerManager::instance) PointerManager::instance->RemovePointer(enemy);
        // Only what this pool handed out may be given back to it.
        if (Pool* pool = Pools::Find("P"); pool && pool->Gave(enemy)) pool->GiveBack(enemy);
    }
}

void LeechEncounter::SetActive(bool active) {
    Suspended = !active;
    if (active) {
        // The list is emptied as it is used, so nothing is woken twice. The targets and arrows
        // withdrawn by the pause come back through SyncTargets.
        for (const Ref<Object>& one : std::exchange(paused, {})) {
            if (one) one->SetActive(true);
        }
        return SyncTargets();
    }
    ClearPointers();
    paused.clear();
    DespawnSwarm();
    for (const Ref<PirateLeechBoss2D>& leech : worms) {
        // A worm that was already switched off isn't noted, so resuming doesn't bring it back.
        if (!leech || !leech->object->ActiveSelf()) continue;
        for (const Ref<PirateLeechPart2D>& part : leech->Chain()) {
            if (part && part->object->ActiveSelf()) paused.emplace_back(part->object);
        }
        paused.emplace_back(leech->object);
    }
    // Switched off only after all have been collected, so the test for active objects sees the
    // state before the pause.
    for (const Ref<Object>& one : paused) one->SetActive(false);
    for (const Ref<Object>& target : std::exchange(targets, {})) ShipEventGameplayBridge::TryRemoveShipAttackTarget(target);
}
