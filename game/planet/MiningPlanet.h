#pragma once

#include <string>

#include "engine/data/Text.h"

struct PlanetCell;
struct PlayerData;

// Which preset and seed the current area's mining planet has.
struct MiningPlanetState {
    int Area = 0;
    int Seed = 0;
    Text PresetName;
};

// Every area after the first has one uninhabited planet, whose terrain stays dug between visits.
class MiningPlanet {
public:
    static constexpr const char* KeyPrefix = "MiningPlanet-area-";

    static std::string Key(int area) { return KeyPrefix + std::to_string(area); }   // its planet's name, everywhere
    static bool IsActive();                       // it is being visited
    static bool IsDestroyed(const std::string& key);
    static bool CanMine(const PlanetCell* cell);
    static void PrunePreviousAreas(PlayerData& data);   // forgets the mining planets of all areas but the current one
};
