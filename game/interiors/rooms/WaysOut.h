#pragma once

#include <string>

#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "engine/object/Object.h"

struct Contact;

// What lies aboard and is worth the way, as pictures and numbers, with arrows; empty: nothing. Little things count within a few steps.
// Whoever has been sent back goes again only for a chest.
std::string LootLeft(Vector2 from, float aFewSteps, bool sentBefore);

// The device that blows up a pirate ship. Its end of life is bound to `NaKoniecZycia`. No fight sets it off: shots fly past it until he
// has been in its room in peace, for long enough to read what may go with the ship. Guns find it once he has stood beside it for as long
// and nothing else is left aboard, or while he fires himself. Who stays beside it for much longer means it, also amid a fight.
class DetonatorStatku : public Component {
public:
    void NaKoniecZycia();      // the ship blows up, room by room, and the lander comes for the captain
    void WysadzStatek() {}     // others listen to the moment of that name
    void OnDisable();
    void Update();

private:
    void TellWhatGoesWithIt();
    bool told = false;
    float inPeaceFor = 0, besideFor = 0;   // s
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
