#pragma once

#include <vector>
#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "engine/object/Object.h"

struct Contact;

std::vector<Ref<Object>> LeftAboard();          // what he hasn't picked up, the nearest first
void PointAtLeft(const Ref<Object>& thing);     // by an arrow
int PointAtMissedChest();                       // at the nearest; how many there are

// The device that blows up a pirate ship. Its end of life is bound to `NaKoniecZycia`.
class DetonatorStatku : public Component {
public:
    void NaKoniecZycia();      // the ship blows up, room by room, and the lander comes for the captain
    void WysadzStatek() {}     // others listen to the moment of that name
    void OnEnable();
    void OnDisable();
    void Update();             // once he sees it, he also sees what he would lose

private:
    void ShowToGuns();         // who must beat everybody doesn't wait for it
    bool seen = false;
};

// A landing pad: the captain calls the lander when he touches it, once.
class Lotnisko : public Component, public Listed<Lotnisko> {
public:
    bool Wykryty = false;                  // he did
    Ref<Object> PozycjaLadowania;          // where the lander comes down
    Ref<Object> Sign;                      // over the pad until then

    void WzywajSamolot();
    void Update();                         // tells a beginner what it is for, once the way to it is open
    void OnTriggerStay(const Contact& contact);   // who waits at its edge is drawn to where the lander takes him in

private:
    bool LiesOpenFrom(Vector2 place) const;
    bool told = false;
};
