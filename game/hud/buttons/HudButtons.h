#pragma once

#include "engine/object/Component.h"

class Label;

// The round buttons at the upper right, and the one that ends placing a room. The hub shows those that fit.
class HudButtons : public Component {
public:
    static inline Ref<HudButtons> instance;   // the ship's; places have a few buttons of their own
    Ref<Object> walk, map, bag, cancel;
    Ref<Label> placing;   // names the new room, on a plate

    void Pause();
    void Settings();
    void Inventory();
    void Equipment();
    void Map();
    void Walk();       // from the view of the ship back to the captain
    void Cockpit();    // sends the captain to his seat, in the view of the ship
    void Cancel();     // no more placing or moving

    void OnCreate() {
        if (walk) instance = this;
    }
};
