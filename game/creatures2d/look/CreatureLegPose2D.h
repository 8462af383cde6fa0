#pragma once

#include "engine/math/Vector.h"
#include "game/creatures2d/Creatures2D.h"

// A leg as it is drawn and hit.
struct CreatureLegPose2D {
    Vector2 hip, knee, ankle;
    Vector2 contact;         // of the foot with the ground
    Vector2 normal{0, 1};    // of that ground

    // `visual`: as drawn in this frame, `alpha` of the way between the last two steps.
    static CreatureLegPose2D Sample(const ProceduralCreature2D& creature, const ProceduralLeg2D& leg, float alpha, bool visual);
};
