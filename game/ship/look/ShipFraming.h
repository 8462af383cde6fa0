#pragma once

#include "engine/camera/CameraRig.h"

// On the follow camera: while the captain is in a room of his ship, the view shows whole decks below the counters, and
// little of the space beside the ship. During an attack it shows more, and follows him up and down.
class ShipFraming : public Component, public CameraOverrider {
public:
    int OverrideOrder() const override { return 500; }   // before the limits of the place
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;

private:
    Vector2 place, velocity;
    bool framed = false;
};
