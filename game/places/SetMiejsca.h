#pragma once

#include <vector>

#include "engine/data/Shared.h"
#include "engine/object/Ref.h"
#include "game/common/goods/IleResourcow.h"

class SO_SetPlanety;
enum class MisionType : int;

struct RodzajMiejsca {
    enum class Rodzaj : int { Asteroida = 0, Planeta = 1, StatekPiratowDestroy = 2, StatekPirackiLabirynt = 3, StatekPirackiAreny = 4 };
};

// How one place is set up. Never saved: its area's number yields it again.
struct SetMiejsca {
    int SeedMiejsca = 0;
    int IndexIDWArea = 0;          // among the asteroid places of its area
    bool OstaniWArea = false;      // the last place of its area
    bool IsMiningPlanet = false;
    bool IsMechFinale = false;
    RodzajMiejsca::Rodzaj rodzajMiejsca = RodzajMiejsca::Rodzaj::Asteroida;
    List<MisionType> MisjeNaMiejscu = New;
    Ref<SO_SetPlanety> WybranySetPlanety;              // what kind of planet
    int LiczbaRobali = 0;                              // enemies with meat
    List<IleResourcow> ZasobyDoZespamowania = New;     // what lies on the planet
};

// The places of one area, in the order of the route. A copy has a list of its own with the same places.
struct AreaSetup {
    std::vector<Shared<SetMiejsca>> SetyMiejsc;
};
