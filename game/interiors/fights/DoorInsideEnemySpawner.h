#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Doors;
class InsideDorrWlaczanie;
class MyFunction;

// Keeps the fight going: when the last enemy of an interior is dead, one of its inner doors opens and lets a few more out,
// until as many came as the stage allows.
class DoorInsideEnemySpawner : public Component {
public:
    std::vector<Ref<Object>> ListaWrogow;         // templates, the easiest first
    Ref<InsideDorrWlaczanie> InsideDorrsList;     // whose doors
    Ref<MyFunction> MyFunctionsSkr;
    int iluWrogowZDrzwi = 20;                     // may still come
    bool Sprawdzaj = false;                       // it counts the dead: a second after it was switched on
    int LewelT = 0;                               // of the place

    void OnEnable();
    void OnDisable();
    void SpradzajPo1Sek() { Sprawdzaj = true; }

private:
    void NowyLewelRozpoczety(int Lewel);
    void WrogZabity(Ref<Object> Wrog);
    void SpamujeWrogowZDrzwi();
    Routine SpamujWDrzwiach(Ref<Doors> door);
};
