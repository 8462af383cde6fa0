#pragma once

#include <vector>

#include "engine/object/Component.h"

class EfektRozw;
class LootSpawner;
class Pool;

// It takes coins and gives whatever it likes, a few times.
class WishingWell : public Component {
public:
    int Price = 20;                        // coins for a wish
    int Wishes = 4;
    std::vector<Ref<LootSpawner>> Gifts;   // one of them each time
    Ref<Object> Button;                    // gone once it has given them all
    Ref<EfektRozw> Splash;

    void Wish();
    void OnTaken(Pool&);                  // it sinks to the ground

private:
    Routine Grant();
    int left = 0;
};
