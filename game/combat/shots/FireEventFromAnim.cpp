/*
 * Describes two relays that pass a clip's call to authored events.
 */
#include "game/combat/shots/FireEventFromAnim.h"

#include "engine/object/Describe.h"

DESCRIBE(ChargingFromAnim, OnCharging, Charging)
DESCRIBE(FireEventFromAnim, OnFire, Fire)
