/*
 * Describes the bed's settings, but not who sleeps in it.
 */
#include "game/ship/rooms/Sypialnia.h"

#include "engine/object/Describe.h"

DESCRIBE(Sypialnia, SpeedWypoczynku, AddMorale, PozycjaLozka, Koldra)
