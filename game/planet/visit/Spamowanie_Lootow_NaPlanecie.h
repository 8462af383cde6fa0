#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class GeneratorPlanety;
class TilemapControl;

// Strews one kind of loot over a planet's surface, wherever there is room to stand, while it is on.
class Spamowanie_Lootow_NaPlanecie : public Component {
public:
    Ref<Object> PrefabDoSpamowania;
    Ref<TilemapControl> TilesWKtorymMaSieZespamowac;   // the ground
    float gaps = 0;                                    // share of the places where nothing lies
    std::vector<Ref<Object>> Zespamowane;

    void Spamuj();
    std::vector<Cell> DostepnePozycje() const;         // above the ground, with another free cell over them

    void Start() { CallLater("Spamuj", 1); }
    void OnDisable();
};

// Events of scenes may name it. There is nothing left for it to look for: SpamPozNaPlanecie knows where there is room.
class FindSpamPozOnPlanet : public Component {
public:
    Ref<GeneratorPlanety> generatorPlanety;
    void SzukajPozycji() {}
};
