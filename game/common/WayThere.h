#pragma once

#include "engine/math/Vector.h"

// Where the captain has to go first on his way to something: straight there, or to a door of his ship, whose hull lies between.
struct WayThere {
    Vector3 next;
    Vector2 through;        // the direction in which he passes the door; zero: there is none
    bool leadsOut = false;   // into space
    bool isAboard = false;   // he gets there through rooms alone, and perhaps through hatches

    bool IsDoor() const { return through != Vector2(); }
};
