/*
 * Names the component's three references for DESCRIBE and adds no behaviour of its own.
 */
#include "game/crew/tasks/PomocnikPlayera.h"

#include "engine/object/Describe.h"
#include "game/captain/carrying/TakeZasobyCollector.h"
#include "game/common/MyFunction.h"
#include "game/planet/shop/AsortymentSklepu.h"

DESCRIBE(PomocnikPlayera, Asortyment_, MyFunction_, TakeZasobyCollectorSkr)
