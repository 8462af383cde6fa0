#pragma once

#include "engine/math/Vector.h"

class Collider;

// Where he shall be steered who is pushed so: against the wall above a door, or the ceiling or floor beside a hatch, it is
// towards the opening; sideways in a hatch, out of it. Doors and hatches have a collider on the layer "Openings" as large as
// the way through them.
Vector2 TowardsOpening(const Collider& body, Vector2 push, bool rises);   // rises: he was last steered up, not down
