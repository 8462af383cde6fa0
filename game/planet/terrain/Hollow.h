#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vector.h"

// Room beside somebody, whether he stands in the open or in a shaft that he dug: from there he is seen, and large ones can
// stand. Where there is none, the ground breaks.
struct Hollow {
    Vector3 place;                  // to come out at
    std::vector<Cell> ground;       // still in the way

    static std::optional<Hollow> Beside(Vector3 somebody);   // with the least in the way; none: rock that nothing breaks
    void Open() const;

    static bool CanOpen(Vector3 place, float radius);    // all ground there breaks
    static void OpenAround(Vector3 place, float radius);
};
