#pragma once

#include <unordered_map>

#include "engine/object/Component.h"
#include "game/planet/PlanetCell.h"

// The terrain of a planet, cell by cell.
class GeneratorPlanety : public Component {
public:
    int SizeGrid_X = 0, SizeGrid_Y = 0;                       // cells
    std::unordered_map<Cell, PlanetCell> GridCellsDictionary;
};
