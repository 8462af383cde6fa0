#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class Statek2D;

// All that came from one pirate ship: the ship and the pieces that broke off. It tells the battle when the last is gone.
class StatekZbiorczyKontroler : public Component {
public:
    AuthoredEvent<> OnCalyStatekZniszczony;            // once

    void ZarejestrujFragment(Ref<Statek2D> statek);
    void ZglosZniszczenieFragmentu(Ref<Statek2D> statek);

private:
    std::vector<Ref<Statek2D>> aktywneFragmenty;       // what is left
    bool juzZgloszony = false;
};
