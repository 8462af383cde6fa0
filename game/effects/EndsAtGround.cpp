/*
 * Each update casts a line down from a fixed top edge and resizes the object to end at the first
 * wall hit.
 */
#include "game/effects/EndsAtGround.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Physics.h"
#include "game/common/OnLayer.h"

DESCRIBE(EndsAtGround, length)

void EndsAtGround::OnCreate() { top = object->LocalPosition().y + length / 2; }

void EndsAtGround::Update() {
    const Object& parent = *object->Parent();
    const Vector2 from = parent.PointToWorld({0, top}).XY(), to = parent.PointToWorld({0, top - length}).XY();
    const RayHit ground = Physics::LineAs(OnLayer::Shots, from, to, ContactFilter(OnLayer::Walls, false));
    constexpr float Least = 0.05f;   // a collider needs some size
    const float part = ground ? std::max(ground.fraction, Least) : 1;
    const Vector3 place = object->LocalPosition(), scale = object->LocalScale();
    // The middle shifts with the scale so the top stays put: with length 4 and top 5, a hit
    // halfway gives middle 4, spanning 5 to 3.
    object->SetLocalPosition({place.x, top - part * length / 2, place.z});
    object->SetLocalScale({scale.x, part, scale.z});
}
