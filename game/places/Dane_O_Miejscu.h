#pragma once

#include <string>

#include "engine/data/Shared.h"
#include "game/places/SetMiejsca.h"

// A place on the space map.
struct Dane_O_Miejscu {
    std::string NamePlanety;   // keys what the saved game knows of it
    int Seed = 0;
    Shared<SetMiejsca> setMiejsca;
    bool IsMiningPlanet() const { return setMiejsca && setMiejsca->IsMiningPlanet; }
};
