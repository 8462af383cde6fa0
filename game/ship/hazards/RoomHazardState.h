#pragma once

#include "engine/data/Shared.h"

// What burns and hangs loose in one room, as the saved game holds it. Times are seconds.

// A cable that hangs down from three ceiling cells.
struct CableDamageState {
    int Cell = 0;                  // the leftmost one
    float IgnitionRemaining = 0;   // until it sets the middle one on fire
    float RepairProgress = 0;      // of welding
    bool HasIgnited = false;
};

struct FireCellState {
    int Cell = 0;
    float SpreadRemaining = 0;         // until it spreads along the room's edge
    float InteriorSpreadElapsed = 0;   // since it last spread inwards
    float ExtinguishProgress = 0;
    float PlantBurnElapsed = 0, PlantSpreadRemaining = 0;
    bool PlantFuel = false;            // a plant burned here
};

struct RoomHazardState {
    int Version = 1;
    float FireElapsed = 0;             // since the room caught fire
    float PlantHeatElapsed = 0;
    List<CableDamageState> Cables = New;
    List<FireCellState> Fires = New;   // in the order in which they caught
};
