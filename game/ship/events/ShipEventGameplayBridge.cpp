/*
 * Passes what happens aboard to ShipEventManager under fixed ids. Fires, cable damage, oxygen
 * leaks and attack debris share one event per kind: Join begins it or adds to it, and Leave takes
 * a source out. A ship attack and a debris field have calls of their own to begin and to resolve
 * them. Join and TryStart create the manager if need be; the removing and resolving calls do
 * nothing without one.
 */
#include "game/ship/events/ShipEventGameplayBridge.h"

#include "engine/object/Object.h"
#include "game/ship/events/ShipEventManager.h"

namespace {

bool TryStart(ShipEventType eventType, const char* eventId, const Ref<Object>& target) {
    return ShipEventManager::GetOrCreate()->TryRegister(ShipEventFactory::Create(eventType, eventId, target));
}

// Begins the event with its first source.
bool Join(ShipEventType eventType, const char* eventId, const Ref<Object>& target) {
    if (!target) return false;
    Ref<ShipEventManager> events = ShipEventManager::GetOrCreate();
    // An event that exists is not started again. Create sets the target but adds no source, so the
    // first one is added here like the later ones.
    return (events->TryGetEvent(eventId) || TryStart(eventType, eventId, target)) && events->TryAddSource(eventId, target);
}

bool Leave(const char* eventId, const Ref<Object>& target, bool resolveWhenEmpty = true) {
    return ShipEventManager::Instance && ShipEventManager::Instance->TryRemoveSource(eventId, target, resolveWhenEmpty);
}

bool TryResolve(const char* eventId) { return ShipEventManager::Instance && ShipEventManager::Instance->TryResolve(eventId); }

}

void ShipEventGameplayBridge::StartFire(const Ref<Object>& target) { Join(ShipEventType::Fire, FireEventId, target); }
void ShipEventGameplayBridge::RemoveFire(const Ref<Object>& target) { Leave(FireEventId, target); }
void ShipEventGameplayBridge::StartCableDamage(const Ref<Object>& target) { Join(ShipEventType::CableDamage, CableDamageEventId, target); }
void ShipEventGameplayBridge::RemoveCableDamage(const Ref<Object>& target) { Leave(CableDamageEventId, target); }

std::optional<std::string> ShipEventGameplayBridge::TryStartOxygenLeak(const Ref<Object>& target) {
    if (!target) return {};
    Join(ShipEventType::OxygenLeak, OxygenLeakEventId, target);
    // The id is the same for all leaks, and it is returned whether or not Join added something.
    return OxygenLeakEventId;
}
bool ShipEventGameplayBridge::TryResolveOxygenLeak(const Ref<Object>& target) { return Leave(OxygenLeakEventId, target); }

bool ShipEventGameplayBridge::TryStartShipAttack(const Ref<Object>& target) { return TryStart(ShipEventType::ShipAttack, ShipAttackEventId, target); }
bool ShipEventGameplayBridge::TryAddShipAttackTarget(const Ref<Object>& target) {
    return ShipEventManager::Instance && ShipEventManager::Instance->TryAddSource(ShipAttackEventId, target);
}
// The false asks for the attack to go on without sources: the next attacker may still be behind
// his portal, or all may be hidden with the ship.
bool ShipEventGameplayBridge::TryRemoveShipAttackTarget(const Ref<Object>& target) { return Leave(ShipAttackEventId, target, false); }
bool ShipEventGameplayBridge::TryResolveShipAttack() { return TryResolve(ShipAttackEventId); }

bool ShipEventGameplayBridge::TryStartDebrisField(const Ref<Object>& target) {
    // Unlike Join this adds nothing to a field that is already there: if TryStart fails, the
    // target is left out.
    if (!target || !TryStart(ShipEventType::DebrisField, DebrisFieldEventId, target)) return false;
    ShipEventManager::Instance->TryAddSource(DebrisFieldEventId, target);
    return true;
}
bool ShipEventGameplayBridge::TryResolveDebrisField() { return TryResolve(DebrisFieldEventId); }
// Uses the type of a debris field under an id of its own, so the two are separate events.
bool ShipEventGameplayBridge::TryAddShipAttackDebrisTarget(const Ref<Object>& target) { return Join(ShipEventType::DebrisField, ShipAttackDebrisEventId, target); }
bool ShipEventGameplayBridge::TryRemoveShipAttackDebrisTarget(const Ref<Object>& target) { return Leave(ShipAttackDebrisEventId, target); }
