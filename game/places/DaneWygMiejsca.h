#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"

// How large the current planet is, for whoever looks for a spot on it. `MojaPlaneta` writes it a moment after the start.
class DaneWygMiejsca : public Asset {
public:
    struct Edges {
        float left = 0, right = 0, top = 0, bottom = 0;   // world units
    };

    static Ref<DaneWygMiejsca> Shared() { return Assets::Find<DaneWygMiejsca>("Places/Bounds"); }

    Edges Bounds;              // of the playable area
    Vector3 CenetrPozWorld;    // the middle of the terrain's grid
    float CellSize = 0;        // world units
};
