#pragma once

#include "engine/data/Shared.h"
#include "game/places/Places.h"

class Label;

// The space map: the player picks where the ship flies next.
class UI_Space : public Generowanie_Miejsca {
public:
    static inline Ref<UI_Space> instance;   // while it is open
    Ref<SetMiejsca> pirates;
    Ref<Label> progress;     // how far the way through the zone's ships is done

    static void Launch(Shared<Dane_O_Miejscu> place);   // from the map or the ship, at the stage that the expedition has reached
    void GoToPlanet();       // the training place
    void GoToPirates();
    void GoToArena();
    void BackToShip();

    void StartGenerowanieMiejsca(int stage, int Lewel) override {}   // no hero appears on a map
    void OnCreate() { instance = this; }
    void Start();
    void Update();
};
