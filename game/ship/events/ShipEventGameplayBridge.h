#pragma once

#include <optional>
#include <string>

#include "engine/object/Ref.h"

class Object;

// Where play tells of troubles aboard. All fires are one event, all holes another; those end with their last source, an
// attack and a field of debris when somebody says so.
namespace ShipEventGameplayBridge {

inline constexpr const char* ShipAttackEventId = "ship-attack";
inline constexpr const char* OxygenLeakEventId = "oxygen-leak";
inline constexpr const char* DebrisFieldEventId = "debris-field";
inline constexpr const char* ShipAttackDebrisEventId = "ship-attack-debris";
inline constexpr const char* FireEventId = "ship-fire";
inline constexpr const char* CableDamageEventId = "ship-cable-damage";

void StartFire(const Ref<Object>& target);              // a burning cell
void RemoveFire(const Ref<Object>& target);
void StartCableDamage(const Ref<Object>& target);
void RemoveCableDamage(const Ref<Object>& target);
std::optional<std::string> TryStartOxygenLeak(const Ref<Object>& target);   // a hole; answers the event's id
bool TryResolveOxygenLeak(const Ref<Object>& target);

bool TryStartShipAttack(const Ref<Object>& target);
bool TryAddShipAttackTarget(const Ref<Object>& target);   // an attacker
bool TryRemoveShipAttackTarget(const Ref<Object>& target);
bool TryResolveShipAttack();

bool TryStartDebrisField(const Ref<Object>& target);
bool TryResolveDebrisField();
bool TryAddShipAttackDebrisTarget(const Ref<Object>& target);
bool TryRemoveShipAttackDebrisTarget(const Ref<Object>& target);

}
