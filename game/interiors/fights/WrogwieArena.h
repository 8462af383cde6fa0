#pragma once

#include <array>
#include <utility>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Object.h"

struct WrogowieDoFal {
    Ref<Object> Szablon;                   // template
    std::array<int, 2> IleWrogowMinMax{3, 6};   // how many come; the second number never does
};

// Whom arenas may send.
class WrogwieArena : public Asset {
public:
    std::vector<WrogowieDoFal> Wrogowie;
    std::vector<std::pair<Ref<Object>, int>> WybierzWroga() const;   // one kind, and how many
};
