#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

// The clip of a strike calls these at the right moments: the sound and glow that warn, then the shot.
class ChargingFromAnim : public Component {
public:
    AuthoredEvent<> OnCharging;
    void Charging() { OnCharging.Raise(); }
};

class FireEventFromAnim : public Component {
public:
    AuthoredEvent<> OnFire;
    void Fire() { OnFire.Raise(); }
};
