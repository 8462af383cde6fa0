#include "game/interaction/InteractiveObject.h"

#include "engine/object/Describe.h"
#include "game/save/MyFunction.h"

DESCRIBE(InteractiveObject, Piorytet, DystOdPlayeraZebyAktywowac, MyFunctionSkr, OnSimpleTap)
