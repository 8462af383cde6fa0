/*
 * Describes the fields of InteractiveObject, actions included, to the object system.
 */
#include "game/interaction/InteractiveObject.h"

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"

DESCRIBE(InteractiveObject, Piorytet, DystOdPlayeraZebyAktywowac, MyFunctionSkr, OnSimpleTap)
