#pragma once

#include <string>

#include "engine/data/Shared.h"
#include "game/places/SetMiejsca.h"

class Iko_NaMapie;

// A place on the space map.
struct Dane_O_Miejscu {
    Ref<Iko_NaMapie> ZespIkonkaNaMapie;   // its icon; none when it didn't come from the map
    Shared<SetMiejsca> setMiejsca;
    bool Odblokowany = false;             // it lies in the current area
    bool Zaznaczony = false;              // it is the selected one
    bool Zdobyta = false;                 // taken, and the map has shown it
    bool PokazEfektZdobycia = false;      // taken, and the map has yet to show it
    std::string NamePlanety;              // keys what the saved game knows of it
    int Seed = 0;
    std::string RouteNodeId;              // its place on the area's route; none: it is on no route
    int RouteOrder = 0;                   // which stage; -1 for the mining planet
    RodzajMiejsca::Rodzaj Rodzaj = RodzajMiejsca::Rodzaj::Asteroida;

    // What the saved game knows of it from the last visit
    bool Zbadana = false;                 // explored
    List<IleResourcow> ListaResourcow = New, DoZespamowania = New;   // in the ground; still to be put there
    int IleWrogowZMiesem = 0;             // enemies with meat

    bool IsMiningPlanet() const { return setMiejsca && setMiejsca->IsMiningPlanet; }
    bool IsOnRoute() const { return !RouteNodeId.empty() && !IsMiningPlanet(); }
};
