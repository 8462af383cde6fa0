/*
 * Publishes its own object in the shared function set whenever it is enabled.
 */
#include "game/ship/SkrzyniaInventory.h"

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"

DESCRIBE(SkrzyniaInventory, MyFunctionSet)

void SkrzyniaInventory::OnEnable() { MyFunctionSet->SkrzyniaInventory = object; }
