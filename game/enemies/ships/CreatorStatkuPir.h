#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class EfektRozw;

// Brings a pirate ship into the sky of a planet, wherever there is room for it.
class CreatorStatkuPir : public Component {
public:
    Ref<Object> generujStatekTemplate;          // the ship's template; has a GenerujStatek on it or below it
    Ref<EfektRozw> EfektNaSpamowanie;           // may be none

    void StworzStek();                          // one ship, another one each time
    void SetDuzyStatek(int Seed);               // what the next one will be: large
    void SetMalyStatek(int Seed);               // or small
};
