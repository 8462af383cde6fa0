#pragma once

#include "engine/camera/CameraRig.h"
#include "engine/math/Rect.h"

// On the follow camera: while it follows the captain through the rooms of his ship, the view shows all of the ship from
// engines to nose, if that isn't too far away, and otherwise whole decks below the counters, and little of the space beside
// them. During an attack it shows more, and follows him up and down.
class ShipFraming : public Component, public CameraOverrider {
public:
    static Bounds Hull();   // all rooms, with the roof, engines and nose around them

    int OverrideOrder() const override { return 500; }   // before the limits of the place
    float OverrideHalfHeight(float wanted, float seconds) override;
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;

private:
    float wider = 0, widening = 0;   // world units of half height
    Vector2 place, velocity;
    bool framed = false;
};
