#pragma once

#include "game/common/goods/Zasoby.h"

// An amount of one resource.
struct IleResourcow {
    Zasoby::ItemType Typ = Zasoby::ItemType::Empty;
    int Ilosc = 0;   // how many
};
