#include "game/crew/tasks/PomocnikPlayera.h"

#include "engine/object/Describe.h"
#include "game/captain/carrying/TakeZasobyCollector.h"
#include "game/save/MyFunction.h"

DESCRIBE(PomocnikPlayera, MyFunction_, TakeZasobyCollectorSkr)
