/*
 * Has the layout load its objects once, at the start.
 */
#include "game/devtools/ShipShow.h"

#include "engine/object/Describe.h"
#include "game/ship/layout/EdytorMyShip.h"

DESCRIBE(ShipShow, layout)

void ShipShow::Start() { layout->LoadAllZRzeczZ_OB_ObiektyZesp(false); }
