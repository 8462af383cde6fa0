#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "engine/physics/Layers.h"

class LineRenderer;
class ParticleSystem;

// A beam that notices who crosses it: a trap's trigger. It shines along its object's x axis, goes out for a moment when it
// has seen somebody, and comes back.
class LaserWykrywacz : public Component, public Listed<LaserWykrywacz> {
public:
    AuthoredEvent<> Aktywacja;            // the beam comes on
    AuthoredEvent<> Widze;                // somebody crosses it; without listeners it stays on
    LayerMask Maska;                      // what stops it
    float Dystans = 10;                   // its length
    Ref<LineRenderer> Line;
    float PoWykryciuZrobPrzerwe = 1;      // s until it comes back
    Ref<ParticleSystem> PartStart, PartEnd;   // at its ends

    void WlaczLaserF();                   // on
    void WylaczLaser();                   // off

    static bool Watches(Vector2 place);   // who stands there would be in the beam of one

    void OnEnable();
    void OnDisable();
    void Update();

private:
    bool WlaczLaser = false;              // it has seen somebody since it came on
};
