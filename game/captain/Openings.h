#pragma once

#include "engine/math/Vector.h"

class Collider;

// Where he shall be steered who is pushed so:
// - against the wall above or below a door, slanted too, or the ceiling or floor beside a hatch: towards the opening; sideways in a hatch: out of it.
//   Doors and hatches have a collider on the layer "Openings" as large as the way through them.
// - down and aside above a hatch: down, or he would be past before it opens.
// - against an edge that stops only his shoulder or his feet: past it.
// - a little up against any other wall: only against it.
// Rises: he was last steered up, not down.
Vector2 SteerThrough(const Collider& body, Vector2 push, bool rises);

// There is a hatch in the floor below him or in the ceiling above.
bool IsAtHatch(const Collider& body);
