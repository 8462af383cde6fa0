#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Asset.h"

// Sets of colours that belong together.
class ZestawKolorow : public Asset {
public:
    struct ZestawK {
        std::vector<Color> Kolor;
    };
    std::vector<ZestawK> ZestawyKolorow;
};
