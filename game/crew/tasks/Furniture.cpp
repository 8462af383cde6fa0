/*
 * Describes the furniture's set-up fields; who occupies it is left out.
 */
#include "game/crew/tasks/Furniture.h"

#include "engine/object/Describe.h"

DESCRIBE(Jadalnia, Siedzisko1, Siedzisko2)
DESCRIBE(Sypialnia, SpeedWypoczynku, AddMorale, PozycjaLozka)
