#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Ref.h"
#include "engine/physics/Layers.h"

class ShipRooms;

// Where the ship is, and where attackers may appear around it.
namespace OctoBossShipAttackSpawner {

// The box around all walls that still stand, and their layers. False: there are none.
bool TryGetHull(const Ref<ShipRooms>& registry, LayerMask& mask, Bounds& bounds);
// As seen from the hull's middle in the direction of `proposed`; far enough for an attacker of this size.
Vector3 OutsideHull(Vector3 proposed, const Bounds& hull, float size);

}
