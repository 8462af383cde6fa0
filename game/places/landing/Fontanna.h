#pragma once

#include "engine/object/Component.h"

class EfektRozw;
class ProgressBar;
class Tile;
class WaveBossSpamer;

// A fuel fountain in a planet's ground. Woken, it fills for a while and bosses come; full and defended, it gives a canister
// of fuel.
class Fontanna : public Component {
public:
    Ref<WaveBossSpamer> Bosses;
    Ref<Object> Basin;                             // offers to wake it, until the planet breaks up; may be none
    float IleSekund = 1000, IleSekundMinelo = 0;   // s it takes, s that it has filled
    Ref<Object> PivOBjekt;                         // grows with the fuel in it
    bool BossPokonany = false;                     // the bosses are beaten
    Ref<Object> RedTriger, RedLights;              // shown while it is full and they live; when it has given its fuel
    Ref<Object> Jet;                               // runs, with its sign, until it is empty; may be none
    Ref<EfektRozw> EfektNaPuszczenie;
    Ref<Object> Kanister, PozSpam;                 // template of the canister, and where it comes out
    Ref<ProgressBar> BossLife;                     // at the top of the screen, while he sees one of them; may be none
    Ref<Tile> TileDrugiPlan;                       // back wall that it has about itself

    static bool ShowsBosses();                     // what the bosses of one have left stands at the top of the screen
    void Aktywowana();                             // the captain wakes it
    void NaPokonanieBossa();
    void WyplujPaliwo();                           // once

    void OnCreate();
    void OnDisable();
    void Update();                                 // it goes with the ground about it when the planet breaks up

private:
    Routine Fill();
    Routine ShowBosses();
    void Explain();
    void TimeIsOver();                             // he is fetched
    RoutineHandle showsBosses;
    Ref<Object> fuel;                              // its canister, once it is out
    bool woken = false, JuzZespamowana = false;
};
