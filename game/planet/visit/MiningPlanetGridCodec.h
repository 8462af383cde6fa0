#pragma once

#include <string>
#include <string_view>

#include "engine/data/Shared.h"
#include "game/save/records/GridPlacement.h"

// The terrain of a mining planet as one text in the saved game. What can't be unpacked throws std::runtime_error.
class MiningPlanetGridCodec {
public:
    static std::string Encode(const List<GridPlacement>& grid);   // cells without a layer are left out
    static List<GridPlacement> Decode(std::string_view packed);
};
