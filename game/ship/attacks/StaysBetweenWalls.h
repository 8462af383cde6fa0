#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Collider;
class ShipRooms;

// On an attacker who flies in through the hull: once he is in a room no wall, floor or ceiling lets him through. Doors and hatches do.
class StaysBetweenWalls : public Component {
public:
    Ref<ShipRooms> ShipRoomsSO;

    bool Holds() const { return held; }   // he is in
    void OnCreate();
    void OnDisable();
    void PhysicsStep();

private:
    void Hold(bool on);
    Ref<Collider> body;
    LayerMask free;        // what he meets outside
    bool held = false;
};
