#pragma once

#include "engine/object/Component.h"

class Doors;

// Between two decks: lets the captain through when he is steered up or down there, and closes behind him. Who merely
// walks across it stays above. The crew comes through, too.
class FloorHatch : public Component {
public:
    Ref<Doors> doors;
    float width = 4.5f;   // of the opening. Its middle is here, at the height of the upper floor
    bool forEnemies = false;   // it lets them through, too

    void Update();

private:
    bool ComesThrough(const Ref<Object>& member) const;
};
