#pragma once

#include "engine/data/Shared.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/Generowanie_Miejsca.h"

class Bibl_SetPlanet;
class Label;

// The space map: the player picks where the ship flies next.
class UI_Space : public Generowanie_Miejsca {
public:
    static inline Ref<UI_Space> instance;   // while it is open
    Ref<Label> progress;     // how far the way through the zone's ships is done
    Ref<Bibl_SetPlanet> planets;
    Ref<Object> miningPlanet;   // its button: there is one from the second area on

    static void Launch(Shared<Dane_O_Miejscu> place);   // from the map or the ship, at the stage that the expedition has reached
    static void LandOnNextPlanet();                     // the first of the area that isn't done
    void GoToPlanet();
    void GoToMiningPlanet();
    void GoToOwnPlanet();
    void GoToPirates();
    void GoToArena();
    void BackToShip();

    void StartGenerowanieMiejsca(int stage, int Lewel) override {}   // no hero appears on a map
    void OnCreate() { instance = this; }
    void Start();
    void Update();
};
