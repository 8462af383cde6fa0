/*
 * Finishes a generated ship: ropes choose holders in list order, each taking the nearest one left,
 * and pictures take their sorting order from the grid cell they stand on.
 */
#include "game/enemies/ships/ShipDetails.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "game/planet/grid/GridManager.h"
#include "game/scenery/hanging/Ropes.h"

DESCRIBE(WlacznikLinWStatku, NaKoniecGenerowania)
DESCRIBE(sortOrder, SpriteRendererSkr)

void WlacznikLinWStatku::NaKoniecGenerowania() {
    AllLinaRef = object->GetAllBelow<LineRef>();
    AllLinaUchwyt = object->GetAllBelow<OnEnableAddToLinaUchwyt>();
    Log::Message("Liczba LineRef: " + std::to_string(AllLinaRef.size()) + ", Liczba Uchwytów: " + std::to_string(AllLinaUchwyt.size()), this);
    for (const Ref<LineRef>& rope : AllLinaRef) {
        const Vector3 end = rope->object->Position();
        auto nearest = std::ranges::min_element(AllLinaUchwyt, {}, [&](const Ref<OnEnableAddToLinaUchwyt>& holder) { return Distance(holder->object->Position(), end); });
        // No holder is left: with five ropes and three holders, the last two ropes end here.
        if (nearest == AllLinaUchwyt.end()) {
            rope->Wylacz();
            continue;
        }
        rope->ZaczepDo((*nearest)->object);
        (*nearest)->OnDisableEvent.Add(rope, &LineRef::OnUchwytDisable);
        // Comes last because nearest points into this list; a holder thus gets one rope at most.
        AllLinaUchwyt.erase(nearest);
    }
}

// Cell (5, 2) gives 5 - 2000 = -1995 and (5, 1) gives -995. The order is set on enabling, not as
// the object moves.
void sortOrder::OnEnable() {
    if (MyGlobalGrid::Instance) SpriteRendererSkr->order = CalculateSortingOrder(MyGlobalGrid::Instance->grid->WorldToCell(object->Position()));
}
