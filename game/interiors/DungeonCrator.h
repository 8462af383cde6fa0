#pragma once

#include "engine/object/Component.h"

// Builds a chain of rooms from a seed.
class DungeonCrator : public Component {
public:
    int Seed = 0;
};
