/*
 * Describes the fields of the place base and the asset of planet bounds.
 */
#include "game/places/Generowanie_Miejsca.h"

#include "engine/object/Describe.h"
#include "game/places/DaneWygMiejsca.h"

DESCRIBE(DaneWygMiejsca)
DESCRIBE(Generowanie_Miejsca, Seed, CamLeftBoundry, CamRightBoundry, CamTopBoundry, CamBottomBoundry)
