/*
 * Makes the type and amount of IleResourcow known by name.
 */
#include "game/items/IleResourcow.h"

#include "engine/object/Describe.h"

DESCRIBE(IleResourcow, Typ, Ilosc)
