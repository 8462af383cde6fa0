#pragma once

#include <vector>

#include "engine/object/Asset.h"
#include "game/items/store/Zasoby.h"

// The lander's hold.
class MagazynStatku : public Asset {
public:
    std::vector<Zasoby::ItemType> CoNaStatku;   // what is aboard, in order of loading
    void Dodanie(Zasoby::ItemType type, int amount);   // loads it, and shows it
    void SaveToCoMam();                         // by name, under "CoNaStatku"
    void LoadToCoMialemNaStatku();
};
