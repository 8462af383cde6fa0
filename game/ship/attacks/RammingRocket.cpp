/*
 * Flies a rocket to the middle of a randomly chosen room. OnEnable picks the goal and resets the
 * flight, PhysicsStep turns and accelerates the body, and contact, arrival or a flight of over 25
 * s leads to Burst.
 */
#include "game/ship/attacks/RammingRocket.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/effects/EfektRozw.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(RammingRocket, ShipRoomsSO, life, burst, speed, acceleration, turnSpeed)

void RammingRocket::OnEnable() {
    body = object->Get<Body>();
    flown = 0;
    const std::vector<Ref<Room>>& rooms = ShipRoomsSO->AllRoomsStatku;
    if (!rooms.empty()) goal = Random::Of(rooms)->GetBounds().center.XY();
    body->SetAngle(AngleOf(goal - body->Position()));
    // Starts from rest each time it is enabled, since PhysicsStep builds on the body's present
    // speed.
    body->SetVelocity({});
}

void RammingRocket::PhysicsStep() {
    constexpr float Near = 1, Longest = 25;   // units: it came through a hole; s
    Vector2 way = goal - body->Position();
    flown += Time::Delta();
    if (way.Length() < Near || flown > Longest) return Burst();
    float angle = MoveTowardsAngle(body->Angle(), AngleOf(way), turnSpeed * Time::Delta());
    body->SetAngle(angle);
    // The whole speed is put along the nose, so it flies curves without drifting sideways. With 7
    // and 7 it is at full speed after about a second.
    body->SetVelocity(Direction(angle) * std::min(body->Velocity().Length() + acceleration * Time::Delta(), speed));
}

void RammingRocket::Burst() {
    // A rocket already shot down mustn't tear a wall open, and a contact after the burst mustn't
    // repeat it.
    if (life->Zaibty || !object->Active()) return;
    burst->RozwalTo(object->Position());
    life->Usun();
}
