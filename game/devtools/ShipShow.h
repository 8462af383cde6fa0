#pragma once

#include "engine/object/Component.h"

class EdytorMyShip;

// Builds the ship as soon as a sample scene opens.
class ShipShow : public Component {
public:
    Ref<EdytorMyShip> layout;
    void Start();
};
