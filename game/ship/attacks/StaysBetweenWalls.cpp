#include "game/ship/attacks/StaysBetweenWalls.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(StaysBetweenWalls, ShipRoomsSO)

void StaysBetweenWalls::OnCreate() {
    body = object->Get<Collider>();
    free = body->Meets();
}

void StaysBetweenWalls::OnDisable() { Hold(false); }

void StaysBetweenWalls::Hold(bool on) {
    if (std::exchange(held, on) != on) body->SetMeets(on ? LayerMask(free.bits | Layers::Mask({"ShipWalls"}).bits) : free);
}

void StaysBetweenWalls::PhysicsStep() {
    constexpr float Body = 0.6f;   // world units: so far from a wall he is through it
    const Vector2 at = object->Position().XY();
    if (held) {
        if (!ShipRoomsSO->IsAboard(at)) Hold(false);   // the room was torn off
    } else if (ShipRoomsSO->RoomAt(at) && !Physics::OverlapCircle(at, Body, ContactFilter(Layers::Mask({"ShipWalls"}), false))) {
        Hold(true);
    }
}
