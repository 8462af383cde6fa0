#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"

// Shows pirate ships of the sky, one seed after the other: Space or the right arrow for the next, the left one for the one
// before. A click shoots at what it hits.
class BattleShow : public Component {
public:
    Ref<Object> ship;        // template
    int seed = 1;
    void Start() { Show(); }
    void Update();

private:
    void Show();
    Ref<Object> shown;
};
