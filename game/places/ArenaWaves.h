#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class Bibl_Wrogow;
class DorrSpamujaceWrogow;

// A fight in waves: enemies come out of the doors, each wave harder than the last, and a perk in between. Who survives them all finds a treasure.
class ArenaWaves : public Component {
public:
    std::vector<Ref<DorrSpamujaceWrogow>> doors;
    Ref<Bibl_Wrogow> enemies;
    int waves = 3;
    Ref<Object> timer;                     // counts down to each wave and calls it
    Ref<Object> treasure, treasurePlace;   // template, where it appears
    AuthoredEvent<> won;

    int Wave() const { return wave; }      // from 1; 0 before the first one
    bool Won() const { return wave > waves; }
    int Alive();                           // enemies of this wave that are out

    void OnEnable();
    void OnDisable();
    void Start() { StartRoutine(Fight()); }

private:
    Routine Fight();
    Routine SendWave();
    void PointAtTheLast();
    void StartSpamingWave() { called = true; }
    void OnKilled(Ref<Object> enemy) { std::erase(alive, enemy); }
    void Reward();

    int wave = 0;
    bool called = false;
    std::vector<Ref<Object>> alive;
};
