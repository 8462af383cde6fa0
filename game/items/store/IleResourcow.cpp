/*
 * Describes the fields Typ and Ilosc of IleResourcow to the engine.
 */
#include "game/items/store/IleResourcow.h"

#include "engine/object/Describe.h"

DESCRIBE(IleResourcow, Typ, Ilosc)
