#pragma once

#include <vector>

#include "engine/object/Component.h"

class StatusCheck;

// Now and then the captain remarks on the ship's condition: the most urgent one of the checks below it that holds. Not
// while he speaks, and not while the ship is busy.
class ShipStatusAnnouncer : public Component {
public:
    float checkInterval = 30;                 // s between two rounds
    std::vector<Ref<StatusCheck>> checks;     // the most urgent first

    void Start();

private:
    Routine Announce();
};
