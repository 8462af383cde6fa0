#pragma once

#include "engine/math/Vector.h"

// Who steers a creature.
enum class CreatureControlOwner2D {
    Unclaimed,
    Autonomous,   // its own brain
    External,     // the game
    Disabled
};
enum class CreatureTravelMode2D { Walk, Fly, Land };

// What a creature is asked to do. It counts for a moment; whoever steers renews it.
struct CreatureMoveIntent2D {
    Vector2 input;               // length up to 1
    CreatureTravelMode2D mode = CreatureTravelMode2D::Walk;
    bool jump = false, sprint = false;
    bool keepAirborne = false;   // doesn't land by itself
    bool hasLandingPoint = false;
    Vector2 landingPoint;        // of the body's middle

    static constexpr CreatureMoveIntent2D Idle() { return {}; }
};
