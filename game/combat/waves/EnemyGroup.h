#pragma once

#include <array>
#include <vector>

#include "engine/object/Object.h"

// Enemies of one kind that come together.
struct EnemyGroup {
    Ref<Object> Szablon;                         // template
    std::array<int, 2> IleWrogowMinMax{1, 2};    // at least, and fewer than
    int Od_Levelu = 0;                           // from this level on

    int Count() const;                           // drawn anew each time
    static const EnemyGroup* Any(const std::vector<EnemyGroup>& groups, int level);   // that may come by now; none

    static int ZoneNow();                        // 0: no game is loaded
};
