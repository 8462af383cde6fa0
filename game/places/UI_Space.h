#pragma once

#include "game/places/Places.h"

// The space map: the player picks where the ship flies next.
class UI_Space : public Generowanie_Miejsca {
public:
    static inline Ref<UI_Space> instance;   // while it is open
    Ref<SetMiejsca> pirates;

    static void Open();      // from the ship
    void GoToPlanet();       // the training place
    void GoToPirates();
    void GoToArena();
    void BackToShip();

    void StartGenerowanieMiejsca(int stage, int Lewel) override {}   // no hero appears on a map
    void OnCreate() { instance = this; }
    void Update();
};
