/*
 * Makes the colour sets and their nested type known to the engine.
 */
#include "game/planet/shop/ZestawKolorow.h"

#include "engine/object/Describe.h"

DESCRIBE(ZestawKolorow::ZestawK, Kolor)
DESCRIBE(ZestawKolorow, ZestawyKolorow)
