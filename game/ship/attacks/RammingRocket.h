#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;
class DeathEffectManager;
class EfektRozw;
class ShipRooms;
struct Contact;

// Steers its object at a room of the ship and bursts at the first wall on its way. Shot down before, it does no harm.
class RammingRocket : public Component {
public:
    Ref<ShipRooms> ShipRoomsSO;
    Ref<DeathEffectManager> life;
    Ref<EfektRozw> burst;        // tears the wall open
    float speed = 7;             // units/s
    float acceleration = 7;      // units/s²
    float turnSpeed = 100;       // degrees/s

    void OnEnable();
    void PhysicsStep();
    void OnCollisionBegin(const Contact&) { Burst(); }

private:
    void Burst();
    Ref<Body> body;
    Vector2 goal;
    float flown = 0;             // s
};
