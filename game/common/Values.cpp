/*
 * Lists for each value asset the one field it describes.
 */
#include "game/common/Values.h"

#include "engine/object/Describe.h"

DESCRIBE(Bool_Var, Value)
DESCRIBE(Int_Var, Value)
DESCRIBE(Float_Var, Value)
DESCRIBE(Vector3Var, position)
DESCRIBE(ColorAr_Var, Value)
DESCRIBE(LayerMask_Var, Value)
