#pragma once

#include "engine/object/Component.h"

class EfektRozw;
class GenerujStatek;

// Brings a pirate ship into the sky of a planet, wherever there is room for it.
class CreatorStatkuPir : public Component {
public:
    Ref<GenerujStatek> generujStatekTemplate;   // on the ship's template
    Ref<EfektRozw> EfektNaSpamowanie;           // may be none

    void StworzStek();                          // one ship, another one each time
    void SetDuzyStatek(int Seed);               // what the next one will be: large
    void SetMalyStatek(int Seed);               // or small
};
