/*
 * Describes the type and count that make up an amount.
 */
#include "game/common/goods/IleResourcow.h"

#include "engine/object/Describe.h"

DESCRIBE(IleResourcow, Typ, Ilosc)
