#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class BiblioBroni;
class PlayerWeapon;

// The range of the sample scene "Weapons": a button for each weapon, shots enough, and enemies that come again.
class WeaponsShow : public Component {
public:
    struct Group {
        Ref<Object> enemy, place;         // template, and the middle of where they stand
        int count = 1;
        float spread = 0;                 // width of that, world units
        std::vector<Ref<Object>> alive;   // not saved
        float gone = 100;                 // s since the last one fell; not saved
    };
    Ref<BiblioBroni> all;
    Ref<Object> button, bar;              // template of one that gives a weapon; what they stand in
    Ref<PlayerWeapon> holder;
    std::vector<Group> groups;

    void Take(int number);          // a weapon, by its place in the list of all

    void Start();
    void Update();
};
