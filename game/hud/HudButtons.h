#pragma once

#include "engine/object/Component.h"

// The round buttons at the upper right.
class HudButtons : public Component {
public:
    void Pause();
    void Settings();
    void Inventory();
    void Crew();
    void Equipment();
    void Map();
    void ShipView();   // the whole ship, or the captain again
};
