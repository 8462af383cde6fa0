#pragma once

#include "engine/object/Component.h"

// On a place that is a chain of rooms: the seed they were made from.
class DungeonCrator : public Component {
public:
    int Seed = 0;
};
