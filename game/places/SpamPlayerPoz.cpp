/*
 * Describes the marker component, which has no fields to set.
 */
#include "game/places/SpamPlayerPoz.h"

#include "engine/object/Describe.h"

DESCRIBE(SpamPlayerPoz)
