#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Sprite;

// The yard of the sample scene "Enemies": a button for each enemy, to meet it alone, and one that calls five at a time.
class EnemiesShow : public Component {
public:
    struct Kind {
        Ref<Object> enemy;   // template
        Ref<Sprite> icon;
    };
    std::vector<Kind> kinds;
    Ref<Object> button;      // template
    Ref<Object> bar;         // where the buttons go
    Ref<Object> place;       // where enemies appear
    Ref<Object> opening;     // holds those who are there at first
    int atOnce = 1;

    void Meet(int number);   // by its place in the list; those who were there go
    void InFives() { atOnce = atOnce == 1 ? 5 : 1; }

    void Start();

private:
    std::vector<Ref<Object>> present;
};
