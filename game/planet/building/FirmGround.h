#pragma once

#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "game/save/records/PlanetCell.h"

// Nobody digs away the cell on which a building of the captain's planet stands, or is to stand.
class FirmGround : public Component {
public:
    void Hold();   // the one below it now: sites and buildings find their place a moment after they were made
    void OnEnable() { CallLater("Hold", 0.1f, 1); }
    void OnDisable();

private:
    void Release();
    Shared<PlanetCell> below;
    bool isRock = false;   // the hammer can't break it anyway, but bombs do
};
