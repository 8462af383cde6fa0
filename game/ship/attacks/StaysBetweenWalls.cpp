/*
 * Each physics step looks where the body is and, once it is well inside a room, adds the ship's
 * walls to what its collider meets, until it is no longer aboard or the component is disabled.
 */
#include "game/ship/attacks/StaysBetweenWalls.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/interiors/Room.h"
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
    constexpr Vector2 Low{1, 0.9f}, High{1, 1.6f};   // world units: nearer to its sides he may hang in a torn wall
    const Vector2 at = object->Position().XY();
    if (held) {
        if (!ShipRoomsSO->IsAboard(at)) Hold(false);   // the room was torn off
        return;
    }
    const Ref<Room> room = ShipRoomsSO->RoomAt(at);
    // A room from (0, 0) to (8, 5) counts from (1, 0.9) to (7, 3.4).
    if (room && Rect::FromCorners(room->GetBounds().Min().XY() + Low, room->GetBounds().Max().XY() - High).Contains(at)) Hold(true);
}
