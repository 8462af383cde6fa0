#pragma once

#include "game/creatures2d/body/SurfaceAnchor2D.h"

enum class FootPhase {
    Free,      // touches nothing
    Swing,     // on its way to a foothold
    Planted    // holds a place and carries
};

struct ProceduralLeg2D {
    int index = 0;
    int group = 0;               // 0 or 1: legs of one group like to step together
    float hipFraction = 0;       // where the hip sits from the rear chunk (0) to the front one (1)
    float side = -1;             // -1 far from the viewer, 1 near
    FootPhase phase = FootPhase::Free;
    SurfaceAnchor2D anchor;      // of a planted foot
    SurfaceAnchor2D landing;     // where a swing leads
    Vector2 position, previous;  // of the foot, after this physics step and the one before
    Vector2 swingStart;
    Vector2 force;               // with which it carried in the last step
    float progress = 0;          // of the swing, 0 to 1
    float arc = 0;               // how high the swing lifts
    float impactLockTime = 0;    // s for which a hit keeps it loose

    bool Holds() const { return phase == FootPhase::Planted && anchor.Valid(); }
    void Release() {
        phase = FootPhase::Free;
        anchor = landing = {};
        force = {};
    }
};
